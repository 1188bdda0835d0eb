import { HttpServiceBus } from '@/app/HttpServiceBus'
import { Current } from '@/common/Current'
import type { OnReply } from '@/common/LoadedRecord'
import { mask } from '@/common/mask'
import { textsOf } from '@/common/text'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { BENEFITS } from '../benefits'

/** A card of the account, to which money can be paid out. */
export interface BoundBankCardRecord {
  /** Of the binding. */
  BANK_CARD_ID?: string
  BANK_CARD_NO?: string
  /** The bank's name. */
  BANK_CARD_TYPE?: string
}

/** "卡号：6228********0007"; empty without a number. */
export const convertBankCardF = (cardNo?: string) =>
  cardNo ? textsOf('rebateBankAdd')('cardNum', '卡号：') + mask(cardNo, { start: 4, end: 4, stars: 8 }) : ''

/** The bank cards of the account. */
export class RebateBankAddService extends Live {
  constructor(
    private readonly http: HttpServiceBus,
    private readonly current: Current,
  ) {
    super()
  }

  loadStore(onReply: OnReply<BoundBankCardRecord[]>, onError: () => void) {
    this.http.connect<{ rows?: BoundBankCardRecord[] } | null>({
      url: BENEFITS,
      params: { op: 'getUserBankMsg', USER_ID: this.current.user.USER_ID },
      showLoading: false,
      onSuccess: ({ success, message, data }) => onReply({ success, message, data: data?.rows }),
      onError,
    })
  }

  /** The card of a number: null when it is not bound, undefined when nobody can say. */
  find(number: string) {
    return new Promise<BoundBankCardRecord | null | undefined>((resolve) =>
      this.loadStore(
        ({ success, data }) =>
          resolve(success ? ((data ?? []).find((card) => card.BANK_CARD_NO === number) ?? null) : undefined),
        () => resolve(undefined),
      ),
    )
  }

  deleteBankOK(BANK_CARD_ID: string, onDone: () => void) {
    this.http.connect({
      url: BENEFITS,
      params: { op: 'deleteUserBankMsg', loc: 'c', BANK_CARD_ID },
      refusal: 'TOAST',
      onSuccess: onDone,
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    RebateBankAddService: RebateBankAddService
  }
}

VumoModule()
  .group('vumo.helvaran.rebate.rebateBankAdd.service')
  .type('service')
  .name('RebateBankAddService')
  .params(['HttpServiceBus', 'Current'])
  .action((...services) => new RebateBankAddService(...services))
  .build()
