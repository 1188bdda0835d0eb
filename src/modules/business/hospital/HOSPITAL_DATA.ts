import { reactive } from 'vue'
import { AppConfig } from '@/app/AppConfig'
import type { Code } from '@/common/records'
import type { StateName } from '@/screen_framework/states'

export interface Slide {
  id?: string
  url: string
}

/** A button of the home grid. */
export interface SudokuEntry {
  name: string
  /** The Chinese name; `name` follows the language. */
  name_org: string
  name_key: string
  /** The line under the name. */
  shortcuts_image_url: string
  shortcuts_image_url_org: string
  shortcuts_image_url_key: string
  /** The state it opens, or a name that `openModule` knows. */
  href: string
  /** Shown before the hospital's rights are known. */
  default: boolean
  /** Its name in operation records and in the hospital's element rules. */
  elementCode: ElementCode
  image_url: string
  image_new_url: string
  image_new_url_next: string
  icon: string
  red?: boolean
  /** Reads as 0: the button only says why it is off. */
  enable?: Code
  disableInfo?: string
}

const PICTURES = 'resource/images/hospital/'

/** What the home grid opens that is no state. */
type Special = 'escortWeb'
type Module = readonly [href: StateName | Special, name: string, subtitle: string, elementCode: string]

/** A new button begins here: its pictures and its icon are asked for then. */
const modules = {
  APPOINTREGIST: ['appointment', '预约挂号', '提前预约快人一步', 'appointment'],
  DOCTOR_CONSULT: ['consult_doctor_list', '咨询医生', '在线咨询医生，康复问题答疑', 'doctorConsult'],
  QUEUING: ['queue', '排队叫号', '实时查看门诊叫号', 'queue'],
  EXAM: ['index_hosp', '报告查询', '及时查看检查报告', 'reportMultiple'],
  JZKCZ: ['patient_card_recharge', '就诊卡充值', '就诊卡在线快速充值、退费', 'walletCardRecharge'],
  SCHEDULE: ['schedule', '医生排班', '医生简介及排班', 'schedule'],
  NAVIGATION: ['hospital_navigation', '院内布局', '地理位置楼层布局', 'hospitalNavigation'],
  FEATURESDEPT: ['features_dept', '特色科室', '医院重点主推科室', 'featuresDept'],
  INTERACTION: ['interaction', '医患互动', '医生与患者沟通的平台', 'interaction'],
  PRICEBOARD: ['price', '价格公示', '查询医院药品、就诊项目的价格', 'price'],
  YYGG: ['hospitalNotice', '医院资讯', '提供最新最全的岚禾及医院的资讯信息', 'hospitalNotice'],
  NCMS: ['ncms.famialy', '新农合', '查询门诊报销和住院报销记录', 'ncmsFamialy'],
  MEDICAL: ['medical', '体检报告', '及时查看体检报告', 'medical'],
  HOSPITALINFO: ['hospital_introduce', '医院简介', '医院相关信息', 'hospitalIntroduce'],
  STOPNOTICE: ['clinicStopNotice', '停诊通知', '医生停诊告知', 'clinicStopNotice'],
  PAYMENT: ['clinicPayment', '门诊缴费', '门诊费用查询&缴费', 'clinicPayment'],
  INPATIENTPAYMENTRECORD: [
    'inpatient_payment_record',
    '住院缴费',
    '住院费用查询&缴费',
    'inpatientPaymentRecord',
  ],
  INPATIENTSATISFACTION: [
    'satisfaction_hospital_list',
    '住院满意度',
    '患者住院评价',
    'satisfactionHospitalList',
  ],
  NURSE_DIAGNOSIS: ['homeWeb', '护士陪诊', '排队取号、规划就诊', 'homeWeb'],
  ONE_KEY_CLAIM: ['one_quick_claim', '理赔', '便捷、快速的线上理赔', 'oneQuickClaim'],
  NETWORK_CLINIC: ['network_clinic_dl', '网络门诊', '视频问诊、远程购药开单', 'networkClinic'],
  NURSE_ESCORT: ['escortWeb', '治疗陪护', '护士陪伴、缓解病痛', 'escortWeb'],
  SERVICE_SATISFACTION: [
    'service_satisfaction',
    '服务满意度评价',
    '国家卫计委调查医院服务满意度入口',
    'service_satisfaction',
  ],
} as const satisfies Record<string, Module>
type ModuleCode = keyof typeof modules
/** By which operation records, and the icons, know a button. */
export type ElementCode = (typeof modules)[ModuleCode][3]

// Icon class, picture, second picture, icon.
const pictures: Record<ModuleCode, [string, string, string, string]> = {
  APPOINTREGIST: ['icon-redcross2', 'order.png', 'order-ico.png', 'icon-doctor-registration'],
  DOCTOR_CONSULT: ['', 'consult.png', 'consult-ico.png', 'icon-doctor-consult'],
  QUEUING: ['icon-line', 'line-up.png', 'line-up-ico.png', 'icon-line-up'],
  EXAM: ['icon-inspect', 'select.png', 'select-ico.png', 'icon-report'],
  JZKCZ: ['icon-card2', 'top-up.png', 'top-up-ico.png', 'icon-medical-card-recharge'],
  SCHEDULE: ['icon-doctors', 'scheduling.png', 'scheduling-ico.png', 'icon-doctor-scheduling'],
  NAVIGATION: ['icon-nav', 'map.png', 'map-ico.png', 'icon-hospital-navigation'],
  FEATURESDEPT: ['icon-feature', 'features.png', 'features-ico.png', 'icon-featured-unit'],
  INTERACTION: ['icon-doctor2', 'chat.png', '', 'icon-interaction'],
  PRICEBOARD: ['icon-drug', 'price.png', '', 'icon-price-publicity'],
  YYGG: ['icon-news', 'news.png', '', 'icon-hospital-information'],
  NCMS: ['icon-xnh', 'xinnonghe.png', '', 'icon-xnh'],
  MEDICAL: ['icon-examination3', 'report.png', '', 'icon-drug-orders'],
  HOSPITALINFO: ['icon-redcross', 'about.png', 'hospital-ico.png', 'icon-hospital-introduction'],
  STOPNOTICE: ['icon-stop', 'notice.png', '', 'icon-stopping-admission'],
  PAYMENT: ['icon-echoscope', 'pay-cost.png', 'pay-cost-ico.png', 'icon-outpatient-payment'],
  INPATIENTPAYMENTRECORD: [
    'icon-hospital2',
    'hospital-pay-cost.png',
    'hospital-pay-cost-ico.png',
    'icon-hospital-costs',
  ],
  INPATIENTSATISFACTION: ['icon-good', 'evaluation.png', '', 'icon-hospitalization-satisfaction'],
  NURSE_DIAGNOSIS: ['icon-nurse f35', 'nurse.png', '', 'icon-nurse-acco'],
  ONE_KEY_CLAIM: ['icon-insurance f35', 'claims.png', '', 'icon-claims'],
  NETWORK_CLINIC: ['', 'net-hospital.png', 'net-hospital-ico.png', 'icon-online-medical'],
  NURSE_ESCORT: ['icon-nurse f35', 'inpatientCare.png', '', 'icon-group'],
  SERVICE_SATISFACTION: ['icon-SATISFACTION f35', 'evaluate.png', '', 'icon-group'],
}

const keyWords: Partial<Record<ModuleCode, string>> = {
  DOCTOR_CONSULT: 'CONSULT_DOCTOR',
  FEATURESDEPT: 'FEATUREDEPT',
}
const picture = (file: string) => file && PICTURES + file

function entry(code: ModuleCode): SudokuEntry {
  const [href, name, info, elementCode] = modules[code]
  const [image_url, image, nextImage, icon] = pictures[code]
  return {
    name,
    name_org: name,
    name_key: `home->MAIN_TAB.name_${keyWords[code] ?? code}`,
    shortcuts_image_url: info,
    shortcuts_image_url_org: info,
    shortcuts_image_url_key: `home->MAIN_TAB.info_${keyWords[code] ?? code}`,
    href,
    default: code !== 'NCMS' || AppConfig.BRANCH_VERSION === '03',
    elementCode,
    image_url,
    image_new_url: picture(image),
    image_new_url_next: picture(nextImage),
    icon,
  }
}

const banners: Record<string, string> = { '00': 'default_banner.jpg', '02': 'orvane_banner.jpg' }

/** What the app itself knows of the home tab: the buttons by module code, and the slides without a hospital's own. */
export const HOSPITAL_DATA = {
  homeSudokuMetaData: {
    /** Screens show these very records: what changes here changes there. */
    data: reactive(
      Object.fromEntries((Object.keys(modules) as ModuleCode[]).map((code) => [code, entry(code)])),
    ) as Partial<Record<string, SudokuEntry>>,
  },
  defaultSlideboxData: (): Slide[] => [
    { url: `resource/images/ads/${banners[AppConfig.BRANCH_VERSION] ?? 'default_banner2.jpg'}` },
  ],
}
