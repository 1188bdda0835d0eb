import { operation, Refusal } from '../core/operations'
import { ownAccount } from '../world/accounts'
import { type BookableDoctor, doctorOf } from '../world/booking_doctors'
import { doctorRow } from '../world/booking_rows'

const CONSULT = 'third:pay_consult/'
const DAY = 86_400

/** Open to everyone, to known patients only, paused, not now, not at all. */
const [OPEN, KNOWN, PAUSED, LATER, CLOSED] = [1, 5, 2, 3, 4]
/** By text, by phone, by video: for one doctor after the other. */
const offers = [
  { states: [OPEN, OPEN, OPEN], prices: [30, 60, 80], known: [20, 60, 50], isFull: [false, false, true] },
  { states: [OPEN, LATER, CLOSED], prices: [0, 50, 0], known: [0, 30, 0], isFull: [false, false, false] },
  {
    states: [KNOWN, KNOWN, KNOWN],
    prices: [40, 80, 100],
    known: [0, 50, 100],
    isFull: [false, false, false],
  },
  {
    states: [PAUSED, PAUSED, PAUSED],
    prices: [30, 60, 80],
    known: [20, 40, 60],
    isFull: [false, false, false],
  },
]
const serialOf = ({ DOCTOR_CODE }: BookableDoctor) => Number(DOCTOR_CODE.slice(-1)) - 1

/** Who comes by a doctor's code may know no department. */
function doctorAsked(hospitalId = '', deptCode?: string, doctorCode = '') {
  const doctor = doctorOf(hospitalId, deptCode || doctorCode.slice(0, 6), doctorCode)
  if (!doctor) throw new Refusal('没有找到该医生')
  return doctor
}

operation(`${CONSULT}getConsultDoctorInf`, '', ({ params }) => {
  const doctor = doctorAsked(params.hospitalId, params.deptCode, params.doctorCode)
  const { states, prices, known, isFull } = offers[Math.max(serialOf(doctor), 0) % offers.length]
  const kinds = ['im', 'phone', 'video'].map((kind, at) => ({
    [`${kind}State`]: states[at],
    [`${kind}Price`]: prices[at],
    [`${kind}PreferentialPrice`]: known[at],
    [`${kind}IsFree`]: prices[at] ? 0 : 1,
    [`${kind}IsFull`]: isFull[at],
  }))
  return {
    doctorVo: {
      doctorName: doctor.DOCTOR_NAME,
      doctorPhoto: '',
      deptName: doctor.DEPT_NAME,
      doctorSex: doctor.DOCTOR_SEX,
      doctorDic: doctor.DOCTOR_DESC,
      ...Object.assign({}, ...kinds),
      imAutoFinishTime: DAY,
      isOpenShare: 0,
      shareReminder: '',
    },
  }
})

operation(`${CONSULT}doctor/duration/query`, '', ({ params }) => {
  doctorAsked(params.hospitalId, params.deptCode, params.doctorCode)
  return {
    durationList: ['周二 19:00-20:30', '周四 19:00-20:30', '周六 9:00-11:00'].map((duration) => {
      const [week, time] = duration.split(' ')
      return { week, time }
    }),
  }
})

const reminders = {
  im: '详细描述病情以便医生接诊，咨询期间不限交流次数。',
  phone: '医生会在约定时间拨打您的电话，请保持畅通。',
  video: '请在网络良好、光线充足的地方等候医生呼叫。',
}
for (const [kind, reminder] of Object.entries(reminders))
  operation(`${CONSULT}reminder/${kind}`, '', () => ({ reminder }))

/** Receiving, full for the day, stopped; every fourth doctor has no hours online. */
const lists = ['RunningLst', 'EnoughLst', 'StopLst']

operation('appoint/action/NetworkHospitalActionC.jspx', 'getOnlineDoctorsByDeptIdActionC', ({ params }) => {
  const doctor = doctorAsked(params.hospitalID, params.DEPT_CODE, params.DOCTOR_CODE)
  const NETWORK_STATUS = Math.max(serialOf(doctor), 0) % 4
  if (!lists[NETWORK_STATUS]) return {}
  const { DOCTOR_SCHEDULE_LIST, ...row } = doctorRow(params.hospitalID!, doctor)
  const online = {
    ...row,
    NETWORK_STATUS,
    DOCTOR_SCHEDULE_LIST: DOCTOR_SCHEDULE_LIST.filter(({ ISTIME }) => ISTIME === '1'),
  }
  return Object.fromEntries(
    ['diagnosis', 'prescription'].map((kind) => [kind + lists[NETWORK_STATUS], [online]]),
  )
})

/** Whose name is verified may set up a reminder or a grab. */
operation('appoint/action/AppointActionC.jspx', 'getUserRushNumberActionC', (call) => {
  const { FLAG } = ownAccount(call, call.params.USER_ID).record
  const isVerified = Number(FLAG) === 1
  return {
    AUTHENTICATION_SUCCESS: isVerified,
    FLAG,
    AUTHENTICATION_MESSAGE: isVerified ? '' : '请先完成实名认证，再设置放号提醒和自动抢号。',
    IS_EXIT: false,
    MESSAGE: '',
  }
})
