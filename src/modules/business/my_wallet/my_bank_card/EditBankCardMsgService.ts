import { HttpServiceBus } from '@/app/HttpServiceBus'
import { Current } from '@/common/Current'
import type { OnReply } from '@/common/LoadedRecord'
import type { Code } from '@/common/records'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { BENEFITS } from '../benefits'

export interface BankTypeRecord {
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

interface NewBankCard {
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
  private list<Row>(params: { op: string }, onSuccess: OnReply<Row[]>, onError: () => void) {
    this.http.connect<Row[] | null>({ url: BENEFITS, params, showLoading: false, onSuccess, onError })
  }

  loadCityStore(BANK_PROVINCE_CODE: string, onLoaded: (bankCity: BankCityRecord[]) => void) {
    this.http.connect<BankCityRecord[] | null>({
      url: BENEFITS,
      params: { op: 'getBankAreaCity', BANK_PROVINCE_CODE },
      refusal: 'TOAST',
      onSuccess: ({ data }) => onLoaded(data ?? []),
    })
  }

  save(card: NewBankCard, onDone: () => void, onRefused: (reason?: string) => void) {
    this.http.connect<string | null>({
      url: BENEFITS,
      params: { op: 'saveUserBankMsg', USER_ID: this.current.user.USER_ID, ...card },
      refusal: 'NOTHING',
      onSuccess: onDone,
      onRefused: ({ data }) => onRefused(data ?? undefined),
    })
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
  .params(['HttpServiceBus', 'Current'])
  .action((...services) => new EditBankCardMsgService(...services))
  .build()
