/*
 * Turns the name of a module into the way its screen is opened. Some modules need a filter, a
 * permission or settings of the hospital first, some need parameters, and the others are opened by
 * their name alone. The question for the report settings is answered later, so its answer is
 * checked against the screen and hospital of that moment.
 */
import { Current } from '@/common/Current'
import { isCode, isSameId } from '@/common/flags'
import type { Router } from '@/screen_framework/router'
import { FilterChainInvoker } from '@/vumo_framework/FilterChainInvoker'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { HomeService } from '../home/HomeService'
import { ClinicPaymentReviseService } from '../my_wallet/clinic_payment/ClinicPaymentReviseService'
import { InpatientPaymentService } from '../my_wallet/inpatient_payment/InpatientPaymentService'
import { PatientCardRechargeService } from '../patient_card_recharge/PatientCardRechargeService'
import { HospitalService } from './HospitalService'

const HOME = 'home->MAIN_TAB'

/** Opens a module of the current hospital with what its screen needs. */
export class HospitalModuleService {
  constructor(
    private readonly current: Current,
    private readonly message: VumoMessageService,
    private readonly i18n: VumoI18nService,
    private readonly router: Router,
    private readonly filters: FilterChainInvoker,
    private readonly hospitals: HospitalService,
    private readonly home: HomeService,
    private readonly outpatientBills: ClinicPaymentReviseService,
    private readonly inpatientBills: InpatientPaymentService,
    private readonly topUp: PatientCardRechargeService,
  ) {}

  /**
   * A name with a case of its own returns from the switch; any other falls through to the router.
   * A module that needs preparation therefore needs a case here, or it opens bare.
   */
  open(name: string, hospitalId: string) {
    switch (name) {
      case '':
        return
      case 'queue':
        return this.home.openQueue('hosp')
      case 'inpatient_payment_record':
        return this.openInpatientBills()
      case 'patient_card_recharge':
        return this.topUp.open()
      case 'clinicPayment':
        // The payment service picks the state and hands it to the callback, which only goes there.
        return this.outpatientBills.isMedicalInsurance(1, (state) => this.router.go(state))
      case 'homeWeb':
        return void this.router.go('homeWeb', { withTheDiagnosis: 3 })
      case 'escortWeb':
        return void this.router.go('homeWeb', { withTheDiagnosis: 5 })
      case 'index_hosp':
        return this.openReports(hospitalId)
      case 'consult_doctor_list':
      case 'network_clinic_dl':
        return void this.router.go(name, { hospitalId })
    }
    // The name itself serves as the state, so it has to be one that the router knows.
    this.router.goTo(name)
  }

  private openInpatientBills() {
    this.filters.invokeChain({
      id: 'USER_LOGIN_AND_SELECT_CUSTOM_PATIENT_FILTER',
      token: HOME,
      // The permission is asked for only when the chain has finished, as it depends on a user who
      // is logged in and a patient who is selected.
      onFinash: () => this.inpatientBills.loadPermission(),
    })
  }

  private openReports(hospitalId: string) {
    // Remembered before the question, to notice in the answer that the user has moved on.
    const from = this.router.name
    this.hospitals.getParamValueByName(
      hospitalId,
      'checkType,inHospitalCheckType',
      ({ success, message, data }) => {
        const current = this.current.hospital
        // Comes before the error check, so a late failure is not reported on another screen
        // either. An answer for a hospital that is no longer the current one is dropped too.
        if (this.router.name !== from || !isSameId(current.id, hospitalId)) return
        if (!success || !data) return this.message.refused({ message })
        // Both kinds have to be 0 for the module to count as closed. With `checkType` 0 and
        // `inHospitalCheckType` 1 the reports open, and both values go along.
        if (isCode(data.checkType, 0) && isCode(data.inHospitalCheckType, 0))
          return void this.message.message({
            title: '提示',
            content: '此功能暂未开放，敬请期待！',
            okText: this.i18n.get('home->MAIN_TAB.iKnow', '我知道了'),
          })
        this.router.go('index_hosp', {
          QUERY_TYPE: data.checkType,
          QUERY_TYPE_INHOSPITAL: data.inHospitalCheckType,
        })
      },
    )
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    HospitalModuleService: HospitalModuleService
  }
}

// The order of the names is that of the constructor's parameters, since the services are spread by
// position.
VumoModule()
  .group('vumo.helvaran.hospital.module.service')
  .type('service')
  .name('HospitalModuleService')
  .params([
    'Current',
    'VumoMessageService',
    'VumoI18nService',
    'Router',
    'FilterChainInvoker',
    'HospitalService',
    'HomeService',
    'ClinicPaymentReviseService',
    'InpatientPaymentService',
    'PatientCardRechargeService',
  ])
  .action((...services) => new HospitalModuleService(...services))
  .build()
