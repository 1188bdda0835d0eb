/*
 * Collects the reasons for a report, as ticked entries and an optional text of one's own, and
 * sends them through PatientsReportService. A report with neither is turned down before any
 * request is made.
 */
import { Sending } from '@/common/Sending'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { PatientsReportService, type Reason } from './PatientsReportService'

const STATE = 'patients_report'

/** Reports somebody for what they do in the patient groups. */
export class PatientsReportController extends Scope {
  reasons: Reason[] = []
  hasOther = false
  otherReason = ''
  readonly sending = new Sending()

  constructor(
    private readonly router: Router,
    private readonly message: VumoMessageService,
    private readonly service: PatientsReportService,
  ) {
    super()
  }

  /**
   * With [a, b], toggling b leaves [a], which is shorter, so b goes; toggling c removes nothing,
   * so c is added: [a, b, c].
   */
  toggle(reason: Reason) {
    const others = this.reasons.filter((other) => other !== reason)
    this.reasons = others.length < this.reasons.length ? others : [...this.reasons, reason]
  }

  submit() {
    const text = textsOf(STATE)
    // Text that was typed counts only while hasOther is set, and blanks alone count as nothing.
    const other = this.hasOther ? this.otherReason.trim() : ''
    if (!this.reasons.length && !other)
      return this.message.broadcast({ content: text('empty', '举报内容不能为空！') })
    this.sending.start(() =>
      this.service.submitReportInfo(this.router.opened(STATE), this.reasons, other, () => {
        this.message.broadcast({ content: text('done', '举报成功！') })
        // The user may have gone elsewhere before the answer came; going back then would close a
        // different screen.
        if (this.$isShown) this.router.back()
      }),
    )
  }
}

VumoModule()
  .group('vumo.helvaran.patients_group.patients_report.controller')
  .type('controller')
  .name('PatientsReportController')
  .params(['Router', 'VumoMessageService', 'PatientsReportService'])
  .action((...services) => new PatientsReportController(...services))
  .build()
