import { operation, reply, store } from '../core/operations'
import { healthSite } from '../world/health_site'
import { origin, partnerPage } from '../world/partner_page'
import { PATIENT_LIMIT } from '../world/patients'

/** Settings of the whole platform, by the codes that the app asks for. */
export const systemParams = store<Record<string, string | number>>(() => ({
  REG_ENABLED_SECURITYCODE: 'true',
  PATIENT_ALLOW_COUNT: PATIENT_LIMIT,
  // Only a few screens have their texts in the second language.
  I18N_SWITCH_F: 0,
  SYS_FIND_DOCTOR: 1,
  NETWORK_SWITCH: '1',
  DIAGNOSIS_SWITCH: '1',
  DIAGNOSIS_URL: partnerPage('护士陪诊'),
  DIAGNOSIS_URL_WEIXIN: partnerPage('护士陪诊'),
  CUS_SERVICE_URL: partnerPage('护士咨询'),
  SECURE_KEY: 'demo',
  CUS_SERVICE_SWITCH: '1',
  PATIENTS_GROUP_SWITCH: '1',
  RISK_SWITCH: 'true',
  RISK_URL: partnerPage('保险'),
  RISK_URL_WEIXIN: partnerPage('保险'),
  HEALTH_URL: healthSite,
  MyHealthUrl: `${origin}/demo`,
  INTELLIGENT_GUIDE_URL: partnerPage('智能导诊'),
  RISK_PROMOTION_SWITCH: '1',
  RISK_PROMOTION_START_TIME: '2026-01-01 00:00:00',
  ELECTRONIC_HEALTH_CARD_RHCM_ISOPEN: 1,
  IS_HOSPITAL_CLINIC_REBATE: 'true',
  IS_PATIENT_CARD_REBATE: 'false',
  IS_HOSPITAL_PREFEE_REBATE: 'false',
  HEARTH_ARCHIVE_VARNEL: '1',
  HEARTH_ARCHIVE_APP: '1',
  CUSTOMER_NUMBERS: '400-000-0000',
  SERVICE_TIME: '8:00~20:00',
}))

operation('config/action/ParamsystemActionC.jspx', 'querySysParams', ({ params }) => {
  const codes = (params.PARA_CODE ?? '').split(',').filter((code) => code in systemParams.value)
  const data = Object.fromEntries(codes.map((code) => [code, systemParams.value[code]]))
  // Some of the app's screens read the values beside `data`.
  return reply({ ...data, data })
})
