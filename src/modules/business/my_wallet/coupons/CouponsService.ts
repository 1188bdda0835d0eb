/*
 * Asks for the vouchers redeemed so far and sends a number to be redeemed. Both requests go to the
 * same address and differ by their op. Results go to the callbacks of the caller, and nothing is
 * kept here between calls.
 */
import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { OnReply } from '@/common/LoadedRecord'
import type { Amount } from '@/common/money'
import type { Code } from '@/common/records'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { BENEFITS, forPatients } from '../benefits'

export interface Voucher {
  COUPONS_NAME?: string
  COUPONS_NO?: string
  AMOUNT?: Amount
  /** "2026-12-23" */
  START_DATE?: string
  END_DATE?: string
}
export interface ExchangeRecords {
  /** 0: none can be redeemed now. */
  couponsOpen?: Code
  LIST?: Voucher[]
  /** The rules, as markup. */
  fundExplain?: string
}

/** Vouchers by their number. */
export class CouponsService extends Live {
  constructor(private readonly http: HttpServiceBus) {
    super()
  }

  queryCouponsExchangeRecord(onReply: OnReply<ExchangeRecords>, onError: () => void) {
    this.http.connect<ExchangeRecords | null>({
      url: BENEFITS,
      params: { op: 'queryCouponsRecord' },
      showLoading: false,
      // The caller gets what forPatients makes of the reply, not the raw reply.
      onSuccess: (reply) => onReply(forPatients(reply)),
      onError,
    })
  }

  /**
   * onLost is apart from onDone because a request that failed does not tell whether the number was
   * used up; the caller has to load the records to find out.
   */
  exchangeCoupons(COUPONS_NO: string, onDone: (message?: string) => void, onLost: () => void) {
    this.http.connect({
      url: BENEFITS,
      params: { op: 'exchangeCoupons', COUPONS_NO },
      refusal: 'TOAST',
      // The message may be missing, and the rest of the reply is not passed on.
      onSuccess: ({ message }) => onDone(message),
      onError: onLost,
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    CouponsService: CouponsService
  }
}

VumoModule()
  .group('vumo.helvaran.myWallet.coupons.service')
  .type('service')
  .name('CouponsService')
  .params(['HttpServiceBus'])
  .action((...services) => new CouponsService(...services))
  .build()
