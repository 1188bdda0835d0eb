import { operation, reply } from '../core/operations'

/** Settings of the whole platform, by the codes that the app asks for. */
const systemParams: Record<string, string | number> = {
  REG_ENABLED_SECURITYCODE: 'true',
  PATIENT_ALLOW_COUNT: 8,
  I18N_SWITCH_F: 1,
  SYS_FIND_DOCTOR: 1,
  NETWORK_SWITCH: '1',
  DIAGNOSIS_SWITCH: '1',
  DIAGNOSIS_URL: '/demo/partner?nurse',
  DIAGNOSIS_URL_WEIXIN: '/demo/partner?nurse',
  CUS_SERVICE_URL: '/demo/partner?consult',
  SECURE_KEY: 'demo',
  CUS_SERVICE_SWITCH: '1',
  PATIENTS_GROUP_SWITCH: '0',
  RISK_SWITCH: 'true',
  RISK_URL: '/demo/partner?insurance',
  RISK_URL_WEIXIN: '/demo/partner?insurance',
  HEALTH_URL: '/demo/partner/',
  INTELLIGENT_GUIDE_URL: '/demo/partner?guide',
  ELECTRONIC_HEALTH_CARD_RHCM_ISOPEN: 0,
  CUSTOMER_NUMBERS: '400-000-0000',
  SERVICE_TIME: '8:00~20:00',
}

operation('config/action/ParamsystemActionC.jspx', 'querySysParams', ({ params }) => {
  const codes = (params.PARA_CODE ?? '').split(',').filter((code) => code in systemParams)
  const data = Object.fromEntries(codes.map((code) => [code, systemParams[code]]))
  // Some of the app's screens read the values beside `data`.
  return reply({ ...data, data })
})
