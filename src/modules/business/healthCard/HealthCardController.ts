/*
 * Loads the areas that have regional health cards, proposes the one the user is in and queries the
 * current patient's cards there. Location and choice by hand both end in chooseArea, which starts
 * the first query or loads for the other area. Balances, tip, supporting hospitals and the
 * functions on offer are read from that single reply, and a chosen card is handed to the payment
 * screen through the router.
 */
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { Current } from '@/common/Current'
import { isCode, isSameId } from '@/common/flags'
import { LoadedList, LoadedRecord } from '@/common/LoadedRecord'
import type { CityRecord } from '@/common/records'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { MultipleQueryCityService } from '../multiplequery/MultipleQueryCityService'
import {
  type HealthCardArea,
  type HealthCardInfo,
  type HealthCardRecord,
  HealthCardService,
} from './HealthCardService'

/** The patient's regional health cards in an area: balance, topping up, where they are taken. */
export class HealthCardController extends Scope {
  readonly areas: LoadedList<HealthCardArea>
  areaInfo: HealthCardArea | null = null
  isLocating = false
  /** Those of the area; null without one. */
  cards: LoadedRecord<HealthCardInfo> | null = null
  tipIsShown = true
  /** The card whose balances are shown. */
  healthCardDetails: HealthCardRecord | null = null

  constructor(
    private readonly service: HealthCardService,
    private readonly cities: MultipleQueryCityService,
    private readonly caches: CacheServiceBus,
    private readonly router: Router,
    readonly current: Current,
    listeners: VumoListenerRegister,
  ) {
    super()
    this.areas = new LoadedList('everybody', (onReply, onError) =>
      service.queryHealthCardAreaInfo((reply) => {
        // Locating has to wait until onReply has taken a successful reply, because the proposal
        // searches areas.data.
        if (onReply(reply) && reply.success) this.locate()
      }, onError),
    )
    // router.ahead is the screen the user comes back from. The list of supporting hospitals
    // changes nothing about the cards, so no query is made after it.
    listeners.regist({
      when: 'ENTER',
      direction: 'back',
      // A card may have been topped up, the patient's name or phone corrected.
      action: () => router.ahead !== 'supportHospital' && this.queryCards(),
    })
  }

  /** Proposes the area in which the user is. */
  private locate() {
    // The areas may be loaded again later; an area already chosen is then kept.
    if (this.areaInfo) return
    const { LOAD_CURRENT_CITY_INFO } = CACHE_CONSTANTS.STORAGE_CACHE
    // A city found earlier is used straight away, which spares the user the wait for the device.
    const located = this.caches.getStorageCache().get<CityRecord>(LOAD_CURRENT_CITY_INFO)
    if (located) return this.proposeAreaOf(located)
    this.isLocating = true
    this.cities.selectDevice(
      undefined,
      (city) => {
        this.isLocating = false
        this.proposeAreaOf(city)
      },
      true,
    )
  }
  private proposeAreaOf(city: CityRecord | null) {
    const area = this.areas.data?.find(({ areaCode }) => isSameId(areaCode, city?.CITY_CODE))
    // Tested again, since the user may have picked an area while the device was locating; the late
    // result must not replace it. Without an area for the city nothing is proposed.
    if (area && !this.areaInfo) this.chooseArea(area)
  }

  get areaChoices() {
    return (this.areas.data ?? []).map(({ areaName, areaCode }) => ({ text: areaName, value: areaCode }))
  }
  selectItem(areaCode: string) {
    const area = this.areas.data?.find((one) => one.areaCode === areaCode)
    if (area) this.chooseArea(area)
  }
  private chooseArea(area: HealthCardArea) {
    // Set before loading, because the request reads areaInfo at the moment it is sent.
    this.areaInfo = area
    this.tipIsShown = true
    if (this.cards) this.cards.loadOther()
    else this.queryCards()
  }

  private queryCards() {
    if (!this.areaInfo) return
    if (this.cards) return this.cards.load()
    // Made once, at the first area, and kept for the later ones. The record cannot exist before an
    // area is chosen, so areaInfo! holds in its request. When its data are cleared, the card
    // picked from them is dropped as well.
    this.cards = new LoadedRecord(
      'patient',
      (onReply, onError) =>
        this.service.queryHealthCardInfo(this.areaInfo!.areaCode, this.current.patient, onReply, onError),
      { onClear: () => (this.healthCardDetails = null) },
    )
  }

  get healthCardInfo() {
    return this.cards?.data?.cardInfo ?? []
  }
  get tip() {
    return this.cards?.data?.tip?.tipInfo ?? ''
  }
  get supportHosList() {
    return this.cards?.data?.tip?.supportHosList ?? []
  }
  offers(name: 'PATIENT_QUERY' | 'PATIENT_RECHARGE') {
    return isCode(this.cards?.data?.functionStatus?.[name], 1)
  }

  goToHealthCardPay(card: HealthCardRecord) {
    const { ID_NO, OFTEN_NAME, PHONE } = this.current.patient
    // What the card itself carries comes first, and gaps are filled from the patient: a card
    // without phoneNumber takes PHONE. As || is used, an empty text counts as a gap too.
    this.router.go('healthCardPay', {
      healthCardItem: {
        ...card,
        AREA_CODE: this.areaInfo!.areaCode,
        idCardNo: card.idCardNo || ID_NO,
        patientName: card.patientName || OFTEN_NAME,
        phoneNumber: card.phoneNumber || PHONE,
      },
      isOwn: this.current.mark('user', 'patient'),
    })
  }
  goToSupportHospital() {
    const { supportHosList, tip } = this
    this.router.go('supportHospital', { supportHosList, tip })
  }
  goCustomPatient() {
    this.router.go('custom_patient')
  }
}

VumoModule()
  .group('vumo.helvaran.healthCard.controller')
  .type('controller')
  .name('HealthCardController')
  .params([
    'HealthCardService',
    'MultipleQueryCityService',
    'CacheServiceBus',
    'Router',
    'Current',
    'VumoListenerRegister',
  ])
  .action((...services) => new HealthCardController(...services))
  .build()
