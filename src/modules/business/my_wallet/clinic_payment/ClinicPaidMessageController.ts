/*
 * Shows the bills behind one payment and opens the record of the one that is picked. The rows are
 * either handed over on opening or loaded through PaidRecordService, whose outcomes of one bill,
 * several or none are all turned into replies of one LoadedList. The groups are derived from that
 * list whenever they are read.
 */
import { dayText } from '@/common/dates'
import { LoadedList } from '@/common/LoadedRecord'
import { openedFor } from '@/common/owner'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { dayOf, type PaidBill, type PaidInfo } from './bills'
import { PaidRecordService } from './PaidRecordService'

declare module '@/screen_framework/states' {
  interface Opened {
    clinic_paid_message: {
      params: PaidBill
      /** When they have been asked for. */
      rows?: PaidInfo[]
    }
  }
}

/** The bills that one payment stands for. */
export class ClinicPaidMessageController extends Scope {
  readonly paidList: LoadedList<PaidInfo>
  readonly isOwn: () => boolean

  constructor(
    private readonly router: Router,
    service: PaidRecordService,
  ) {
    super()
    const opened = router.opened('clinic_paid_message')
    const { params = {}, rows } = opened
    // Set before paidList is made, because its loader calls isOwn.
    this.isOwn = openedFor('account', opened)
    this.paidList = new LoadedList('opened', (onReply, onError) => {
      const show = (data: PaidInfo[]) => onReply({ success: true, data })
      // Rows that came along are shown without a request. Without them, a screen that isn't the
      // account's own gets an empty list and asks nothing either.
      if (rows || !this.isOwn()) return show(rows ?? [])
      return service.loadPaidRecord(params, {
        onBill: (bill) => show([bill]),
        onSeveral: show,
        // Null data makes groups empty, so no heading stands above the server's message.
        onNone: (message) => onReply({ success: false, message, data: null }),
        onError,
      })
    })
  }

  /** They are of one visit: its day stands above them. */
  get groups() {
    // The first row alone gives the day; this holds only as long as all rows are of one visit.
    const { data: rows } = this.paidList
    return rows?.length ? [{ heading: dayText(dayOf(rows[0])), rows }] : []
  }

  showRecord({ HOSPITAL_ID, REC_MASTER_ID, EXTRA_KEY }: PaidInfo) {
    this.router.go('paid_record', { params: { PLACE: '0', HOSPITAL_ID, REC_MASTER_ID, EXTRA_KEY } })
  }
}

VumoModule()
  .group('vumo.helvaran.myWallet.clinicPaidMessage.controller')
  .type('controller')
  .name('ClinicPaidMessageController')
  .params(['Router', 'PaidRecordService'])
  .action((...services) => new ClinicPaidMessageController(...services))
  .build()
