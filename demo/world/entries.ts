/*
 * Lists addresses that open the app from outside, grouped by channel, on one demo page. entries
 * reads the demo accounts and spreads shared parameter sets into each link, launch turns the
 * parameters into a query string, and item renders the link as HTML. In the spreads the later
 * value wins, which is how single links differ from their channel's common set. The exported code,
 * key and partner passwords are the values that a visitor or a link has to present.
 */
import { escapeHtml, page } from '../core/pages'
import { accountByPhone } from './accounts'
import { doctorsOf } from './departments'
import './host_page'

/** What a person types who follows the link of a hospital's text message. */
export const EXTRACTION_CODE = '1234'
/** The key that the links of other channels carry. */
export const LINK_KEY = 'demo'
/** Partners that vouch for their users, with their passwords. */
export const partners: Record<string, string | undefined> = { demo: 'demo123' }

/** One address that opens the app from outside. */
interface Entry {
  title: string
  note?: string
  /** What follows the app's own address: "?name=value" or "?telappoint/...". */
  address: string
}

/** The platform's own links leave "@" as it is: it stands for other signs there. */
const encode = (value: unknown) => encodeURIComponent(String(value)).replace(/%40/g, '@')

/**
 * Undefined values are left out, while 0 and empty strings stay: wx_forward "home" with an
 * undefined openId gives "?wx_forward=home#/". Links rely on this to drop a parameter. Names are
 * not encoded, so they must be plain words.
 */
const launch = (params: Record<string, string | number | undefined>) =>
  `?${Object.entries(params)
    .filter(([, value]) => value !== undefined)
    .map(([name, value]) => `${name}=${encode(value)}`)
    .join('&')}#/`

/** Whose cards the QR codes stand on. */
export const [cardDoctor] = doctorsOf('2101', '210101')
/**
 * Taken once when the module loads, unlike the account ids, which are read again at each call of
 * entries. The department must have at least one doctor.
 */
const doctor = {
  deptCode: cardDoctor.DEPT_CODE,
  deptName: cardDoctor.DEPT_NAME,
  doctorCode: cardDoctor.DOCTOR_CODE,
  doctorName: cardDoctor.DOCTOR_NAME,
  doctorTitle: cardDoctor.DOCTOR_TITLE,
  hospitalName: '北京澄湖医院',
}

/**
 * The position in this list is the businessType in the link, starting at 0: the doctor's card is
 * 1, the department follow-up 9. Inserting or moving a title would shift the types after it, and
 * the links with a written-out type further down would no longer agree.
 */
const qrCodes = [
  '医院首页',
  '医生名片',
  '报告查询',
  '就诊卡充值',
  '门诊缴费',
  '住院预交金',
  '医生主页（不登录）',
  '就诊卡充值（无需就诊者）',
  '咨询医生',
  '科室随访',
  '医生主页（切换医院）',
]

/** Every way into the app, by channel; ids are those of the accounts as they are now. */
function entries(): Record<string, Entry[]> {
  // If the account is gone, the empty object leaves record and patients undefined, and launch then
  // omits the ids instead of the page failing.
  const { record, patients } = accountByPhone('13800138000') ?? {}
  const unconfirmed = accountByPhone('13800138004')
  // Both spellings of the hospital's id go into the links. A link for another hospital has to
  // replace both, or it would name two different hospitals.
  const hospital = { hospitalID: '2101', hospitalId: '2101' }
  const own = { userId: record?.USER_ID, userVsId: patients?.[0]?.USER_VS_ID }
  // Spread before the special values of a link wherever the two overlap: the message of the trial
  // hospital sets patientType to 0 after it, and would keep 1 if the order were reversed.
  const publicAccount = {
    ...own,
    ...hospital,
    openId: 'demo-open-id',
    patientType: 1,
    userSource: 0,
    PublicServiceType: '020000',
    wxPublicService: 1,
  }
  // Has no businessType of its own; each link adds one. A link for a visitor without an account
  // replaces openId with an unbound one or with undefined, which removes it from the address.
  const qrCode = {
    wx_forward: 'qrcode_skip_controller',
    openId: 'demo-open-id',
    ...hospital,
    ...doctor,
  }
  const otherHospital = { hospitalID: '2201', hospitalId: '2201' }
  // The three message links differ in the ids they add: those of the first account, the user and
  // patient of the unconfirmed account, or that account's user alone, which is the case that also
  // asks for name and identity number.
  const textMessage = {
    wx_forward: 'message_skip_controller',
    ...hospital,
    businessType: 1,
    businessCode: 'B1',
  }

  // The keys are the headings on the page and appear in this order.
  return {
    微信公众号: [
      { title: '报告提醒', address: launch({ wx_forward: 'report_multiple', ...publicAccount }) },
      { title: '就医指南', address: launch({ wx_forward: 'appoint_medicalGuide', ...publicAccount }) },
      { title: '区域健康卡', address: launch({ wx_forward: 'healthCard', ...hospital }) },
      {
        title: '电子健康卡',
        note: '从“我的”进入',
        address: launch({
          wx_forward: 'center->MAIN_TAB',
          ...publicAccount,
          publicServiceType: '020000',
          hospitalID: '2401',
          hospitalId: '2401',
        }),
      },
      {
        title: '固定医院预约',
        address: launch({ wx_forward: 'appointment', hospitalID: '2101', hospitalFilterEnable: 0 }),
      },
      {
        title: '咨询医生推送',
        address: launch({
          wx_forward: 'consult_doctor_list',
          pushType: 34,
          deptCode: 1,
          ...publicAccount,
        }),
      },
      {
        title: '咨询订单待支付',
        address: launch({ wx_forward: 'consult_pay', consultOrderID: 6001, ...publicAccount }),
      },
      {
        title: '体验医院消息',
        address: launch({
          wx_forward: 'appoint_mainTab',
          ...publicAccount,
          hospitalId: '1001',
          hospitalID: '1001',
          patientType: 0,
        }),
      },
      {
        title: '按 openid 自动登录',
        note: '已绑定账号的直接登录',
        address: launch({ wx_forward: 'home', openid: 'demo-open-id', isNeedAutoRegister: 1 }),
      },
      {
        title: '按 openid 自动注册',
        note: '没有绑定账号，进入资料填写',
        address: launch({ wx_forward: 'home', openid: 'new-open-id', isNeedAutoRegister: 1 }),
      },
    ],
    二维码: [
      ...qrCodes.map((title, businessType) => ({
        title: `类型 ${businessType}：${title}`,
        address: launch({ ...qrCode, businessType }),
      })),
      {
        title: '类型 1：医生名片，没有账号',
        note: '进入就诊人资料填写',
        address: launch({ ...qrCode, businessType: 1, openId: 'new-open-id', UUID: 'Q1' }),
      },
      {
        title: '类型 9：科室随访，选择就诊人',
        address: launch({ ...qrCode, businessType: 9, registType: 1, deptType: 1 }),
      },
      {
        title: '类型 4：门诊缴费，医院还需要就诊卡号',
        address: launch({ ...qrCode, ...otherHospital, businessType: 4 }),
      },
      {
        title: '类型 5：住院预交金，医院还需要住院号',
        address: launch({ ...qrCode, ...otherHospital, businessType: 5 }),
      },
      {
        title: '类型 2：报告查询，没有账号',
        address: launch({ ...qrCode, ...otherHospital, businessType: 2, openId: 'new-open-id' }),
      },
      {
        title: '类型 9：科室随访，没有账号',
        note: '许秋兰的门诊号是 88012，手机号 13700137001',
        address: launch({ ...qrCode, businessType: 9, registType: 1, deptType: 1, openId: undefined }),
      },
    ],
    短信链接: [
      {
        title: '业务短信，直接登录',
        address: launch({ ...textMessage, ...own, skipRoute: 'home@_@MAIN_TAB' }),
      },
      {
        title: '业务短信，需要提取码',
        note: `提取码 ${EXTRACTION_CODE}`,
        address: launch({
          ...textMessage,
          userId: unconfirmed?.record.USER_ID,
          userVsId: unconfirmed?.patients[0]?.USER_VS_ID,
          skipRoute: 'home@_@MAIN_TAB',
        }),
      },
      {
        title: '业务短信，需要提取码、姓名和身份证号',
        note: `提取码 ${EXTRACTION_CODE}`,
        address: launch({
          ...textMessage,
          userId: unconfirmed?.record.USER_ID,
          skipRoute: 'home@_@MAIN_TAB',
        }),
      },
      { title: '报告短信，先登录', address: launch({ isShortMessageUrl: 1, hospitalId: '2101', ...own }) },
      {
        title: '报告短信，先注册',
        address: launch({ isShortMessageUrl: 2, hospitalId: '2101', name: '林晚秋' }),
      },
    ],
    其他渠道: [
      { title: '电话预约', address: `?telappoint/2101/13800138000/${record?.USER_ID}/${LINK_KEY}` },
      { title: '电话预约，密钥无效', address: `?telappoint/2101/13800138000/${record?.USER_ID}` },
      {
        title: '保险页面返回',
        address: `?insuranceToAPP/appointment_result/2101/880001/${own.userId}/${own.userVsId}/13800138000/${LINK_KEY}`,
      },
      {
        title: '合作方联合登录',
        address: launch({
          wx_forward: 'home',
          client: 'demo',
          credentials: 'demo123',
          phoneNumber: '13800138001',
        }),
      },
      {
        title: '合作方联合登录，账号或密码错误',
        note: '保持未登录',
        address: launch({ wx_forward: 'home', client: 'demo', credentials: 'x', phoneNumber: '13800138001' }),
      },
    ],
  }
}

/**
 * The address needs escaping too, because its "&" signs stand inside an attribute; the browser
 * turns them back when the link is followed. The slash in front makes it start from the site's
 * root.
 */
const item = ({ title, note, address }: Entry) =>
  `<li><a href="/${escapeHtml(address)}" target="_blank">${escapeHtml(title)}</a>${note ? `（${escapeHtml(note)}）` : ''}</li>`

// The body is a function, so the account ids are looked up when it runs and not when the module
// loads.
page(
  '/demo/entries',
  () =>
    Object.entries(entries())
      .map(([channel, list]) => `<h2>${channel}</h2><ul>${list.map(item).join('')}</ul>`)
      .join(''),
  '从外部进入应用的地址',
)
