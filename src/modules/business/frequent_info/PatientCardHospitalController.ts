/*
 * Lists the hospitals of the city in the form and acts on the chosen one. If the opener gave
 * onChosen, the row is passed to it, after beforeChoice where there is one. Otherwise the hospital
 * is meant for a card: its settings are fetched, and either the card is requested right here or
 * the hospital is written into the form and the screen is left. Two sets of hospital ids keep
 * repeated taps from requesting a second card.
 */
import { Current } from '@/common/Current'
import type { ServerResult } from '@/app/HttpServiceBusService'
import { isOn } from '@/common/flags'
import { leaveScreen } from '@/common/navigation'
import { EXPERIENCE_HOSPITAL, type HospitalRow } from '@/common/records'
import type { Router } from '@/screen_framework/router'
import type { Opened } from '@/screen_framework/states'
import type { AppScope } from '@/vumo_framework/AppScope'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { HospitalChoice } from '../hospital/HospitalChoice'
import { HospitalSelectorService } from '../hospital/HospitalSelectorService'
import { AddCardForm, type AddCardParams } from './AddCardForm'
import { PatientCardService } from './PatientCardService'

const STATE = 'patient_card_hospital'

/** The hospital that a card is added at, or whose bills are shown: the current hospital stays. */
export class PatientCardHospitalController extends HospitalChoice {
  /** Hospitals that have made or are making a card: one is enough. */
  private readonly served = new Set<string>()
  /**
   * Holds the successes for as long as this controller lives, whereas an id leaves the other set
   * when its request has settled.
   */
  private readonly added = new Set<string>()
  private readonly opened: Opened['patient_card_hospital']

  constructor(
    current: Current,
    private readonly router: Router,
    appScope: AppScope,
    private readonly message: VumoMessageService,
    listeners: VumoListenerRegister,
    selector: HospitalSelectorService,
    private readonly service: PatientCardService,
  ) {
    super(current, appScope, selector)
    const opened = router.opened(STATE)
    // The blank form is a default that a given form overrides, so load() can read an area either
    // way.
    this.opened = { form: new AddCardForm(null), ...opened }
    // Entering from either direction loads again, because the city may have been changed in the
    // city picker.
    listeners.regist({ focus: STATE, when: 'BEFORE_ENTER', direction: 'both', action: () => this.load() })
  }

  load() {
    const { area } = this.opened.form
    // Without a city there is nothing to ask for. The status is set by hand, as no reply will do
    // it.
    if (area.CITY_NAME) this.loadRows(area)
    else this.status = 'ready'
  }
  /** The experience hospital has no cards of its own. */
  protected override isOffered({ HOSPITAL_ID }: HospitalRow) {
    // The id is turned into a string first, so a numeric one is also recognised by the strict
    // comparison.
    return String(HOSPITAL_ID) !== EXPERIENCE_HOSPITAL
  }

  backToProvince() {
    if (this.canSelectCity) this.router.go('patient_card_city', { form: this.opened.form })
  }

  protected choose(row: HospitalRow) {
    const { beforeChoice, onChosen } = this.opened
    if (!onChosen) return this.chooseForCard(row)
    // Wrapped because beforeChoice decides whether and when to call it, possibly after the user
    // has left.
    const choose = this.whileShown(() => onChosen(row))
    if (beforeChoice) beforeChoice(row, choose)
    else choose()
  }

  private chooseForCard({ HOSPITAL_ID, HOSPITAL_NAME }: HospitalRow) {
    const take = this.whileShown(({ success, data, message }: ServerResult<AddCardParams | undefined>) => {
      if (!success) return this.message.refused({ message })
      // With CARD_TYPE on and SHOW_INPUT_BOX off the card is added from here. If the box is on as
      // well, the user still has a number to enter and goes back to the form.
      if (isOn(data?.CARD_TYPE) && !isOn(data?.SHOW_INPUT_BOX)) return this.addVirtualCard(HOSPITAL_ID)
      this.opened.form.setHospital(HOSPITAL_ID, HOSPITAL_NAME, data)
      leaveScreen()
    })
    // No failure handler is passed, so the service shows the loading itself.
    this.service.getShowInfo(HOSPITAL_ID, take)
  }

  /** There is nothing to fill in: the hospital makes the card itself. */
  private addVirtualCard(hospitalId: string) {
    // A finished card is answered with a message, while a tap during a running request is passed
    // over in silence.
    if (this.added.has(hospitalId))
      return this.message.broadcast({ content: '该医院的就诊卡已添加，无需重复添加' })
    if (this.served.has(hospitalId)) return
    // Set before the request, so a second tap meanwhile stops at the check above. Once the request
    // has settled the id is removed, and after a refusal or failure the user can try again.
    this.served.add(hospitalId)
    this.service.addCard(
      { userVsId: this.opened.patient?.USER_VS_ID, hospitalId, cardNo: '', cardType: 0 },
      ({ success, message }) => {
        if (success) this.added.add(hospitalId)
        this.message.outcome({ success, message })
      },
      { onSettled: () => this.served.delete(hospitalId) },
    )
  }
}

// Keep the names in the order of the constructor's parameters.
VumoModule()
  .group('vumo.helvaran.frequent_info.patient_card_hospital.controller')
  .type('controller')
  .name('PatientCardHospitalController')
  .params([
    'Current',
    'Router',
    'AppScope',
    'VumoMessageService',
    'VumoListenerRegister',
    'HospitalSelectorService',
    'PatientCardService',
  ])
  .action((...services) => new PatientCardHospitalController(...services))
  .build()
