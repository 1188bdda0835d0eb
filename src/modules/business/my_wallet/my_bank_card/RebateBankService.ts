/*
 * Chooses the card for a cash-out and sends the cash-out itself. Two marks steer the choice: the
 * number of a card just added, held in a field, and the id of the last card, held in the storage
 * cache; the first goes before the second. `loadStore` checks them against the account's present
 * cards and uses up the number in doing so. The controllers of the other screens set and clear
 * these marks, so the order of their calls decides what is found here.
 */
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { HttpServiceBus } from '@/app/HttpServiceBus'
import { Current } from '@/common/Current'
import { isSameId } from '@/common/flags'
import type { KeepsPerson } from '@/common/person'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { BENEFITS } from '../benefits'
import type { CashOutAnswer } from '../apply_cash/cash_out'
import { type BoundBankCardRecord, convertBankCardF, RebateBankAddService } from './RebateBankAddService'

/**
 * These are keys of the storage cache, not values; the fields and parameters called `BANK_CARD_ID`
 * below are something else.
 */
const { BANK_CARD_ID, BANK_NAME, BANK_CARD_TYPE_F } = CACHE_CONSTANTS.STORAGE_CACHE

/** Takes money out to a bank card, and knows which card it is to be. */
export class RebateBankService extends Live implements KeepsPerson {
  /** The number of a card that was just added: the next cash-out goes there. */
  addedNo = ''

  constructor(
    private readonly http: HttpServiceBus,
    private readonly caches: CacheServiceBus,
    private readonly current: Current,
    private readonly cards: RebateBankAddService,
  ) {
    super()
  }

  /**
   * The number belongs to one person's cards; kept, it would be looked for among those of the
   * next.
   */
  forgetPerson() {
    this.addedNo = ''
  }

  /** The card of last time. */
  get rememberedId() {
    // Clearing writes an empty string, which counts here as no card.
    return this.storage.get<string>(BANK_CARD_ID) || undefined
  }
  /**
   * All three entries are written together, empty where the card has no value, so no old name or
   * number stays beside a new id. Clearing relies on this by passing an empty card.
   */
  remember(card: BoundBankCardRecord) {
    this.storage.set(BANK_CARD_ID, card.BANK_CARD_ID ?? '')
    this.storage.set(BANK_NAME, card.BANK_CARD_TYPE ?? '')
    this.storage.set(BANK_CARD_TYPE_F, convertBankCardF(card.BANK_CARD_NO))
  }
  doClearLocalStorageCardInfo() {
    this.remember({})
  }

  /** The card just added, that of last time, or the first one; none when it is no longer there. */
  loadStore(onCard: (card?: BoundBankCardRecord, message?: string) => void) {
    this.cards.loadStore(
      ({ success, message, data }) => {
        // Leaves before the marks are touched, so a refused list keeps both for the next try.
        if (!success) return onCard(undefined, message)
        // Read before the field is emptied: an added number counts for one successful load only.
        const { addedNo, rememberedId } = this
        this.addedNo = ''
        if (!data?.length) this.doClearLocalStorageCardInfo()
        if (!addedNo && !rememberedId) return onCard(data?.[0])
        // With an added number the remembered id is not consulted. If that number is not in the
        // list, the result is no card, rather than the remembered or the first one.
        const found = data?.find((card) =>
          addedNo ? card.BANK_CARD_NO === addedNo : isSameId(card.BANK_CARD_ID, rememberedId),
        )
        // The added card becomes that of last time, since its number has just been used up.
        if (addedNo && found) this.remember(found)
        onCard(found)
      },
      () => {
        // After an error the remembered card is given up, while `addedNo` stays for the next load.
        this.doClearLocalStorageCardInfo()
        onCard()
      },
    )
  }

  saveStore(cardId: string, amount: string, { onDone, onRefused, onLost }: CashOutAnswer) {
    // This `card` belongs to the current patient; the bank card is given by `cardId` alone.
    const { hospital, user, patient, card } = this.current
    this.http.connect({
      url: BENEFITS,
      params: {
        op: 'getPersonalAccount',
        HOSPITAL_ID: hospital.id,
        USER_ID: user.USER_ID,
        OPERATE_NAME: patient.OFTEN_NAME ?? '',
        PATIENT_ID: card.PATIENT_ID ?? '',
        BANK_CARD_ID: cardId,
        GETMONEY: amount,
      },
      refusal: 'NOTHING',
      onSuccess: ({ message }) => onDone(message),
      onRefused,
      onError: onLost,
    })
  }

  private get storage() {
    return this.caches.getStorageCache()
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    RebateBankService: RebateBankService
  }
}

VumoModule()
  .group('vumo.helvaran.rebate.rebateBank.service')
  .type('service')
  .name('RebateBankService')
  .params(['HttpServiceBus', 'CacheServiceBus', 'Current', 'RebateBankAddService'])
  .action((...services) => new RebateBankService(...services))
  .build()
