import { version } from '../../package.json'

const env = import.meta.env
const list = (text = '') => text.split(',').filter(Boolean)

/** What differs from one build to the next; `.env` explains each setting. */
export const DeploymentConfig = {
  VERSION: version,
  BRANCH_VER_CODE: env.HV_EDITION || '00',
  PUBLIC_SERVICE_TYPE: env.HV_PUBLIC_SERVICE_TYPE || '0',
  SINGLE_HOSPITAL_ID: env.HV_SINGLE_HOSPITAL_ID || '',
  GROUP_HOSPITAL_FLAG: env.HV_GROUP_HOSPITAL_FLAG || '',
  MONITOR_CODE: env.HV_MONITOR_CODE || env.HV_MONITOR_DEFAULT_CODE || '',
  SERVER_URL_REGISTRY: {
    default: env.HV_SERVER_URL || `${location.origin}/APP/`,
    third: env.HV_THIRD_SERVER_URL || `${location.origin}/hv_sufferers_circle/`,
  } as Record<string, string>,
  /** Hosts that a launch address may send the app's requests to. */
  SERVER_HOSTS: list(env.HV_SERVER_HOSTS),
  /** The partner app's web login page, which a forced log-off opens; without one the app's own. */
  PARTNER_LOGIN_PAGE: env.HV_PARTNER_LOGIN_PAGE || '',
}
