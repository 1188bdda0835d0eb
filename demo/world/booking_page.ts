/*
 * Puts up the demo page that tells which doctor or hospital shows which situation. Its two tables
 * are drawn from `cases` and `bookingRules`, so a new entry there appears by itself, while the
 * lists and paragraphs around them are typed by hand and must be kept in step.
 */
import gcoord from 'gcoord'
import { escapeHtml, page } from '../core/pages'
import { cases } from './booking_cases'
import { bookableDoctorsOf, CASES, JOINT, LARGE, NETWORK, SHOWCASE } from './booking_doctors'
import { bookingRules } from './booking_rules'
import { hospitalOf } from './hospitals'
import { pointOfHospital } from './surroundings'

/**
 * A code goes before the message: "0020702" for a full session, but "njFail" where there is no
 * code. No answer leaves the cell empty.
 */
const answerOf = (answer?: { resultCode?: string; message: string }) =>
  answer ? (answer.resultCode ?? answer.message) : ''

const caseRows = () =>
  bookableDoctorsOf(SHOWCASE, CASES.DEPT_CODE).map(({ DOCTOR_NAME }, index) => {
    const { about, numbers, appointment, registration } = cases[index]
    // An answer to the request for numbers fills both columns, ahead of what either kind of
    // booking would be told.
    return [DOCTOR_NAME, about, answerOf(numbers ?? appointment), answerOf(numbers ?? registration)]
  })

const table = (heads: string[], rows: unknown[][]) =>
  `<table><tr>${heads.map((head) => `<th>${head}</th>`).join('')}</tr>${rows
    .map((row) => `<tr>${row.map((cell) => `<td>${escapeHtml(cell)}</td>`).join('')}</tr>`)
    .join('')}</table>`

/**
 * Throws for an unknown id, so every key of `bookingRules` needs a hospital.
 */
const nameOf = (id: string) => hospitalOf(id)!.row.HOSPITAL_NAME

/** Browsers give positions in a system of their own. */
function placeInBrowser(id: string) {
  const { latitude, longitude } = pointOfHospital(id)!
  // gcoord takes longitude first. The stored points are in BD-09, and browsers report WGS-84;
  // unconverted, the place shown would be off by hundreds of metres.
  const [east, north] = gcoord.transform([longitude, latitude], gcoord.BD09, gcoord.WGS84)
  return `东经${east.toFixed(4)}、北纬${north.toFixed(4)}`
}

page(
  '/demo/bookings',
  () => `<p>所有号源都会约完，待支付的号源保留15分钟。同一就诊者每天在一家医院最多约3个号。</p>
    <h2>${nameOf(SHOWCASE)}“${CASES.DEPT_NAME}”的医生</h2>
    <p>明天的号在预约时付款，后天的号到院付款，今天的号为当日挂号。绑定12320账户用任意用户名和密码 demo123；用户名 locked 已停用。</p>
    ${table(['医生', '演示', '预约的回复', '挂号的回复'], caseRows())}
    <h2>其他科室</h2>
    <ul><li>${LARGE.DEPT_NAME}：300位医生</li><li>${JOINT.DEPT_NAME}：医生来自其他科室</li><li>${NETWORK.DEPT_NAME}：视频就诊，只能在手机应用中预约</li>
      <li>主任医师：有预约条款，可VIP预约（内分泌科免费）</li><li>主治医师（第4位）：没有排班</li><li>心血管内科的第1至4位医生：在线咨询和网络门诊的状态各不相同；第1位有25条动态</li><li>儿科：选择时有提示</li><li>康复医学科：没有医生</li></ul>
    <p><a href="/#/tiered_medical">转诊到其他医院</a>，<a href="/#/find_doctor_dept_info">在全市医院中找医生</a></p>
    <h2>已有的预约</h2>
    <p>13800138000（陈思远）在${nameOf('2201')}今天的预约可以转为挂号（就诊卡密码为任意6位数字），浏览器的位置在${placeInBrowser('2201')}附近时可以签到；在${nameOf(SHOWCASE)}有一个电话预约，付款时选择就诊卡。</p>
    <h2>医院</h2>
    ${table(
      ['医院', '预约时'],
      Object.entries(bookingRules).map(([id, { about }]) => [nameOf(id), about]),
    )}`,
  '预约挂号：哪位医生、哪家医院演示哪种情况',
)
