/*
 * Lets the patient tick the inpatient stays that belong to a claim. ClaimList keeps the rows and
 * the ticks; it calls load() for the data and goOn() once something is ticked or "none" is chosen.
 * The next step, clinic_report, learns only how many stays were ticked.
 */
import { Current } from '@/common/Current'
import type { OnReply } from '@/common/LoadedRecord'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type {} from '../my_wallet/inpatient_payment/InpatientPaidDetailController'
import type { Stay } from '../my_wallet/inpatient_payment/stays'
import { ClaimInpatientGeneralService } from './ClaimInpatientGeneralService'
import { ClaimList } from './ClaimList'

declare module '@/screen_framework/states' {
  interface Opened {
    clinic_report: { selectedTotal: number }
  }
}

export class ClaimInpatientGeneralController extends ClaimList<Stay> {
  readonly opened
  protected readonly nothingChosen = textsOf('hv_claim_inpatient_general')('checkNull', '请选择住院缴费凭证')

  constructor(
    private readonly service: ClaimInpatientGeneralService,
    private readonly router: Router,
    current: Current,
    message: VumoMessageService,
  ) {
    super(current, message)
    this.opened = router.opened('claim_inpatient_general')
  }

  /**
   * Refusals and failures are not handled here: ClaimList wraps both callbacks, drops replies for
   * a former patient and empties the list.
   */
  protected load(onReply: OnReply<Stay[]>, onError: () => void) {
    this.service.loadStays(onReply, onError)
  }
  /**
   * The total is 0 when the patient has said that there are no stays.
   */
  protected goOn(selectedTotal: number) {
    this.router.go('clinic_report', { selectedTotal })
  }
  /**
   * Looking at a stay does not tick it; that is left to choose().
   */
  open(stay: Stay) {
    this.router.go('inpatient_paid_detail', { stay })
  }
}

VumoModule()
  .group('vumo.helvaran.claim_inpatient_general.controller')
  .type('controller')
  .name('ClaimInpatientGeneralController')
  .params(['ClaimInpatientGeneralService', 'Router', 'Current', 'VumoMessageService'])
  .action((...services) => new ClaimInpatientGeneralController(...services))
  .build()
