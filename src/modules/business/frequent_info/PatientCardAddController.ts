import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { DeploymentConfig } from '@/app/DeploymentConfig'
import { SelectCardDef } from '@/app/filters/SelectCardDef'
import { isDataBlank } from '@/common/identity'
import { isOn } from '@/common/flags'
import { leaveScreen } from '@/common/navigation'
import { type CustomPatient, EXPERIENCE_HOSPITAL, type HospitalInfo } from '@/common/records'
import { escapeMarkup } from '@/common/text'
import { plugins } from '@/screen_framework/plugins'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import type { AppScope } from '@/vumo_framework/AppScope'
import { VumoScanService } from '@/vumo_framework/device/VumoScanService'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { AddCardForm, type CardType } from './AddCardForm'
import { type AddCardParams, PatientCardService } from './PatientCardService'

const { MEMORY_CACHE, STORAGE_CACHE } = CACHE_CONSTANTS
const STATE = 'patient_card_add'

/** Adds a visit card for a patient, in the way that the hospital offers. */
export class PatientCardAddController extends Scope {
  readonly form: AddCardForm
  readonly patient: CustomPatient
  state: 'loading' | 'ready' | 'refused' | 'failed' = 'ready'
  refusal?: string
  showInfo: AddCardParams = {}
  isSending = false
  /** The hospital has made a card itself. */
  isAdded = false
  private types: CardType[] = []
  private readonly isPatientCardEntry: boolean
  /** Hospitals that were asked for a card on arrival: once is enough. */
  private readonly asked = new Set<string>()

  constructor(
    private readonly caches: CacheServiceBus,
    private readonly router: Router,
    private readonly appScope: AppScope,
    private readonly message: VumoMessageService,
    private readonly i18n: VumoI18nService,
    private readonly scanner: VumoScanService,
    listeners: VumoListenerRegister,
    private readonly gate: SelectCardDef,
    private readonly service: PatientCardService,
  ) {
    super()
    this.isPatientCardEntry = router.behind === 'patient_card'
    const isOfCardPages = this.isPatientCardEntry || router.behind === 'patient_card_select'
    const current = this.memory.get<CustomPatient>(MEMORY_CACHE.CURRENT_CUSTOM_PATIENT)
    this.patient = { ...((isOfCardPages && service.selectUserInfoUsed) || current) }
    this.form = new AddCardForm(caches.getStorageCache().get<HospitalInfo>(STORAGE_CACHE.HOSPITAL_INFO))
    service.fromAppoint = false
    service.hospIdChange = undefined
    listeners.regist({ focus: STATE, when: 'BEFORE_ENTER', direction: 'both', action: () => this.enter() })
    listeners.regist({
      focus: STATE,
      when: 'HARDWARE_BACK',
      action: ({ stopAction }) => {
        stopAction()
        this.back()
      },
    })
    this.load()
  }

  private enter() {
    const { service } = this
    service.scopeAdd = this.form
    if (this.router.behind === 'index_hosp') this.form.card.NUM = ''
    if (!this.form.hospital.ID) this.showInfo = {}
    const { hospIdChange, hospNameChange = '', showInfo } = service
    if (!hospIdChange) return
    service.hospIdChange = undefined
    this.form.setHospital(hospIdChange, hospNameChange)
    this.loadTypes()
    this.apply(showInfo)
  }

  /** How the hospital lets cards be added. */
  load() {
    const { ID } = this.form.hospital
    if (!ID || !this.patient.USER_VS_ID) return
    this.state = 'loading'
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
    this.loadTypes()
  }

  private loadTypes() {
    const { ID } = this.form.hospital
    this.types = []
    this.service.loadTypeList(ID, (types) => {
      if (this.form.hospital.ID !== ID) return
      this.types = types
      if (types.length === 1) this.form.setCardType(types[0])
    })
  }

  private apply(showInfo: AddCardParams = {}) {
    Object.assign(this, { showInfo, state: 'ready', isAdded: false })
    const { ID } = this.form.hospital
    if (!this.onlyCard || this.hasNumber || this.asked.has(ID)) return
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
    const serviceType = this.memory.get<string>(MEMORY_CACHE.CURRENT_USER_PUBLIC_SERVER_TYPE) ?? ''
    return (
      isOn(this.service.ELECTRONIC_HEALTH_CARD_RHCM_ISOPEN) &&
      isOn(this.showInfo.HOS_ELECTRONIC_HEALTH_CARD_RHCM_ISOPEN) &&
      DeploymentConfig.HEALTH_CARD_SERVICE_TYPES.includes(serviceType)
    )
  }
  get isTiyanHospital() {
    return this.form.hospital.ID === EXPERIENCE_HOSPITAL
  }
  /** Elsewhere the card is needed at the current hospital. */
  get canSelectHospital() {
    return this.isPatientCardEntry && !this.appScope.isHospitalFixed
  }

  // What the user does

  selectCity() {
    if (this.canSelectHospital) this.router.go('patient_card_city')
  }
  selectHospital() {
    if (this.canSelectHospital && this.isValid(this.validateArea)) this.router.go('patient_card_hospital')
  }
  selectType() {
    if (this.iconIsShow && this.isValid(this.validateHospital)) this.router.go('patient_card_type')
  }

  scan() {
    this.scanner.scan(
      (text) => {
        this.form.card.NUM = text
        this.submit()
      },
      () => this.message.broadcast({ content: this.i18n.get('regist.failScaner', '扫描失败!') }),
    )
  }

  showPicture() {
    const src = escapeMarkup(this.form.card.CARD_URL).replace(/"/g, '&quot;')
    this.message.message({ title: this.form.card.NAME, content: `<img src="${src}" alt="">` })
  }
  showTips() {
    this.message.message({
      title: this.i18n.get('commonText.warmTipMsg', '温馨提示'),
      content: this.i18n.get('patient_card_select.addNewCardTalk', this.showInfo.ADD_CARD_DESCRIPTION ?? ''),
      okText: this.i18n.get('commonText.iknowMsg', '确定'),
    })
  }

  submit() {
    if (this.isSending) return
    if (!this.isValid(this.validateHospital, this.validateCard)) return
    const { hospital, card } = this.form
    const isVirtual = this.onlyCard
    this.isSending = true
    this.service.addCard(
      {
        userVsId: this.patient.USER_VS_ID,
        hospitalId: hospital.ID,
        cardNo: card.NUM.trim(),
        cardType: isVirtual ? 0 : card.TYPE,
      },
      ({ success, message, data }) => {
        const isPending = success && data?.SUCCESS_FLAG === 'FALSE'
        if (isPending && !this.isPatientCardEntry && this.isShown) return this.showPending(message)
        this.message.outcome({ success, message })
        if (!success) return
        if (isVirtual) this.isAdded = true
        else if (this.isShown) this.finish()
      },
      () => (this.isSending = false),
    )
  }

  /** The card cannot be used yet: nothing that waits for it goes on. */
  private showPending(message = '') {
    const { service, router } = this
    const advice = '请在确认成功添加就诊卡以后再进行后续的业务操作！'
    this.message.broadcast({ content: message + this.i18n.get('patient_card_add.qur', advice) })
    if (service.fromSource !== 'fromAppoint') service.fromSource = 'patientCardSelect'
    service.selectUserInfoUsed = this.patient
    this.gate.isFromFiler = false
    if (router.behind === 'patient_card_select') router.relabel(-1, 'patient_card')
    router.go('patient_card')
  }

  private finish() {
    const { service } = this
    if (service.fromSource === 'fromAppoint') service.fromSource = undefined
    this.back()
  }

  back() {
    const { fromPatientCard } = this.service
    this.service.fromPatientCard = false
    if (fromPatientCard) this.router.go('patient_card')
    else leaveScreen()
  }

  // What must be there

  /** Each check gives what is missing; the first complaint is shown. */
  private isValid(...checks: (() => string)[]) {
    const complaint = checks.map((check) => check.call(this)).find(Boolean)
    if (complaint) this.message.broadcast({ content: complaint })
    return !complaint
  }
  private validateArea() {
    const { PROVINCE_NAME, CITY_NAME } = this.form.area
    return PROVINCE_NAME && CITY_NAME ? '' : this.i18n.get('patient_card.localNotNull', '地区不能为空！')
  }
  private validateHospital() {
    if (this.form.hospital.ID) return ''
    return this.validateArea() || this.i18n.get('patient_card.hospNotNull', '医院不能为空！')
  }
  private validateCard() {
    const { TYPE, NUM } = this.form.card
    if (!TYPE && !this.onlyCard) return this.i18n.get('patient_card.selectCardTypePur', '请选择卡类型！')
    if (!this.hasNumber || this.electronicHealthCardRhcmIsopen) return ''
    return this.service.validateCardNum(NUM)
  }

  private get isShown() {
    return this.router.shown?.scope === this
  }
  private get memory() {
    return this.caches.getMemoryCache()
  }
}

VumoModule()
  .group('vumo.helvaran.frequent_info.patient_card_add.controller')
  .type('controller')
  .name('PatientCardAddController')
  .params([
    'CacheServiceBus',
    'Router',
    'AppScope',
    'VumoMessageService',
    'VumoI18nService',
    'VumoScanService',
    'VumoListenerRegister',
    'SelectCardDef',
    'PatientCardService',
  ])
  .action((...services) => new PatientCardAddController(...services))
  .build()
