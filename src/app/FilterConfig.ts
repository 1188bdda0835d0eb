/*
 * Turns lists of states, grouped by the chain that guards them, into a lookup by state name.
 * `BootstrapService.initFilter` reads `viewFilter[stateName]` on a change of state: without an
 * entry the change goes on, otherwise the chain is asked and its finish leads to `returnView`. The
 * lookup keeps the last entry for a name, so a state listed under two chains would be guarded by
 * the later one alone. `DOCTOR_STATES` comes from the doctors' route table instead and is checked
 * before the chains, with the doctor's login and first password left out of it.
 */
import type { StateName } from '@/screen_framework/states'
import type { ChainId } from './filters/FilterChainRegister'
import { DOCTOR_ROLE_ROUTER_TABLE } from './routes/DOCTOR_ROLE_ROUTER_TABLE'

/**
 * What the lookup holds for one state, with the fields of `exceptions` laid over the defaults.
 * `my_qr_code` keeps itself as `returnView` and gains `needCustomFinishFn: true`, while
 * `vip_confirm_appoint` has its `returnView` replaced by the home tab. The flag also decides about
 * parameters: an ordinary finish passes `event.toParams` on to the view, the custom one is given
 * the view's name alone.
 */
interface ViewFilterEntry {
  /**
   * Plain text rather than `ChainId`, because `Object.entries` widens the keys of `gated` to
   * strings. `initFilter` may ask another chain than this one: `comm_patient_detail` with an
   * `item` in its parameters needs only `USER_LOGIN_FILTER`.
   */
  chainId: string
  /** Entered once the chain passes. */
  returnView: StateName
  /** The finish goes through `BootstrapService.customFinishFn`. */
  needCustomFinishFn?: boolean
}

/** The states that each chain guards. */
const gated: Partial<Record<ChainId, StateName[]>> = {
  SELECT_HOSPITAL_FILTER: [
    'schedule',
    'triageSelectDept',
    'diagnosticInfo',
    'appointment',
    'clinicStopNotice',
  ],
  SELECT_CUSTOM_PATIENT: ['appoint_confirm', 'regist_confirm'],
  USER_LOGIN_FILTER: [
    'messagecenter',
    'address_manage',
    'abouthelv_feedback',
    'account_authentication',
    'change_phone',
    'change_pwd',
    'rebateBankAdd',
    'coupons',
    'my_medical',
    'appointment_result',
    'medical_orders_reminder',
    'medical_record_reminder',
    'report_reminder',
    'zerede_inpatient_payment',
    'medication_push',
    'unified_push',
    'consult_order_detail',
    'wait_chatting',
    'consult_pay',
    'consult_satisfaction',
    'health_manage',
    'consult_doctor_list',
    'consult_doctor_main',
    'my_prescription',
    'advertisements',
  ],
  USER_LOGIN_AND_SELECT_HOSPITAL_FILTER: [
    'queue',
    'queue_clinic',
    'new_queue',
    'new_queue_clinic',
    'my_healthy',
    'waiting_queue_clinic',
    'waiting_queue_dept',
    'role_view',
    'doctor_login',
    'register_free',
    'card_balance',
    'apply_cash',
  ],
  USER_LOGIN_AND_SELECT_CUSTOM_PATIENT_FILTER: [
    'clinicPayment',
    'my_refund',
    'homeWebNoTitle',
    'inpatient_general',
    'inpatient_payment_query',
    'comm_patient_detail',
    'appointment_regist_list',
    'index_hosp',
    'rush_clinic_record_list_new',
    'my_health_archive',
    'sp_medical_record',
    'appointment_regist_detil',
    'rush_clinic_detail',
    'rush_clinic_success',
    'waiting_for_payment_detail',
    'add_clinic_management_new',
    'my_convenience_clinic',
    'consultation_order',
    'video_interrogation',
    'purchase_medince',
    'consulationnote',
    'patient_card_records',
    'healthCard',
    'vip_appoint_record',
    'vip_confirm_appoint',
  ],
  USER_LOGIN_AND_SELECT_HOSPITAL_AND_SELECT_CUSTOM_PATIENT_FILTER: [
    'report_multiple',
    'satisfaction',
    'my_qr_code',
    'wallet_card_recharge',
    'patient_card_recharge',
    'medical',
    'perpaid',
    'perpaid_pay_info',
    'satisfaction_hospital_list',
    'interaction',
    'patient_card',
    'one_quick_claim',
  ],
  USER_LOGIN_AND_SELECT_CUSTOM_PATIENT_FILTER_AND_SELECT_HOSPITAL: [
    'clinic_payment_revise',
    'clinic_payment_hos',
  ],
  USER_LOGIN_AND_SELECT_HOSPITAL_AND_SELECT_CUSTOM_PATIENT_AND_SELECT_CARD_FILTER: ['medicineOrder'],
  USER_INFORMATION_USER_LOGIN_FILTER: ['message->MAIN_TAB'],
  USER_INFORMATION_USER_LOGIN_AND_SELECT_CUSTOM_PATIENT: ['careDoctors', 'callAmbulance', 'add_information'],
}

/** A passed chain enters the state itself, but for these. */
const exceptions: Partial<Record<StateName, Partial<ViewFilterEntry>>> = {
  vip_confirm_appoint: { returnView: 'home->MAIN_TAB' },
  my_qr_code: { needCustomFinishFn: true },
  wallet_card_recharge: { needCustomFinishFn: true },
  patient_card_recharge: { needCustomFinishFn: true },
}

/** Which states may only be entered once a filter chain passes. */
export const FilterConfig: { viewFilter: Partial<Record<string, ViewFilterEntry>> } = {
  viewFilter: Object.fromEntries(
    Object.entries(gated).flatMap(([chainId, states]) =>
      states.map((state) => [state, { chainId, returnView: state, ...exceptions[state] }]),
    ),
  ),
}

/** What only doctors get to see, whichever way they come. */
export const DOCTOR_STATES = Object.keys(DOCTOR_ROLE_ROUTER_TABLE).filter(
  (state) => !['doctor_login', 'doctor_pwd_init'].includes(state),
)
