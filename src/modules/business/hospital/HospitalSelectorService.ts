import type { Code, HospitalInfo, HospitalRow } from '@/common/records'
import { Live } from '@/screen_framework/scope'
import type { AppScope } from '@/vumo_framework/AppScope'
import type { ActionHolderConfig } from '@/vumo_framework/VumoActionHolderDelegate'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** What a hospital offers; flags are 0 or 1, as number or text. */
export interface ModuleRight {
  MODULE_CODE: string
  MODULE_ID?: Code
  MODULE_NAME?: string
  MODULE_ORDER?: Code
  IS_VISIBLE?: Code
  IS_ENABLE?: Code
  /** Shown when the module is off. */
  DISABLEINFO?: string
}

export interface HosParam {
  IS_DEPT_GRADE?: Code
  isAppointToRegistCardPwd?: Code
  isRegistCardPwd?: Code
  CONSULT_DOCTOR?: Code
  NETWORK_CLINIC?: Code
  SHOW_CLINIC_NUMBER?: Code
  HOS_ELECTRONIC_HEALTH_CARD_RHCM_ISOPEN?: unknown
}

/** A row of the hospital list, a stored hospital, or part of either. */
export type KnownHospital = Partial<HospitalRow & HospitalInfo>
/** Called after a successful switch only; with the hospital's text when its booking is closed. */
export type OnSwitched = (disableText?: string) => void

/** Makes a hospital the current one. */
export class HospitalSelectorService extends Live {
  /** A login started the next switch and chooses the patient itself. */
  loginFrom?: boolean
  /** Steps that login hands to the next switch. */
  toSwitchCustomer?: () => void
  toSelectCustomer?: () => void
  isSwitchCustomerFlag = false
  /** Whether the latest switch succeeded. */
  hospitalIsOpen: 0 | 1 = 1
  oldHospitalInfoCopy: HospitalInfo | null = null
  canReferral?: Code
  regId?: string
  returnView?: string
  surroundingGoBack = false

  // Who opened the hospital chooser.
  isFromFiler = false
  toHospital = false
  fromWxForward: boolean | 0 | 1 = false
  isFromPerpaid = false
  isFromPerpaidPayInfo = false
  isFromClinicPayment = false
  isFromClinicPaymentRevise = false
  isFromClinicPaid = false
  isFromPatientRecharge = false
  isFindGroupByHospital = false
  isFromInpatientPay = false

  selectHospital(
    _id: string,
    _name: string,
    _address: string | undefined,
    _provinceCode: string,
    _provinceName: string,
    _cityCode: string,
    _cityName: string,
    _loadingText?: string,
    _onDone?: OnSwitched,
    _hospitalRow?: KnownHospital,
  ) {}

  selectHospitalAction(
    _id: string,
    _name: string,
    _address: string | undefined,
    _provinceCode: string,
    _provinceName: string,
    _cityCode: string,
    _cityName: string,
    _loadingText?: string,
    _onDone?: OnSwitched,
    _hospitalRow?: KnownHospital,
    _showLoading: boolean | 1 = true,
    _skipPatientSelection = false,
  ) {}

  selectHospitalById(_id: string, _onDone?: OnSwitched) {}
  getHospitalListData(
    _provinceCode: string,
    _cityCode: string,
    _refresh: boolean,
    _onRows?: (rows: HospitalRow[]) => void,
  ) {}
  hospitalFilter(
    rows: HospitalRow[],
    _provinceCode: string,
    _cityCode: string,
    _userType: Code,
  ): HospitalRow[] {
    return rows
  }
  /** Offers the Uyghur language once in the province that speaks it. */
  changeLaguage(_byHospital: boolean, _scope: AppScope) {}
  saveHidInUserInfo(_userId: string, _hospitalId: string) {}
  setReturnView(_state: string) {}

  setConfigs(_rights: ModuleRight[]): string | undefined {
    return undefined
  }
  setHosParam(_params?: HosParam) {}
  setAdv(_adv?: { ADV_ID: string; ADV_URL: string }[]) {}
  setElement(_config?: ActionHolderConfig) {}
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    HospitalSelectorService: HospitalSelectorService
  }
}

VumoModule()
  .group('vumo.helvaran.hospital.hospital_selector.service')
  .type('service')
  .name('HospitalSelectorService')
  .action(() => new HospitalSelectorService())
  .build()
