/*
 * Holds the table of hospitals and clinics with their rights, rules, slides and settings. Each
 * entry is a short description that `hospital` fills up with defaults while the module loads, so
 * the constants that it uses have to stand above the two tables. Other code reads the lists
 * directly or finds one entry with `hospitalOf`. Settings are not merged here: an entry keeps its
 * own, and whoever reads them falls back to `commonParams`.
 */
import type { HospitalRow } from '../../src/common/records'
import type { ActionHolderConfig } from '../../src/vumo_framework/VumoActionHolderDelegate'
import { hospitalLogo, slide } from './pictures'
import { placeOf } from './regions'

/** What a hospital lets its patients use, in the order of its home screen. */
export interface ModuleRight {
  MODULE_CODE: string
  /**
   * Counted from 1 within one hospital's list, so it does not identify a module across hospitals:
   * APPOINT is 1 where everything is offered but 2 in a list that begins with DOCTOR_CONSULT.
   */
  MODULE_ID: string
  MODULE_NAME: string
  MODULE_ORDER: number
  IS_VISIBLE: 0 | 1
  IS_ENABLE: 0 | 1
  /**
   * The reason that the patient is told; empty while the module is on.
   */
  DISABLEINFO: string
}

interface DemoHospital {
  row: HospitalRow
  /** Why it takes no requests at all. */
  closed?: string
  /**
   * Every module, all of them on, unless the description brings a list of its own.
   */
  rights: ModuleRight[]
  /**
   * Changes to single buttons of a screen, such as hiding one or showing a message first; empty by
   * default.
   */
  rules: ActionHolderConfig
  slides: { ADV_ID: string; ADV_URL: string }[]
  /** Its own settings; what is missing comes from `commonParams`. */
  params: Record<string, string | number>
}

/**
 * The order of the keys is the order of the buttons for a hospital that offers everything.
 */
const modules = {
  APPOINT: '预约',
  REGIST: '挂号',
  PAYMENT: '门诊缴费',
  EXAM: '报告查询',
  QUEUING: '排队叫号',
  DOCTOR_CONSULT: '咨询医生',
  NETWORK_CLINIC: '网络门诊',
  JZKCZ: '就诊卡充值',
  INPATIENTPAYMENTRECORD: '住院缴费',
  SCHEDULE: '医生排班',
  NAVIGATION: '院内布局',
  FEATURESDEPT: '特色科室',
  STOPNOTICE: '停诊通知',
  PRICEBOARD: '价格公示',
  MEDICAL: '体检报告',
  YYGG: '医院资讯',
  HOSPITALINFO: '医院简介',
  INTERACTION: '医患互动',
  INPATIENTSATISFACTION: '住院满意度',
  SERVICE_SATISFACTION: '服务满意度评价',
  NURSE_DIAGNOSIS: '护士陪诊',
  NURSE_ESCORT: '治疗陪护',
  ONE_KEY_CLAIM: '理赔',
}
/**
 * Taken from the table, so that a misspelt code in a hospital's rights does not compile.
 */
type ModuleCode = keyof typeof modules
const everything = Object.keys(modules) as ModuleCode[]

/** Modules that are off, each with what the patient is told. */
type Off = Partial<Record<ModuleCode, string>>

/**
 * Position gives id and order, and a reason in `off` switches a module off without hiding it. With
 * INPATIENTPAYMENTRECORD in `off`, that module keeps IS_VISIBLE 1 but gets IS_ENABLE 0 and the
 * reason as DISABLEINFO. The test is for a non-empty reason, so an empty one leaves the module on.
 */
const rightsOf = (codes: ModuleCode[], off: Off = {}): ModuleRight[] =>
  codes.map((code, index) => ({
    MODULE_CODE: code,
    MODULE_ID: String(index + 1),
    MODULE_NAME: modules[code],
    MODULE_ORDER: index + 1,
    IS_VISIBLE: 1,
    IS_ENABLE: off[code] ? 0 : 1,
    DISABLEINFO: off[code] ?? '',
  }))

/** Video consultation and buying medicine from afar have no button of their own: only a refusal is listed. */
const withoutOnlineVisits: ModuleRight[] = ['41', '42'].map((MODULE_ID, index) => ({
  MODULE_CODE: `ONLINE_${MODULE_ID}`,
  MODULE_ID,
  MODULE_NAME: index ? '远程购药' : '视频问诊',
  MODULE_ORDER: 90 + index,
  IS_VISIBLE: 0,
  IS_ENABLE: 0,
  DISABLEINFO: '本院暂未开通此服务',
}))

/**
 * Some values are numbers and others are strings of digits; an override should keep the type that
 * it finds here. A setting that only some hospitals have, such as `qrCodeType`, has no default in
 * this table.
 */
export const commonParams: Record<string, string | number> = {
  IS_DEPT_GRADE: '0',
  isAppointToRegistCardPwd: '0',
  isRegistCardPwd: '0',
  CONSULT_DOCTOR: 1,
  NETWORK_CLINIC: '1',
  SHOW_CLINIC_NUMBER: '1',
  HOS_ELECTRONIC_HEALTH_CARD_RHCM_ISOPEN: 0,
  checkType: 1,
  QUERY_LAB_SHOW: 1,
  inHospitalCheckType: 1,
  queryPayResType: 0,
  queryPreFeeType: 0,
  REMARK_USER: '0',
  SHOW_GUIDE: '0',
  showCard: '0',
  MedicalPay: '0',
  prefee: '0',
  VerifyMsgForFree: '0',
  phoneFlag: '0',
  APPOINT_NEED_PASSWORD: '0',
  registExplain: '支付成功后请按时就诊；未就诊的费用可在就诊日后申请退费。',
}

/**
 * The row and the slides are left out of the inherited part because `hospital` builds them itself:
 * the row from the plain fields below, the slides from bare picture addresses.
 */
interface Description extends Partial<Omit<DemoHospital, 'row' | 'slides'>> {
  id: string
  name: string
  /**
   * A region code, not a name; `placeOf` finds the names of city and province for it.
   */
  city: string
  address: string
  level: string
  colour?: string
  slides?: string[]
  /**
   * Columns of the row that differ from the defaults.
   */
  more?: Partial<HospitalRow>
}

/**
 * Turns a description into a full entry. The fields that need work are taken out by name; what
 * remains in `rest` already has the shape of `DemoHospital` and is copied as it is.
 */
function hospital({
  id,
  name,
  city,
  address,
  level,
  colour = '#1c8f8a',
  more,
  slides = [],
  ...rest
}: Description) {
  const { CITY_CODE, CITY_NAME, PROVINCE_CODE, PROVINCE_NAME } = placeOf(city)
  // `more` is spread last so that it wins over the defaults: `STATUS: '2'` replaces the '1' set
  // above it, and `IS_ONLINE: 0` the 1.
  const row: HospitalRow = {
    HOSPITAL_ID: id,
    HOSPITAL_NAME: name,
    MAILING_ADDRESS: address,
    PROVINCE_CODE,
    PROVINCE_NAME,
    CITY_CODE,
    CITY_NAME,
    HOSPITAL_LEVEL: level,
    C_MAINPAGEFLAG: '1',
    IS_ONLINE: 1,
    LOGO_PHOTO: hospitalLogo(name, colour),
    STATUS: '1',
    GENERAL_HOSPITALS_ID: 0,
    ...more,
  }
  // `rest` comes last, so a given list of rights or rules replaces the default as a whole and is
  // not added to it. Slide ids join the hospital's id and the position: the second slide of 2101
  // is 21012.
  const made: DemoHospital = {
    row,
    rights: rightsOf(everything),
    rules: [],
    slides: slides.map((ADV_URL, index) => ({ ADV_ID: `${id}${index + 1}`, ADV_URL })),
    params: {},
    ...rest,
  }
  return made
}

/**
 * Shared by the three hospitals of one group. It replaces the GENERAL_HOSPITALS_ID of 0 that the
 * others keep, which is what ties the three rows together.
 */
const yunlu = {
  GENERAL_HOSPITALS_ID: 3300,
  GENERAL_HOSPITAL_NAME: '杭州云麓医院',
  GENERAL_LOGO_PHOTO: hospitalLogo('云麓', '#3b7dd8'),
}

/** The hospital that only shows how the app works; its data stands for nobody. */
export const EXPERIENCE_HOSPITAL = '1001'

/**
 * Ids must be unique across this list and `clinics`, since `hospitalOf` returns the first match.
 */
export const hospitals: DemoHospital[] = [
  hospital({
    id: EXPERIENCE_HOSPITAL,
    name: '岚禾体验医院',
    city: '110101',
    address: '仅供体验，不提供真实就诊服务',
    level: '体验医院',
    slides: [slide('体验医院', '先试一试，再去就诊', 'tea')],
    params: { VIRTUAL_DOCTOR: 'HV01' },
  }),
  hospital({
    id: '2101',
    name: '北京澄湖医院',
    city: '110105',
    address: '北京市朝阳区澄湖东路18号',
    level: '三级甲等',
    slides: [
      slide('安心就医 从容每一天', '预约 缴费 查报告，一部手机就够了', 'sea'),
      slide('体检季 关爱父母', '为家人预约一次全面检查', 'dawn'),
      slide('名医在线 问诊到家', '复诊开药不再奔波', 'leaf'),
    ],
    params: { MedicalPay: '1' },
  }),
  hospital({
    id: '2102',
    name: '北京安澜康复医院',
    city: '110108',
    address: '北京市海淀区安澜路6号',
    level: '二级甲等',
    colour: '#8a6fc0',
    closed: '北京安澜康复医院正在维护系统，暂停线上服务，请选择其他医院',
  }),
  hospital({
    id: '2201',
    name: '杭州云麓医院（湖滨院区）',
    city: '330100',
    address: '浙江省杭州市云麓路88号',
    level: '三级甲等',
    colour: '#3b7dd8',
    more: yunlu,
    slides: [slide('一院三区 同质服务', '就近选择您的院区', 'sea')],
    params: {
      isAppointToRegistCardPwd: '1',
      inHospitalCheckType: 6,
      queryPayResType: 1,
      queryPreFeeType: 1,
      SHOW_GUIDE: '1',
      prefee: '1',
    },
  }),
  hospital({
    id: '2202',
    name: '杭州云麓医院（城北院区）',
    city: '330100',
    address: '浙江省杭州市北麓街210号',
    level: '三级甲等',
    colour: '#3b7dd8',
    more: yunlu,
    rights: rightsOf(everything, { INPATIENTPAYMENTRECORD: '城北院区暂无住院部' }),
    params: { checkType: 4, inHospitalCheckType: 0 },
    slides: [slide('城北院区 全新启用', '门诊时间 8:00 — 17:30', 'sea')],
  }),
  hospital({
    id: '2203',
    name: '杭州云麓儿童医院',
    city: '330100',
    address: '浙江省杭州市小麓巷3号',
    level: '三级乙等',
    colour: '#e58a4e',
    more: yunlu,
    slides: [slide('陪伴孩子健康长大', '儿童专科门诊全年无休', 'dawn')],
  }),
  hospital({
    id: '2301',
    name: '宁波听潮中医院',
    city: '330200',
    address: '浙江省宁波市听潮路52号',
    level: '二级甲等',
    colour: '#a0703c',
    more: { IS_ONLINE: 0 },
    rights: [
      ...rightsOf(
        ['APPOINT', 'REGIST', 'PAYMENT', 'EXAM', 'QUEUING', 'SCHEDULE', 'STOPNOTICE', 'PRICEBOARD', 'YYGG'],
        {
          APPOINT: '本院暂未开通手机预约，请到门诊一楼窗口挂号',
          REGIST: '本院暂未开通手机挂号，请到门诊一楼窗口挂号',
        },
      ),
      ...withoutOnlineVisits,
    ],
    params: {
      CONSULT_DOCTOR: 0,
      NETWORK_CLINIC: '0',
      checkType: 0,
      inHospitalCheckType: 0,
      REMARK_USER: '1',
      qrCodeType: 'USER_ID',
    },
    slides: [slide('冬病夏治 调养有时', '三伏贴门诊窗口现场预约', 'tea')],
  }),
  hospital({
    id: '2401',
    name: '温州松屿眼科医院',
    city: '330300',
    address: '浙江省温州市松屿路9号',
    level: '三级乙等',
    colour: '#2f9bb8',
    params: { HOS_ELECTRONIC_HEALTH_CARD_RHCM_ISOPEN: 1 },
    rules: [
      {
        id: 'home#MAIN_TAB',
        items: [
          {
            id: 'shortcuts_to_appoint',
            action: { type: 'DISABLE', message: '今日号源已约满，请明天 7:30 后再来预约' },
          },
          { id: 'shortcuts_to_regist', action: { type: 'HIDDEN' } },
          { id: 'hospitalNavigation', action: { type: 'HIDDEN' } },
          {
            id: 'reportMultiple',
            action: { type: 'ALERT', content: '检查报告一般在检查后两小时内出具，请耐心等候' },
          },
          {
            id: 'clinicPayment',
            action: { type: 'CONFIRM', content: '在线缴费后如需退费，请凭本人证件到一楼收费窗口办理。' },
          },
        ],
      },
    ],
    slides: [slide('看见更清晰的世界', '青少年近视防控门诊', 'sea')],
  }),
  hospital({
    id: '2501',
    name: '乌鲁木齐雪岭医院',
    city: '650100',
    address: '新疆维吾尔自治区乌鲁木齐市雪岭街31号',
    level: '三级甲等',
    colour: '#4c6fb1',
    params: { APPOINT_NEED_PASSWORD: '1', checkType: 3 },
    slides: [slide('天山脚下 守护健康', '双语导诊 温馨服务', 'dawn')],
  }),
  hospital({
    id: '2601',
    name: '成都锦禾医院',
    city: '510100',
    address: '四川省成都市锦禾路77号',
    level: '三级乙等',
    colour: '#3f9a62',
    // Not open to everybody yet: only accounts that belong to it see it.
    more: { STATUS: '2' },
    slides: [slide('试运行 欢迎体验', '您的建议让我们更好', 'leaf')],
  }),
]

/** Found around the user only, and the current hospital no longer than they are visited. */
export const clinics: DemoHospital[] = [
  hospital({
    id: '2191',
    name: '澄湖社区卫生服务中心（湖东街道家庭医生工作站）',
    city: '110105',
    address: '北京市朝阳区湖东街道云杉路3号院1号楼底商，地铁湖东站C口向南150米',
    level: '社区卫生服务中心',
    rights: rightsOf([
      'DOCTOR_CONSULT',
      'APPOINT',
      'PAYMENT',
      'EXAM',
      'QUEUING',
      'YYGG',
      'STOPNOTICE',
      'PRICEBOARD',
      'HOSPITALINFO',
    ]),
  }),
  hospital({
    id: '2192',
    name: '北京小满口腔诊所',
    city: '110105',
    address: '北京市朝阳区小满胡同15号',
    level: '诊所',
    rights: rightsOf(['APPOINT', 'PAYMENT', 'NETWORK_CLINIC']),
  }),
  hospital({
    id: '2193',
    name: '北京松针中医诊所',
    city: '110105',
    address: '北京市朝阳区松针街40号',
    level: '诊所',
    closed: '北京松针中医诊所正在装修，暂停服务',
  }),
  hospital({
    id: '2194',
    name: '北京听蝉康复门诊部',
    city: '110105',
    address: '',
    level: '门诊部',
    rights: rightsOf(['APPOINT', 'PAYMENT']),
  }),
  hospital({
    id: '2291',
    name: '杭州莲塘社区卫生服务站',
    city: '330100',
    address: '浙江省杭州市莲塘新村7幢',
    level: '社区卫生服务站',
    rights: rightsOf(['DOCTOR_CONSULT', 'NETWORK_CLINIC', 'APPOINT', 'PAYMENT']),
  }),
  hospital({
    id: '2292',
    name: '杭州桂雨儿科诊所',
    city: '330100',
    address: '浙江省杭州市桂雨路66号',
    level: '诊所',
    rights: rightsOf(['APPOINT', 'PAYMENT']),
  }),
]

/**
 * Looks through the hospitals first, then the clinics, and gives undefined for an id in neither. A
 * closed hospital is found like any other; the caller has to look at `closed`.
 */
export const hospitalOf = (id?: string) =>
  [...hospitals, ...clinics].find(({ row }) => row.HOSPITAL_ID === id)
