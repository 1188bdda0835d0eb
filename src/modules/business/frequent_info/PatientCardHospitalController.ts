import { CacheServiceBus } from '@/app/CacheServiceBus'
import { isOn } from '@/common/flags'
import { leaveScreen } from '@/common/navigation'
import { EXPERIENCE_HOSPITAL, type HospitalRow } from '@/common/records'
import type { Router } from '@/screen_framework/router'
import type { AppScope } from '@/vumo_framework/AppScope'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { HospitalChoice } from '../hospital/HospitalChoice'
import { HospitalSelectorService } from '../hospital/HospitalSelectorService'
import { ClinicPaidService } from '../my_wallet/clinic_payment/ClinicPaidService'
import { InpatientGeneralService } from '../my_wallet/inpatient_payment/InpatientGeneralService'
import { PatientCardService } from './PatientCardService'

const STATE = 'patient_card_hospital'

/** The hospital that a card is added at, or whose bills are shown: the current hospital stays. */
export class PatientCardHospitalController extends HospitalChoice {
  /** Hospitals that have made or are making a card: one is enough. */
  private readonly served = new Set<string>()

  constructor(
    caches: CacheServiceBus,
    private readonly router: Router,
    appScope: AppScope,
    private readonly message: VumoMessageService,
    listeners: VumoListenerRegister,
    selector: HospitalSelectorService,
    private readonly service: PatientCardService,
    private readonly outpatientBills: ClinicPaidService,
    private readonly inpatientBills: InpatientGeneralService,
  ) {
    super(caches, appScope, selector)
    listeners.regist({ focus: STATE, when: 'BEFORE_ENTER', direction: 'both', action: () => this.load() })
    listeners.regist({
      focus: STATE,
      when: 'HARDWARE_BACK',
      action: ({ stopAction }) => {
        stopAction()
        this.back()
      },
    })
  }

  load() {
    const { area } = this.service.scopeAdd
    if (area.CITY_NAME) this.loadRows(area)
    else this.status = 'ready'
  }
  /** The experience hospital has no cards of its own. */
  protected override isOffered({ HOSPITAL_ID }: HospitalRow) {
    return String(HOSPITAL_ID) !== EXPERIENCE_HOSPITAL
  }

  backToProvince() {
    if (this.canSelectCity) this.router.go('patient_card_city')
  }

  protected choose(row: HospitalRow) {
    const { HOSPITAL_ID } = row
    if (this.service.fromOtherRoute === 'clinicPaid') {
      this.outpatientBills.getHospitalClose(HOSPITAL_ID, () => {
        this.outpatientBills.popupHospitalId = HOSPITAL_ID
        this.showBills('clinicPaid')
      })
    } else if (this.service.fromOtherRoute === 'inpatient_general') {
      this.inpatientBills.afterChangeHospital(HOSPITAL_ID, (state) => this.showBills(state))
    } else this.chooseForCard(row)
  }

  private showBills(state: string) {
    if (!this.isShown) return
    this.service.fromOtherRoute = undefined
    this.router.goTo(state)
  }

  private chooseForCard({ HOSPITAL_ID, HOSPITAL_NAME }: HospitalRow) {
    const { service } = this
    service.getShowInfo(HOSPITAL_ID, ({ success, data, message }) => {
      if (!this.isShown) return
      if (!success) return this.message.refused({ message })
      if (isOn(data?.CARD_TYPE) && !isOn(data?.SHOW_INPUT_BOX)) return this.addVirtualCard(HOSPITAL_ID)
      Object.assign(service, { hospIdChange: HOSPITAL_ID, hospNameChange: HOSPITAL_NAME, showInfo: data })
      leaveScreen()
    })
  }

  /** There is nothing to fill in: the hospital makes the card itself. */
  private addVirtualCard(hospitalId: string) {
    if (this.served.has(hospitalId)) return
    this.served.add(hospitalId)
    let isAdded = false
    this.service.addCard(
      { userVsId: this.service.selectUserInfoUsed?.USER_VS_ID, hospitalId, cardNo: '', cardType: 0 },
      ({ success, message }) => {
        isAdded = success
        this.message.outcome({ success, message })
      },
      () => isAdded || this.served.delete(hospitalId),
    )
  }

  protected leave() {
    this.service.fromOtherRoute = undefined
    leaveScreen()
  }

  private get isShown() {
    return this.router.shown?.scope === this
  }
}

VumoModule()
  .group('vumo.helvaran.frequent_info.patient_card_hospital.controller')
  .type('controller')
  .name('PatientCardHospitalController')
  .params([
    'CacheServiceBus',
    'Router',
    'AppScope',
    'VumoMessageService',
    'VumoListenerRegister',
    'HospitalSelectorService',
    'PatientCardService',
    'ClinicPaidService',
    'InpatientGeneralService',
  ])
  .action((...services) => new PatientCardHospitalController(...services))
  .build()
