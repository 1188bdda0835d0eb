/*
 * Handles satisfaction surveys, on outpatient visits in the first half and on hospital stays in
 * the second. Each visit or stay can be rated on two sides, doctor and hospital, and the answers
 * are kept by side and record number. The usual path is to list what can be rated, fetch the
 * questions, calculate a score and then save. Saving refuses a second answer for the same side,
 * though a doctor's rating can get an added remark.
 */
import dayjs from 'dayjs'
import { type Call, operation, Refusal, reply } from '../core/operations'
import { ownAccount } from '../world/accounts'
import { bookingOf } from '../world/bookings'
import { hospitalOf } from '../world/hospitals'
import { patientOf } from '../world/patients'
import { inpatients, pastStays, stayOf } from '../world/stays'
import {
  type Answer,
  answerOf,
  answers,
  keepAnswer,
  questionsOf,
  scoreOf,
  type Side,
  visitsOf,
} from '../world/surveys'
import { listedRecord } from './booking_records'

const DOCTOR = '/satisfaction/action/DoctorSurveyActionC.jspx'
const HOSPITAL = '/satisfaction/action/HospitalSurveyActionC.jspx'
const STAYS = '/satisfaction/action/InHospitalRecordSurveyActionC.jspx'

const dayOf = (at: number) => dayjs(at).format('YYYY/MM/DD')
/**
 * The survey forms arrive as JSON text in `postdata`. Without it the result is an empty object,
 * whose fields all read as undefined.
 */
const posted = ({ params }: Call) => JSON.parse(params.postdata ?? '{}')

operation(HOSPITAL, 'getSurveyItem', ({ params: { itemType = '' } }) =>
  reply({ rows: questionsOf(itemType), IS_SUPPORT_NEWITEM: 1 }),
)

// After a visit

operation(
  DOCTOR,
  'getRegistData',
  (call) => {
    const { USER_VS_ID, HOSPITAL_ID, SUGGEST_STATUS } = call.params
    const person = patientOf(ownAccount(call).patients, USER_VS_ID)
    // A visit counts as open until both sides are rated, so rating only the doctor keeps it in the
    // open list.
    const isOpen = ({ REG_ID }: { REG_ID: string }) =>
      !answerOf('doctor', REG_ID) || !answerOf('hospital', REG_ID)
    // SUGGEST_STATUS "0" asks for open visits; any other value, or none, gives those rated on both
    // sides.
    const rows = visitsOf(person.USER_VS_ID)
      .filter((one) => one.HOSPITAL_ID === HOSPITAL_ID && isOpen(one) === (SUGGEST_STATUS === '0'))
      .map((one) => ({ ...listedRecord(one), IS_SATISFIED_OPEN: 1 }))
    return { rows }
  },
  { login: true },
)

/**
 * Without an answer this passes on undefined, so an unrated visit yields no data rather than a
 * score of 0.
 */
const savedOf = (answer?: Answer) =>
  answer && {
    ITEM_SCORES: answer.items,
    SUGGEST_SCORE: answer.score,
    SUGGEST_TIME: dayOf(answer.at),
    SUGGEST_VALUE: answer.text,
    SUGGEST_APPEND: answer.appended ?? '',
    APPEND_SUGGEST_TIME: answer.appended ? dayOf(answer.at) : '',
    IS_SUPPORT_NEWITEM: 1,
    IS_NEW_FLAG: 1,
  }
operation(DOCTOR, 'getDoctorSuggestedData', ({ params }) =>
  savedOf(answerOf('doctor', params.TRADE_ORDER_NO)),
)
operation(HOSPITAL, 'getHospitalSuggestAndScore', ({ params }) =>
  savedOf(answerOf('hospital', params.REG_ID)),
)

/**
 * Calculates the score without keeping anything, so it can be called repeatedly before saving.
 */
const check = (call: Call) => ({ score: scoreOf(posted(call).ITEM_SCORES), isBadPopup: 1 })
operation(DOCTOR, 'calculateDataScore', check)
operation(HOSPITAL, 'calHospitalScore', check)

/**
 * The booking is looked up with the user's id before the answer is checked, and an existing answer
 * on this side is refused instead of overwritten.
 */
function save(side: Side, call: Call, text: string) {
  const { REG_ID, ITEM_SCORES: items } = posted(call)
  if (answerOf(side, bookingOf(call.userId, REG_ID).REG_ID)) throw new Refusal('您已经评价过了')
  return keepAnswer(side, REG_ID, { items, text })
}
operation(
  DOCTOR,
  'saveDoctorSatisfiedData',
  (call) => {
    const { REG_ID, SUGGEST_VALUE, SUGGEST_APPEND } = posted(call)
    const said = answerOf('doctor', REG_ID)
    // A remark is added only when there is both a remark and an earlier answer. All else goes to
    // `save`, which refuses if the doctor was already rated.
    if (!SUGGEST_APPEND || !said) return save('doctor', call, SUGGEST_VALUE)
    // Changes the stored answer in place; its score, items and first text stay as they were.
    said.appended = SUGGEST_APPEND
    return said.score
  },
  { login: true },
)
operation(HOSPITAL, 'saveHospitalScore', (call) => save('hospital', call, posted(call).OTHER), {
  login: true,
})

// After a stay

/** This one lets patients find their stay by its number. */
const hasSearch = (hospitalId?: string) => hospitalId === '2201'

operation(
  STAYS,
  'queryInHospitalRecord',
  (call) => {
    const { USER_VS_ID, HOSPITAL_ID, INHOSPITAL_NO } = call.params
    const person = patientOf(ownAccount(call).patients, USER_VS_ID)
    // A given number is matched together with the hospital; without one, the list holds the past
    // stays of the chosen patient.
    const stays = INHOSPITAL_NO
      ? inpatients.value.stays.filter(
          (one) => one.INP_NO === INHOSPITAL_NO && one.HOSPITAL_ID === HOSPITAL_ID,
        )
      : pastStays(person, HOSPITAL_ID)
    const flag = hasSearch(HOSPITAL_ID) ? 1 : 0
    // The flag travels in the message after a bar, since a refusal carries only text here:
    // hospital 2201 gives a message ending in |1, others |0.
    if (!stays.length) throw new Refusal(`没有找到可评价的住院记录|${flag}`)
    return stays.map(({ INP_NO, VISIT_ID, HOSPITAL_ID, DEPT_NAME, from, to }) => {
      // Answers on stays are kept under the inpatient number, on each side separately. A side not
      // yet rated shows the score "0" and no text.
      const [doctor, hospital] = [answerOf('doctor', INP_NO), answerOf('hospital', INP_NO)]
      return {
        ...{ HOSPITAL_ID, VISIT_ID, INHOSPITAL_NO: INP_NO, INHOSPITAL_RECORD_ID: INP_NO },
        HOSPITAL_NAME: hospitalOf(HOSPITAL_ID)!.row.HOSPITAL_NAME,
        DEPT_NAME,
        ADMISSION_DATE: from,
        DISCHARGE_DATE: to,
        DOCTOR_SUGGEST_SCORE: String(doctor?.score ?? 0),
        HOSPITAL_SUGGEST_SCORE: String(hospital?.score ?? 0),
        DOCTOR_SUGGEST_TEXT: doctor?.text,
        HOSPITAL_SUGGEST_TEXT: hospital?.text,
        inHospitalNoPwd: flag,
      }
    })
  },
  { login: true },
)

/**
 * The conversion makes 1 and "1" both mean the doctor. Any other value, a missing one included,
 * means the hospital.
 */
const sideOf = (type: unknown) => (Number(type) === 1 ? 'doctor' : 'hospital')
// Each saved item gets the time of the whole answer, as items have no time of their own here.
// Without an answer the result is undefined.
operation(STAYS, 'queryHasBeenSuggestedItemRecord', ({ params: { INHOSPITAL_NO, SUGGEST_TYPE } }) => {
  const said = answerOf(sideOf(SUGGEST_TYPE), INHOSPITAL_NO)
  return said?.items.map((item) => ({ ...item, CREATE_DATE: dayjs(said.at).format('YYYY-MM-DD HH:mm:ss') }))
})
operation(
  STAYS,
  'saveInHospitalSuggest',
  (call) => {
    const { INHOSPITAL_NO, SUGGEST_TYPE, ITEM_SCORES: items, SUGGEST_TEXT: text } = posted(call)
    const { INP_NO } = stayOf(INHOSPITAL_NO)
    // The key is the side, a space and the number, as in `doctor ZY1`. It has to keep the form
    // under which answers are stored, or a second rating would go unnoticed.
    if (answers.value.has(`${sideOf(SUGGEST_TYPE)} ${INP_NO}`)) throw new Refusal('您已经评价过了|0')
    return keepAnswer(sideOf(SUGGEST_TYPE), INP_NO, { items, text })
  },
  { login: true },
)
