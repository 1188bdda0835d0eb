/*
 * Shows the items of a stay that is over, grouped by class, and deletes its record after a
 * confirmation. The stay arrives whole with the opened state, so nothing is loaded here; isOwn
 * checks that state against the patient.
 */
import { dayText } from '@/common/dates'
import { underHeadings } from '@/common/headings'
import { openedFor } from '@/common/owner'
import { Sending } from '@/common/Sending'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { InpatientPaidService } from './InpatientPaidService'
import { itemsOf, type Stay } from './stays'

declare module '@/screen_framework/states' {
  interface Opened {
    inpatient_paid_detail: { stay: Stay }
  }
}

/** What a stay that is over was spent on. */
export class InpatientPaidDetailController extends Scope {
  readonly stay: Stay
  readonly isOwn: () => boolean
  readonly sending = new Sending()

  constructor(
    private readonly router: Router,
    private readonly service: InpatientPaidService,
    private readonly message: VumoMessageService,
  ) {
    super()
    const opened = router.opened('inpatient_paid_detail')
    // Opened without a stay, an empty one stands in, so that groups and delete can read its fields
    // without a check.
    this.stay = opened.stay ?? {}
    this.isOwn = openedFor('patient', opened)
  }

  get groups() {
    // An empty ITEM_CLASS counts like a missing one.
    return underHeadings(itemsOf(this.stay), ({ ITEM_CLASS }) => ITEM_CLASS || '其他')
  }

  delete() {
    const { C_INPM_ID, DEPT_NAME, ADMISSION_DATE } = this.stay
    const leave = () => this.router.back()
    // The department and the day of admission tell which record is meant. Empty parts drop out
    // before joining, so a missing DEPT_NAME leaves no blank in front of the date.
    this.message.confirm({
      title: textsOf('commonText')('msgTitle', '消息'),
      about: [DEPT_NAME, dayText(ADMISSION_DATE)].filter(Boolean).join(' '),
      content: textsOf('inpatient_paid_record')('delTip', '请确认是否删除该条记录？'),
      okText: textsOf('commonText')('delete', '删除'),
      isLoss: true,
      // Nothing is sent unless the answer was yes. Going back is left to the service's success
      // callback, so after a failure the screen stays and the deletion can be tried again.
      onSelect: (isOk) =>
        isOk && this.sending.start(() => this.service.delInpatientPaidRecord(leave, C_INPM_ID)),
    })
  }
}

VumoModule()
  .group('vumo.helvaran.myWallet.inpatientDetailRecord.controller')
  .type('controller')
  .name('InpatientPaidDetailController')
  .params(['Router', 'InpatientPaidService', 'VumoMessageService'])
  .action((...services) => new InpatientPaidDetailController(...services))
  .build()
