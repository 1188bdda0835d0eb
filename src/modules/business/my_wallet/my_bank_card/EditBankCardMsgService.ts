/*
 * Fetches what the form for a new card offers and binds the card; the requests share one address
 * and are told apart by `op`. Banks, provinces and branches report both reply and error to
 * callbacks that the caller supplies, whereas the cities report only a loaded list. `save` gives a
 * promise instead, and turns to the account's cards in `RebateBankAddService` when its own request
 * stays unanswered.
 */
import { HttpServiceBus } from '@/app/HttpServiceBus'
import { Current } from '@/common/Current'
import type { OnReply } from '@/common/LoadedRecord'
import type { Code } from '@/common/records'
import { UnansweredService } from '@/common/UnansweredService'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { BENEFITS } from '../benefits'
import { RebateBankAddService } from './RebateBankAddService'

export interface BankTypeRecord {
  /**
   * Identifies the bank in the form, which keeps it under the name `BANK_CODE`; it is not the code
   * below.
   */
  BANK_ID?: string
  /** By which the bank's branches are looked up. */
  BANK_CODE?: string
  BANK_NAME?: string
  /** 1: neither the place nor the branch that opened the card is needed. */
  MAINTYPE_STATUS?: Code
}
export interface BankProvinceRecord {
  BANK_PROVINCE_CODE?: string
  BANK_PROVINCE_NAME?: string
}
export interface BankCityRecord {
  BANK_CITY_CODE?: string
  BANK_CITY_NAME?: string
}
export interface BankBranchRecord {
  BANK_UNION_CODE?: string
  BANK_BRANCH_NAME?: string
}

/**
 * The keys are spread into the request of `save` as they stand, so renaming one here changes what
 * the server receives.
 */
export interface NewBankCard {
  BANK_OWNER: string
  /** The bank's name. */
  BANK_CARD_TYPE: string
  BANK_CARD_NO: string
  /** Where it was opened; not for every bank. */
  BANK_BELONG?: string
  BANK_BRANCHE: string
}

/** What is to be known of a new bank card. */
export class EditBankCardMsgService extends Live {
  constructor(
    private readonly http: HttpServiceBus,
    private readonly current: Current,
    private readonly unanswered: UnansweredService,
    private readonly cards: RebateBankAddService,
  ) {
    super()
  }

  loadCardStore(onReply: OnReply<BankTypeRecord[]>, onError: () => void) {
    this.list<BankTypeRecord>({ op: 'getBankTypeInfo' }, onReply, onError)
  }
  loadProvinceStore(onReply: OnReply<BankProvinceRecord[]>, onError: () => void) {
    this.list<BankProvinceRecord>({ op: 'getBankArea' }, onReply, onError)
  }
  loadBranches(
    codes: { BANK_CODE?: string; BANK_CITY_CODE?: string },
    onReply: OnReply<BankBranchRecord[]>,
    onError: () => void,
  ) {
    this.list<BankBranchRecord>({ op: 'getBankBranchinfo', ...codes }, onReply, onError)
  }
  /**
   * The reply is handed on whole, so the caller has to deal with `success` and with `data` being
   * null.
   */
  private list<Row>(params: { op: string }, onSuccess: OnReply<Row[]>, onError: () => void) {
    this.http.connect<Row[] | null>({ url: BENEFITS, params, showLoading: false, onSuccess, onError })
  }

  /**
   * Takes no error callback: a caller must set its list to a usable state before the call, as the
   * form does by emptying it.
   */
  loadCityStore(BANK_PROVINCE_CODE: string, onLoaded: (bankCity: BankCityRecord[]) => void) {
    this.http.connect<BankCityRecord[] | null>({
      url: BENEFITS,
      params: { op: 'getBankAreaCity', BANK_PROVINCE_CODE },
      refusal: 'TOAST',
      // Null becomes an empty list, so the caller can search it without a check.
      onSuccess: ({ data }) => onLoaded(data ?? []),
    })
  }

  /** Binds the card once: where no answer came, the list tells whether it is there; null when nobody knows. */
  async save(card: NewBankCard): Promise<{ success: boolean; data?: string | null } | null> {
    const { USER_ID } = this.current.user
    const params = { op: 'saveUserBankMsg', USER_ID, ...card }
    const { reply, found } = await this.unanswered.send(['bank card', USER_ID], null, {
      send: () => this.http.request<string | null>({ url: BENEFITS, params, refusal: 'NOTHING' }),
      // `find` has three results, and the last line depends on the difference: a card, null for
      // not bound, and undefined for unknown.
      look: () => this.cards.find(card.BANK_CARD_NO),
    })
    // A reply counts before the list. Without one, undefined gives null, null gives `{ success:
    // false }` and a found card gives `{ success: true }`.
    return reply ?? (found === undefined ? null : { success: !!found })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    EditBankCardMsgService: EditBankCardMsgService
  }
}

VumoModule()
  .group('vumo.helvaran.rebate.editBankCardMsg.service')
  .type('service')
  .name('EditBankCardMsgService')
  .params(['HttpServiceBus', 'Current', 'UnansweredService', 'RebateBankAddService'])
  .action((...services) => new EditBankCardMsgService(...services))
  .build()
