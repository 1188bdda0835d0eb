/*
 * Lets the patient tick paid outpatient bills and registrations for a claim. ClinicClaimService
 * delivers both kinds in one list, ClaimList keeps the ticks, and open() tells the kinds apart
 * again to show the fitting detail screen. The number of ticked receipts goes on to
 * claim_inpatient_general.
 */
import { Current } from '@/common/Current'
import type { OnReply } from '@/common/LoadedRecord'
import { isCode } from '@/common/flags'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type {} from '../appointment/booked_record'
import type {} from '../my_wallet/clinic_payment/PaidRecordController'
import { ClaimList } from './ClaimList'
import { ClinicClaimService, type ClinicReceipt } from './ClinicClaimService'

/**
 * One name for the route, its texts and the ROUTE_STATE passed to the registration screen; they
 * have to stay equal.
 */
const STATE = 'clinic_claim'

declare module '@/screen_framework/states' {
  interface Opened {
    claim_inpatient_general: { selectedTotal: number }
  }
}

export class ClinicClaimController extends ClaimList<ClinicReceipt> {
  readonly opened
  protected readonly nothingChosen = textsOf(STATE)('checkNull', '请选择门诊缴费凭证')

  constructor(
    private readonly service: ClinicClaimService,
    private readonly router: Router,
    current: Current,
    message: VumoMessageService,
  ) {
    super(current, message)
    this.opened = router.opened(STATE)
  }

  protected load(onReply: OnReply<ClinicReceipt[]>, onError: () => void) {
    this.service.getClinicData(onReply, onError)
  }
  /**
   * Only the count leaves this screen: two ticked receipts give selectedTotal 2, the choice "none"
   * gives 0.
   */
  protected goOn(selectedTotal: number) {
    this.router.go('claim_inpatient_general', { selectedTotal })
  }

  open({ DEPT_NAME, HOSPITAL_ID, REG_ID, REC_MASTER_ID, IS_ADD, EXTRA_KEY, isLargeChannel }: ClinicReceipt) {
    // A department marks a registration, the same test by which the service picks time and amount.
    // The return keeps a registration from being opened as a bill as well.
    if (DEPT_NAME) {
      const RECORD = { HOSPITAL_ID, REG_ID }
      return void this.router.go('appointment_regist_detil', { RECORD, ROUTE_STATE: STATE })
    }
    // A bill's EXTRA_KEY is passed on only when its IS_ADD is code 1.
    const key = isCode(IS_ADD, 1) ? EXTRA_KEY : ''
    this.router.go('paid_record', {
      params: { PLACE: '0', REC_MASTER_ID, EXTRA_KEY: key, isLargeChannel },
    })
  }
}

VumoModule()
  .group('vumo.helvaran.clinic_claim.controller')
  .type('controller')
  .name('ClinicClaimController')
  .params(['ClinicClaimService', 'Router', 'Current', 'VumoMessageService'])
  .action((...services) => new ClinicClaimController(...services))
  .build()
