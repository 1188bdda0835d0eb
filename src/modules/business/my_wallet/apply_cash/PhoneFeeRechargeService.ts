/*
 * Asks the server which amounts the user's phone can be credited with, and then orders one of
 * them. Both requests go to the address in BENEFITS and are told apart by their op, and each reads
 * the phone number from Current at the moment of the call. No answer is kept here: it goes
 * straight to the callbacks that were handed in.
 */
import { HttpServiceBus } from '@/app/HttpServiceBus'
import { Current } from '@/common/Current'
import type { OnReply } from '@/common/LoadedRecord'
import type { Code } from '@/common/records'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { BENEFITS, forPatients } from '../benefits'
import type { CashOutAnswer } from './cash_out'

export interface PhoneFeePage {
  /** Where the phone's number is at home. */
  GameArea?: string
  DEFAULT_SELECTED?: Code
  /** The amounts that can be taken now: "5", "10". */
  CAN_RECHARGE_ARRAY?: string[]
}

/** Rebates as credit of the account's own phone. */
export class PhoneFeeRechargeService extends Live {
  constructor(
    private readonly http: HttpServiceBus,
    private readonly current: Current,
  ) {
    super()
  }

  getPageInitData(onReply: OnReply<PhoneFeePage>, onError: () => void) {
    this.http.connect<PhoneFeePage | null>({
      url: BENEFITS,
      params: { op: 'phoneFeePageDataInit', PHONE_NUMBER: this.current.user.PHONE_NUMBER },
      showLoading: false,
      // A reply whose alertType isn't 'ALERT' is passed on without its message; success and data
      // stay as they came.
      onSuccess: (reply) => onReply(forPatients(reply)),
      onError,
    })
  }

  /**
   * A missing name or patient number is sent as an empty string, so both parameters are there in
   * every order.
   */
  phoneFeeRecharge(CHARGE_AMOUNT: string, { onDone, onRefused, onLost }: CashOutAnswer) {
    const { user, patient, card } = this.current
    this.http.connect<string | null>({
      url: BENEFITS,
      params: {
        op: 'doPhoneFeeChargeProcess',
        PHONE_NUMBER: user.PHONE_NUMBER,
        CHARGE_AMOUNT,
        OPERATE_NAME: patient.OFTEN_NAME ?? '',
        PATIENT_ID: card.PATIENT_ID ?? '',
      },
      refusal: 'NOTHING',
      // Null data becomes undefined, as onDone takes a text or nothing.
      onSuccess: ({ data }) => onDone(data ?? undefined),
      onRefused,
      onError: onLost,
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    PhoneFeeRechargeService: PhoneFeeRechargeService
  }
}

VumoModule()
  .group('vumo.helvaran.myWallet.phoneFeeRecharge.service')
  .type('service')
  .name('PhoneFeeRechargeService')
  .params(['HttpServiceBus', 'Current'])
  .action((...services) => new PhoneFeeRechargeService(...services))
  .build()
