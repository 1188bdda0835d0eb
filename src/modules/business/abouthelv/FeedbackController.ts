/*
 * Sends the user's feedback and then goes on to the list of what was written. The draft lives in
 * AboutHelvService, not here, so it does not hang on this one screen. A submit checks the draft,
 * takes the sending slot, waits for the service and clears the draft once the service reports
 * arrival.
 */
import { Sending } from '@/common/Sending'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { AboutHelvService } from './AboutHelvService'

/** What somebody wants to tell the makers of the app. */
export class FeedbackController extends Scope {
  readonly sending = new Sending()
  readonly serviceTime: string

  constructor(
    private readonly service: AboutHelvService,
    private readonly message: VumoMessageService,
    private readonly router: Router,
  ) {
    super()
    this.serviceTime = service.SERVICE_TIME
  }

  /** Kept until it is sent. */
  get suggest() {
    return this.service.suggest
  }

  submit() {
    if (!this.suggest.EditText) {
      const content = textsOf('abouthelv_feedback')('resetCheck', '请填写反馈以后再提交！')
      return this.message.broadcast({ content, field: 'feedback' })
    }
    const lead = this.whileShown(() => void this.router.go('abouthelv_feedback'))
    if (this.sending.isBusy) return
    // Held until the promise settles, so a second tap meanwhile returns above and sends nothing.
    const release = this.sending.hold()
    const { suggest } = this
    void this.service
      .submitSuggest()
      .then((hasArrived) => {
        // Without arrival the draft and the screen stay as they are, ready for another submit.
        if (!hasArrived) return
        suggest.EditText = ''
        lead()
      })
      .finally(release)
  }
}

VumoModule()
  .group('vumo.helvaran.abouthelv.feedback.controller')
  .type('controller')
  .name('FeedbackController')
  .params(['AboutHelvService', 'VumoMessageService', 'Router'])
  .action((...services) => new FeedbackController(...services))
  .build()
