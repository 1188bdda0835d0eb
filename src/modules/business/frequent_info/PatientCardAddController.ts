/*
 * Takes the details of a new visit card, checks them and sends them to the card service. The form
 * object is kept in the record that the router holds for this screen, and the pickers for city,
 * hospital and type are given that same object, so what they set is found here on return. The
 * hospital's settings come either from load() or from form.showInfo, which enter() uses up; both
 * ways end in apply(). The settings then decide which checks submit() makes and whether a card is
 * requested without any action of the user.
 */
import { Sending } from '@/common/Sending'
import { DeploymentConfig } from '@/app/DeploymentConfig'
import { Current } from '@/common/Current'
import { isDataBlank } from '@/common/identity'
import { isOn } from '@/common/flags'
import { leaveScreen } from '@/common/navigation'
import { followOwner } from '@/common/owner'
import { type CustomPatient, EXPERIENCE_HOSPITAL } from '@/common/records'
import { plugins } from '@/screen_framework/plugins'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import type { Opened } from '@/screen_framework/states'
import { VumoScanService } from '@/vumo_framework/device/VumoScanService'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { AddCardForm, type AddCardParams, type CardType } from './AddCardForm'
import { PatientCardService } from './PatientCardService'

const STATE = 'patient_card_add'

/** Adds a visit card for a patient, in the way that the hospital offers. */
export class PatientCardAddController extends Scope {
  readonly form: AddCardForm
  state: 'loading' | 'ready' | 'refused' | 'failed' = 'ready'
  refusal?: string
  /**
   * The settings of the form's hospital; the getters below read their flags from here, so
   * replacing this object changes what the screen offers.
   */
  showInfo: AddCardParams = {}
  readonly sending = new Sending()
  /** The hospital has made a card itself. */
  isAdded = false
  /**
   * Empty while a list is on its way or could not be had. The length is then 0 and not 1, so the
   * type still counts as one to be chosen.
   */
  private types: CardType[] = []
  /**
   * Read once on construction. It decides whether the hospital may be changed and what happens to
   * a card that has yet to be checked.
   */
  private readonly isPatientCardEntry: boolean
  private readonly opened: Partial<Opened['patient_card_add']>
  /** Hospitals that were asked for a card on arrival: once is enough. */
  private readonly asked = new Set<string>()

  constructor(
    private readonly current: Current,
    private readonly router: Router,
    private readonly message: VumoMessageService,
    private readonly i18n: VumoI18nService,
    private readonly scanner: VumoScanService,
    listeners: VumoListenerRegister,
    private readonly service: PatientCardService,
  ) {
    super()
    this.isPatientCardEntry = router.behind === 'patient_card'
    this.opened = router.opened(STATE)
    // A screen that is built anew finds what was filled in.
    this.form = this.opened.form ??= new AddCardForm(current.hospital)
    // A number typed for one current patient must not be sent for the next. If the screen was
    // opened for a given patient, a change of the current one does not matter and the number
    // stays.
    const forget = () => {
      if (!this.opened.patient) this.form.card.NUM = ''
    }
    followOwner('patient', { forget })
    listeners.regist({ focus: STATE, when: 'BEFORE_ENTER', direction: 'both', action: () => this.enter() })
    // The form and the opened record must be in place before this call, since it reads the
    // hospital and the patient from them.
    this.load()
  }

  /** For whom the card is. */
  get patient(): CustomPatient {
    return this.opened.patient ?? this.current.patient
  }

  /**
   * Picks up what has changed in the form while another screen was open. Without new settings in
   * the form it ends early and keeps the present state.
   */
  private enter() {
    const { form } = this
    if (this.router.behind === 'index_hosp') form.card.NUM = ''
    if (!form.hospital.ID) this.showInfo = {}
    const { showInfo } = form
    if (!showInfo) return
    // Cleared before use, so that the next entry does not apply the same settings again and reset
    // isAdded.
    form.showInfo = undefined
    this.loadTypes()
    this.apply(showInfo)
  }

  /** How the hospital lets cards be added. */
  load() {
    // Without a hospital or a patient id nothing is requested and the state stays as it is.
    const { ID } = this.form.hospital
    if (!ID || !this.patient.USER_VS_ID) return
    this.state = 'loading'
    // Replies can come after another hospital was chosen. If "5" was asked for and the form now
    // holds "8", the reply for "5" is dropped, whether it is a success or a failure.
    const isAsked = () => this.form.hospital.ID === ID
    this.service.getShowInfo(
      ID,
      ({ success, data, message }) => {
        if (!isAsked()) return
        if (success) this.apply(data)
        else Object.assign(this, { state: 'refused', refusal: message })
      },
      () => {
        if (isAsked()) this.state = 'failed'
      },
    )
    // The types are asked for alongside the settings, so the two replies may come in either order.
    this.loadTypes()
  }

  private loadTypes() {
    const { ID } = this.form.hospital
    // Emptied first, so that the types of the former hospital are not offered for the new one.
    this.types = []
    this.service.loadTypeList(ID, (types) => {
      if (this.form.hospital.ID !== ID) return
      this.types = types
      // A sole type is set at once, because selectType() does not open the picker when there is
      // just one.
      if (types.length === 1) this.form.setCardType(types[0])
    })
  }

  /**
   * Makes new settings valid and, where nothing has to be filled in, requests the card straight
   * away.
   */
  private apply(showInfo: AddCardParams = {}) {
    Object.assign(this, { showInfo, state: 'ready', isAdded: false })
    const { ID } = this.form.hospital
    // With CARD_TYPE on and SHOW_INPUT_BOX off the card is requested at the first call for a
    // hospital; a second call with the same ID stops here. If a number is wanted, the user has to
    // submit.
    if (!this.onlyCard || this.hasNumber || this.asked.has(ID)) return
    // Noted before the request, so a refused or failed one is not repeated by itself. A direct
    // call of submit() is still possible.
    this.asked.add(ID)
    this.submit()
  }

  // What the hospital offers

  /** It makes the cards itself. */
  get onlyCard() {
    return isOn(this.showInfo.CARD_TYPE)
  }
  get hasNumber() {
    return isOn(this.showInfo.SHOW_INPUT_BOX)
  }
  get canScan() {
    // The hospital must allow it and the device must have the scanning plugin.
    return isOn(this.showInfo.IS_SCAN_CODE) && !!plugins().scanning
  }
  get specialNote() {
    const note = this.showInfo.CARD_SPECIAL_DESCRIPTION
    return this.onlyCard || isDataBlank(note) ? '' : note
  }
  /** A single type needs no choice. */
  get iconIsShow() {
    return this.types.length !== 1
  }
  /** The electronic health card can be used here: no number is needed. */
  get electronicHealthCardRhcmIsopen() {
    // The platform, the hospital and the current service type must all agree. validateCard() then
    // accepts an empty number.
    return (
      isOn(this.service.ELECTRONIC_HEALTH_CARD_RHCM_ISOPEN) &&
      isOn(this.showInfo.HOS_ELECTRONIC_HEALTH_CARD_RHCM_ISOPEN) &&
      DeploymentConfig.HEALTH_CARD_SERVICE_TYPES.includes(this.current.serviceType)
    )
  }
  get isTiyanHospital() {
    return this.form.hospital.ID === EXPERIENCE_HOSPITAL
  }
  /** Elsewhere the card is needed at the current hospital. */
  get canSelectHospital() {
    return this.isPatientCardEntry && !this.current.isHospitalFixed
  }

  // What the user does

  selectCity() {
    if (this.canSelectHospital) this.router.go('patient_card_city', { form: this.form })
  }
  selectHospital() {
    // The hospital picker lists by the area in the form, so province and city must be known first.
    if (!this.canSelectHospital || !this.isValid(this.validateArea)) return
    this.router.go('patient_card_hospital', { form: this.form, patient: this.patient })
  }
  selectType() {
    // Types belong to a hospital. If that is missing, validateHospital() names the area first when
    // the area is missing too.
    if (this.iconIsShow && this.isValid(this.validateHospital))
      this.router.go('patient_card_type', { form: this.form })
  }

  scan() {
    // The scanned text replaces what was typed and is submitted at once, with the same checks as
    // typed input. If a check complains, the number stays in the form.
    this.scanner.scan(
      (text) => {
        this.form.card.NUM = text
        this.submit()
      },
      () => this.message.broadcast({ content: this.i18n.get('regist.failScaner', '扫描失败!') }),
    )
  }

  showPicture() {
    this.message.dialog({
      title: this.form.card.NAME,
      template: 'modules/business/frequent_info/views/delay_views/card_picture',
      scope: this,
      tapBgToClose: true,
      buttons: [
        {
          text: this.i18n.get('commonText.iknowMsg', '确定'),
          style: 'ok_button',
          click: () => this.message.closePopup(),
        },
      ],
    })
  }
  showTips() {
    this.message.message({
      title: this.i18n.get('commonText.warmTipMsg', '温馨提示'),
      content: this.i18n.get('patient_card_select.addNewCardTalk', this.showInfo.ADD_CARD_DESCRIPTION ?? ''),
      okText: this.i18n.get('commonText.iknowMsg', '确定'),
    })
  }

  submit() {
    // The order of the checks is the order of the complaints: hospital first, then card.
    if (!this.isValid(this.validateHospital, this.validateCard)) return
    const { hospital, card } = this.form
    // Fixed before sending, because the settings may belong to another hospital by the time the
    // reply comes. For such a card the type is sent as 0, whatever the form holds.
    const isVirtual = this.onlyCard
    const newCard = {
      userVsId: this.patient.USER_VS_ID,
      hospitalId: hospital.ID,
      cardNo: card.NUM.trim(),
      cardType: isVirtual ? 0 : card.TYPE,
    }
    this.sending.start(() =>
      this.service.addCard(newCard, ({ success, message, data }) => {
        const isPending = success && data?.SUCCESS_FLAG === 'FALSE'
        // If a feature waits for the card, an unchecked one must not let it go on. Opened from the
        // card list, or no longer shown, the reply is treated like any other success.
        if (isPending && !this.isPatientCardEntry && this.$isShown) return this.showPending(message)
        this.message.outcome({ success, message })
        if (!success) return
        // A card that the hospital made leaves the screen open and sets isAdded. Otherwise the
        // screen is left, but only while it is shown, since a late reply would close a different
        // one.
        if (isVirtual) this.isAdded = true
        else if (this.$isShown) leaveScreen()
      }),
    )
  }

  /** The card cannot be used yet: nothing that waits for it goes on. */
  private showPending(message = '') {
    const { router } = this
    const advice = '请在确认成功添加就诊卡以后再进行后续的业务操作！'
    this.message.broadcast({ content: message + this.i18n.get('patient_card_add.qur', advice) })
    const { patient, onBackFromList } = this.opened
    // A gate would only ask for the card again.
    const isOfPicker = router.behind === 'patient_card_select'
    // Used when the opener named no way back: with the card picker behind, back from the card list
    // then leads to the home tab. In other cases no handler is passed.
    const home = isOfPicker ? () => void router.go('home->MAIN_TAB') : undefined
    router.makeBehindCurrent(isOfPicker ? 2 : 1)
    router.go('patient_card', { patient, onBack: onBackFromList ?? home })
  }

  // What must be there

  /** Each check gives what is missing; the first complaint is shown. */
  private isValid(...checks: (() => string)[]) {
    // All checks run, and the first text that is not empty wins. They are passed as bare methods,
    // so each needs call(this) to reach the form.
    const complaint = checks.map((check) => check.call(this)).find(Boolean)
    if (complaint) this.message.broadcast({ content: complaint })
    return !complaint
  }
  private validateArea() {
    const { PROVINCE_NAME, CITY_NAME } = this.form.area
    return PROVINCE_NAME && CITY_NAME ? '' : this.i18n.get('patient_card.localNotNull', '地区不能为空！')
  }
  private validateHospital() {
    // A chosen hospital is enough: the area is not checked again.
    if (this.form.hospital.ID) return ''
    return this.validateArea() || this.i18n.get('patient_card.hospNotNull', '医院不能为空！')
  }
  private validateCard() {
    const { TYPE, NUM } = this.form.card
    // A card that the hospital makes has no type to choose, but its number is still checked if the
    // hospital shows the input box.
    if (!TYPE && !this.onlyCard) return this.i18n.get('patient_card.selectCardTypePur', '请选择卡类型！')
    if (!this.hasNumber || this.electronicHealthCardRhcmIsopen) return ''
    return this.service.validateCardNum(NUM)
  }
}

// The params are passed to the constructor by position, so both lists must change together.
VumoModule()
  .group('vumo.helvaran.frequent_info.patient_card_add.controller')
  .type('controller')
  .name('PatientCardAddController')
  .params([
    'Current',
    'Router',
    'VumoMessageService',
    'VumoI18nService',
    'VumoScanService',
    'VumoListenerRegister',
    'PatientCardService',
  ])
  .action((...services) => new PatientCardAddController(...services))
  .build()
