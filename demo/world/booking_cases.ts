import type { Plan } from './sessions'

interface Answer {
  message: string
  resultCode?: string
  data?: object
}
const refuse = (resultCode: string, message: string, data?: object): Answer => ({ resultCode, message, data })

/** What one doctor shows; all else goes as everywhere. */
export interface Case {
  about: string
  /** What their numbers, and what a booking is answered. */
  numbers?: Answer
  appointment?: Answer
  registration?: Answer
  /** Only until the account has a 12320 account bound to it. */
  isUntilBound?: boolean
  /** Yuan, instead of what a doctor of that title costs. */
  fee?: number
  discounts?: 'some' | 'all' | 'merged'
  /** Minutes to pay. */
  minutes?: number
  /** The hospital answers later, or finds then that it cannot be. */
  confirms?: 'late' | 'never'
  isCardHidden?: boolean
  /** Yuan that are asked for once it is booked. */
  surcharge?: number
  /** An insurance and an escort are offered with it. */
  hasOffers?: boolean
  /** The patient gets no number before the visit. */
  hasNoNumbers?: boolean
  plans?: Plan[]
}

/** To be paid with the booking, then at the window, then for today. */
const one: Plan = { day: 1, duration: '上午', times: 1 }
const today: Plan = { day: 0, duration: '昼夜', times: 24, left: 48 }
export const casePlans: Plan[] = [one, { ...one, day: 2, isPaidThere: true }, { ...today, times: 1 }]

const FULL = '您选择的号源刚刚被约完，请选择其他时间'
const LOCKED = '您因多次预约后未就诊，已被暂停预约。如有疑问，请在意见反馈中说明情况，或拨打客服电话。'
const INCOMPLETE = '请先完善就诊者信息'
const TOO_OLD = '儿科只接诊14周岁以下的患者，请为孩子选择就诊者后再预约。'
const REAL_NAME = '该医生的号源需要实名认证后才能预约'
const NOTICE = '该号源需要医生审核，请先到诊室取得加号条，再凭条预约。'

const both = (resultCode: string, message: string, data?: object) => {
  const answer = refuse(resultCode, message, data)
  return { appointment: answer, registration: answer }
}

/** One doctor each, in this order, in the department that shows them. */
export const cases: Case[] = [
  { about: '顺利预约：只有一个时段，无需选择' },
  { about: '多个时段可选', plans: [{ day: 1, duration: '上午' }, today] },
  {
    about: '只剩最后一个号，约完即满',
    plans: [
      { ...one, left: 1 },
      { ...today, times: 1, left: 1 },
    ],
  },
  { about: '不分时段，没有号源明细（挂号时获取号源失败）', hasNoNumbers: true },
  { about: '点选日期时号源已满', numbers: refuse('0020702', '号源已约满', { ISTIME: '0' }) },
  {
    about: '点选日期时号源已满（预约变为约满，挂号提示原因）',
    numbers: refuse('0020701', '号源已约满', { ISTIME: '0' }),
  },
  { about: '获取号源时医院系统出错', numbers: { message: '医院系统繁忙，请稍后重试' } },
  { about: '不需要就诊卡', isCardHidden: true },
  { about: '免费号', fee: 0 },
  { about: '优惠后仍需支付', discounts: 'some' },
  { about: '优惠抵扣全部费用', discounts: 'all' },
  { about: '优惠已并入应付金额', discounts: 'merged' },
  { about: '须在1分钟内支付', minutes: 1 },
  { about: '医院约10秒后才确认', confirms: 'late' },
  { about: '医院稍后告知预约失败', confirms: 'never' },
  {
    about: '提交时号源已被他人约走',
    appointment: refuse('0020405', FULL),
    registration: refuse('0020602', FULL),
  },
  {
    about: '当天已约过该科室',
    appointment: refuse('0020503', '您当天已预约过该科室，请勿重复预约'),
    registration: refuse('0020606', '您今天已挂过该科室的号，请勿重复挂号'),
  },
  {
    about: '超过预约次数',
    appointment: refuse('0020504', '您本月的预约次数已达上限'),
    registration: refuse('0020607', '您今天的挂号次数已达上限'),
  },
  {
    about: '取消次数过多；挂号需完善就诊者',
    appointment: refuse('0020505', '您近期取消次数过多，7天内不能预约'),
    registration: refuse('0020608', INCOMPLETE),
  },
  {
    about: '预约无特别代码；挂号需补充就诊者信息',
    appointment: refuse('0029999', '医院暂时无法受理您的预约，请到窗口办理'),
    registration: refuse('0020609', INCOMPLETE),
  },
  { about: '就诊者信息有误，需要修改', ...both('0020638', '就诊者信息与医院登记不符，请核对后修改') },
  { about: '需要实名认证', ...both('0020526', REAL_NAME, { flag: '2' }) },
  { about: '实名认证正在审核', ...both('0020526', '您的实名认证正在审核中，请稍后再试', { flag: '0' }) },
  { about: '账号已被医院停用', ...both('0020612', LOCKED) },
  { about: '账号已被医院停用，没有反馈入口', ...both('0020612', '您的账号已被暂停预约，请到医院窗口办理。') },
  { about: '预约须知', ...both('0020533', NOTICE) },
  { about: '需要完善资料后再约', ...both('0020539', '请补充就诊者的出生日期和联系电话后再预约。') },
  { about: '年龄不符', ...both('0020620', TOO_OLD) },
  { about: '12320账户未通过校验', appointment: { message: 'njFail' }, isUntilBound: true },
  { about: '12320用户名或密码错误', appointment: { message: 'ckFail' }, isUntilBound: true },
  { about: '需要绑定12320账户', appointment: { message: 'bind' }, isUntilBound: true },
  { about: '12320账户需要手机号', appointment: { message: 'bindPhone' }, isUntilBound: true },
  { about: '预约后医院加收检查费', surcharge: 20 },
  { about: '预约后推荐就诊保险和陪诊', hasOffers: true },
]
