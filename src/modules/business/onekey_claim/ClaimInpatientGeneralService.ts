/*
 * Loads a patient's inpatient stays in two requests, one after the other. The first asks whether
 * the hospital shows fees at all, and only if its reply does not forbid it does the second fetch
 * the history. Whichever way it goes, the caller gets its answer through the same onReply or
 * onError.
 */
import { HttpServiceBus } from '@/app/HttpServiceBus'
import { Current } from '@/common/Current'
import { isCode } from '@/common/flags'
import type { OnReply } from '@/common/LoadedRecord'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { FEES, HISTORY } from '../my_wallet/inpatient_payment/InpatientPaymentService'
import { type InpatientPermission, type Stay, staysIn } from '../my_wallet/inpatient_payment/stays'

export class ClaimInpatientGeneralService {
  constructor(
    private readonly http: HttpServiceBus,
    private readonly current: Current,
  ) {}

  /** The patient's stays at the current hospital, if it shows them. */
  loadStays(onReply: OnReply<Stay[]>, onError: () => void) {
    this.http.connect<InpatientPermission | null>({
      url: FEES,
      params: { op: 'getHospitalFeePermission' },
      showLoading: false,
      onSuccess: ({ success, message, data }) => {
        // A refusal keeps its message, so that the list can show it. A reply without data counts
        // as permission, as does code 1. Any other code gives a successful empty list, which
        // ClaimList turns into the choice "none" without showing a problem.
        if (!success) onReply({ success, message, data: null })
        else if (!data || isCode(data.INHOSPITALHISTORY_PERMISSION, 1))
          this.queryInHospitalPatientHistoryFeeNew(onReply, onError)
        else onReply({ success, data: [] })
      },
      onError,
    })
  }

  /**
   * Runs only after the permission reply, and takes over the caller's callbacks, so one load ends
   * in one answer.
   */
  private queryInHospitalPatientHistoryFeeNew(onReply: OnReply<Stay[]>, onError: () => void) {
    this.http.connect<{ INFO?: { PAYMENT_INFO?: string }[] } | null>({
      url: HISTORY,
      params: {
        op: 'queryInHospitalPatientHistoryClaimsFeeNew',
        HOSPITALID_TREE: this.current.hospital.id,
      },
      showLoading: false,
      // Success and message pass through unchanged; only the rows are converted, and data itself
      // may be null here.
      onSuccess: ({ success, message, data }) => onReply({ success, message, data: staysIn(data?.INFO) }),
      onError,
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    ClaimInpatientGeneralService: ClaimInpatientGeneralService
  }
}

VumoModule()
  .group('vumo.helvaran.claim_inpatient_general.service')
  .type('service')
  .name('ClaimInpatientGeneralService')
  .params(['HttpServiceBus', 'Current'])
  .action((...services) => new ClaimInpatientGeneralService(...services))
  .build()
