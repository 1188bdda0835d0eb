import type { CityRecord } from '@/common/records'
import { version } from '../../package.json'

const env = import.meta.env
const list = (text = '') => text.split(',').filter(Boolean)

/** "province,its code,city,its code" */
function city(text?: string): CityRecord | null {
  const [PROVINCE_NAME, PROVINCE_CODE, CITY_NAME, CITY_CODE] = list(text)
  return CITY_CODE ? { PROVINCE_NAME, PROVINCE_CODE, CITY_NAME, CITY_CODE } : null
}

const SYSTEMS = ['BD09', 'GCJ02', 'WGS84'] as const
/** How positions are written: maps of China are shifted, each in its own way. */
export type CoordinateSystem = (typeof SYSTEMS)[number]
const system = (text?: string) => SYSTEMS.find((name) => name === text) ?? SYSTEMS[0]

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
  /** Where the app runs for its developers: their pay pages stay in a frame. */
  DEVELOPMENT_ADDRESS: env.HV_DEVELOPMENT_ADDRESS || '',
  /** Of the positions that the servers send and get. */
  COORDINATES: system(env.HV_COORDINATES),
  /** Names places, finds routes and hospitals; without it the city is chosen from the list. */
  MAP_SERVICE_URL: env.HV_MAP_SERVICE_URL || '',
  MAP_SERVICE_COORDINATES: system(env.HV_MAP_SERVICE_COORDINATES),
  /** The pictures that maps are made of; without them points stand on plain ground. */
  MAP_TILES: env.HV_MAP_TILES || '',
  MAP_TILES_COORDINATES: system(env.HV_MAP_TILES_COORDINATES),
  /** The health-information site and the guide's page, until the server names others. */
  HEALTH_URL: env.HV_HEALTH_URL || '',
  INTELLIGENT_GUIDE_URL: env.HV_INTELLIGENT_GUIDE_URL || '',
  /** A hospital that names it as its website has none. */
  PRODUCT_PAGE: env.HV_PRODUCT_PAGE || '',
  /** Links of adverts that open a screen of the app: each screen with its address. */
  ADVERT_SCREENS: list(env.HV_ADVERT_SCREENS).map((pair) => pair.split(/=(.*)/, 2)),
  /** Hosts that a launch address may send the app's requests to. */
  SERVER_HOSTS: list(env.HV_SERVER_HOSTS),
  /** Hosts, or origins with their scheme, whose pages may be opened with the user's data after a login. */
  INSURANCE_HOSTS: list(env.HV_INSURANCE_HOSTS),
  /** Where pages come from, around the app or in its frames, that may send it commands. */
  EMBEDDING_ORIGINS: list(env.HV_EMBEDDING_ORIGINS),
  /** The city that the hospital choice opens on, for two kinds of launch. */
  REGION_SOURCE_12: city(env.HV_REGION_SOURCE_12),
  REGION_SERVICE_020073: city(env.HV_REGION_SERVICE_020073),
  /** The hospital whose launches of public service type "020064" have no right side menu. */
  NO_MENU_HOSPITAL_ID: env.HV_NO_MENU_HOSPITAL_ID || '',
  // Partners whose users are logged in on their word: a channel without its values stays off.
  PARTNER_CLIENT_ID: env.HV_PARTNER_CLIENT_ID || '',
  PARTNER_CREDENTIAL: env.HV_PARTNER_CREDENTIAL || '',
  PARTNER_ACCOUNT_NAME: env.HV_PARTNER_ACCOUNT_NAME || '',
  PARTNER_ACCOUNT_PASSWORD: env.HV_PARTNER_ACCOUNT_PASSWORD || '',
  PARTNER_HOSPITAL_ID: env.HV_PARTNER_HOSPITAL_ID || '',
  HAND_OVER_KEY: env.HV_HAND_OVER_KEY || '',
  UNION_LOGIN_HOSPITAL_ID: env.HV_UNION_LOGIN_HOSPITAL_ID || '',
  PARTNER_BANK_CHANNEL: env.HV_PARTNER_BANK_CHANNEL || '',
  /** The hospital of an edition that fixes one, and the city that edition "54" starts in. */
  EDITION_HOSPITAL_ID: env.HV_EDITION_HOSPITAL_ID || '',
  EDITION_54_CITY: city(env.HV_EDITION_54_CITY),
  /** Where the pictures of people without one lie. */
  PICTURE_URL: env.HV_PICTURE_URL || '',
  /** The public service types whose users may have the electronic health card. */
  HEALTH_CARD_SERVICE_TYPES: list(env.HV_HEALTH_CARD_SERVICE_TYPES),
  /** The public service types whose users cannot top up visit cards, nor have them refunded. */
  NO_RECHARGE_SERVICE_TYPES: list(env.HV_NO_RECHARGE_SERVICE_TYPES),
  /** The region's public site for health records; without one the settings have no entry for it. */
  HEALTH_RECORDS_SITE: env.HV_HEALTH_RECORDS_SITE || '',
  /** The six-digit district whose rural insurance scheme is asked. */
  NCMS_AREA_CODE: env.HV_NCMS_AREA_CODE || '',
  /** Where the messaging app's users get the app itself; without an address they are not asked. */
  APP_DOWNLOAD_URL: env.HV_APP_DOWNLOAD_URL || '',
  /** What patients share of a number that was grabbed; without it they share nothing. */
  APPOINT_SHARE_PAGE: env.HV_APPOINT_SHARE_PAGE || '',
  /** The customer service's telephone number. */
  SERVICE_PHONE: env.HV_SERVICE_PHONE || '',
  /** What doctors' calls to their online patients begin with. */
  CALL_BACK_AREA_CODE: env.HV_CALL_BACK_AREA_CODE || '',
  /** What the product links of the outside shop begin with, and what the addresses of its pictures do. */
  GOODS_SHOP: env.HV_GOODS_SHOP || '',
  GOODS_PICTURES: env.HV_GOODS_PICTURES || '',
  /** Crowd-funding: pages that show cases, and the partner who helps. */
  CROWD_FUNDING_CASES: list(env.HV_CROWD_FUNDING_CASES),
  CROWD_FUNDING_PARTNER: env.HV_CROWD_FUNDING_PARTNER || '',
  /** The partner app's web login page, which a forced log-off opens; without one the app's own. */
  PARTNER_LOGIN_PAGE: env.HV_PARTNER_LOGIN_PAGE || '',
}
