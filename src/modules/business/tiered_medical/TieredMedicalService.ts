/*
 * Asks the server which hospitals take referrals from a given hospital and passes the answer to
 * the caller's `onReply`. The controller calls it through its `LoadedList`, which supplies both
 * callbacks. Nothing is kept here between calls.
 */
import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { OnReply } from '@/common/LoadedRecord'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** A hospital that takes the patients of another one. */
export interface ReferralHospitalRow {
  HOSPITAL_ID: string
  HOSPITAL_NAME?: string
  MAILING_ADDRESS?: string
  /** Sent with the booking as `REFERRAL_DIRECTION`. */
  REFERRA_LEVEL?: string
  /** A picture. */
  ADV_URL?: string
}

export class TieredMedicalService extends Live {
  constructor(private readonly http: HttpServiceBus) {
    super()
  }

  /** Every reply, a refusal included. */
  executeHosOfReferral(hospitalId: string, onReply: OnReply<ReferralHospitalRow[]>, onError?: () => void) {
    this.http.connect<ReferralHospitalRow[] | null>({
      url: 'hospital/action/ReferralHospitalQueryActionC.jspx',
      params: { op: 'executeHosOfReferral', hospitalId },
      showLoading: false,
      // A refusal goes to `onReply` too, with `success` and `message` untouched, so the caller has
      // to look at `success`. An empty array and a missing list both become null, which leaves the
      // caller one form of "nothing found".
      onSuccess: ({ success, message, data }) =>
        onReply({ success, message, data: data?.length ? data : null }),
      onError,
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    TieredMedicalService: TieredMedicalService
  }
}

VumoModule()
  .group('vumo.helvaran.tiered_medical.service')
  .type('service')
  .name('TieredMedicalService')
  .params(['HttpServiceBus'])
  .action((...services) => new TieredMedicalService(...services))
  .build()
