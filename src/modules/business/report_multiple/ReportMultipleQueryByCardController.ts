/*
 * Takes a visit card number and returns with it to the list of reports; no request is made here.
 * Those whose data may be wrong can go to the patient's details instead, and saving there leads
 * back to a list as well.
 */
import { Current } from '@/common/Current'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'

declare module '@/screen_framework/states' {
  interface Opened {
    /** `isPatientDoubted`: what the patient is known by may be wrong, and can be corrected. */
    mulreport_query_by_card: { isPatientDoubted?: boolean }
  }
}

/** Has reports fetched by another number of a visit card. */
export class ReportMultipleQueryByCardController extends Scope {
  readonly opened
  readonly queryObj = { card_no: '' }

  constructor(
    private readonly router: Router,
    private readonly current: Current,
    private readonly message: VumoMessageService,
  ) {
    super()
    this.opened = router.opened('mulreport_query_by_card')
  }

  editPatient() {
    const { router } = this
    // Return to the hospital's list if that is where the user came from; any other origin leads to
    // the general list.
    const list = router.behind === 'index_hosp' ? 'index_hosp' : 'report_multiple'
    // The patient is copied, so replacing a field of item leaves the current patient as it was.
    router.go('comm_patient_detail', {
      item: { ...this.current.patient },
      // The hospitals look for reports by what was corrected.
      onSaved: () => {
        if (list === 'index_hosp') router.returnTo(list)
        else router.returnTo(list, { queryObj: { card_no: '' } })
      },
    })
  }

  submit() {
    const text = textsOf('mulreport_query_by_card')
    // Spaces alone count as nothing typed: the message appears and the screen stays.
    const card_no = this.queryObj.card_no.trim()
    if (!card_no)
      return void this.message.message({
        title: textsOf('commonText')('msgTitle', '消息'),
        content: text('checkPatientEmpty', '请输入就诊卡号！'),
        okText: textsOf('commonText')('iknowMsg', '我知道了'),
      })
    this.router.returnTo('report_multiple', { queryObj: { card_no } })
  }
}

// The names follow the order of the constructor's parameters, since they are spread into it.
VumoModule()
  .group('vumo.helvaran.report.multiple.query.by.card.controller')
  .type('controller')
  .name('ReportMultipleQueryByCardController')
  .params(['Router', 'Current', 'VumoMessageService'])
  .action((...services) => new ReportMultipleQueryByCardController(...services))
  .build()
