/*
 * Runs the message board between patients and their doctors: listing, writing, replying, deleting,
 * and the list of doctors a patient can write to. The messages live in the world's message board;
 * the code here checks who is asking, then reads or changes those shared objects directly. Whoever
 * writes or deletes passes through checkWriter first. Both sides list through the same function,
 * which differs only in whose unread messages it counts.
 */
import { type Call, operation, Refusal } from '../core/operations'
import { newId, ownAccount } from '../world/accounts'
import { doctorOf } from '../world/booking_doctors'
import { departmentsOf, doctorsOf } from '../world/departments'
import { actingDoctor, VIRTUAL } from '../world/doctor_accounts'
import {
  addWord,
  boardsOf,
  patientsOfDoctor,
  removeWord,
  unreadIn,
  type Word,
  wordOf,
  wordOfReply,
} from '../world/message_board'
import { cardsAt, patientOf, personOf } from '../world/patients'
import { serverTime } from '../world/time'

const DOCTORS = 'patientwords/action/PatientWordsActionC.jspx'

/** The first message tells how much is new on the whole board. What was listed as new has been read then. */
function listed({ params }: Call, all: Word[], isDoctor: boolean) {
  // Counted over the whole board before paging and before anything is marked as read; afterwards
  // the number would be too low.
  const READ_NUM = all.flatMap((word) => unreadIn(word, isDoctor)).length
  const isUnread = params.readFlag === '1'
  const [page, limit] = [Number(params.page), Number(params.limit)]
  const found = all
    .filter((word) => !isUnread || unreadIn(word, isDoctor).length)
    .slice((page - 1) * limit, page * limit)
  // The copy is taken before the marking below, so the answer still shows as unread what was new.
  // Only the first row carries the count, and an empty page therefore has none.
  const rows = structuredClone(found).map((word, index) => (index ? word : { ...word, READ_NUM }))
  // Marks the originals, not the copies, and only those on this page. A listing without readFlag
  // '1' marks nothing.
  if (isUnread) for (const word of found) for (const one of unreadIn(word, isDoctor)) one.WORDS_READ_FLAG = 1
  return { rows }
}

operation(DOCTORS, 'queryDoctorWordsInit', (call) => {
  const { doctorCode, hospitalId, userVsId } = call.params
  // The caller has to pass as this doctor before the board is read.
  actingDoctor(call, doctorCode, hospitalId)
  const board = boardsOf(call.userId, doctorCode).filter(({ USER_VS_ID }) => USER_VS_ID === userVsId)
  return listed(call, board, true)
})
operation(DOCTORS, 'queryPatientWordsInit', (call) => {
  const { doctorCode, hospitalId } = call.params
  const { USER_VS_ID } = personOf(call)
  // A board holds the words of many patients, so it is narrowed to this person and this hospital.
  const board = boardsOf(undefined, doctorCode).filter(
    (word) => word.USER_VS_ID === USER_VS_ID && word.HOSPITAL_ID === hospitalId,
  )
  return listed(call, board, false)
})

/** Whoever writes or deletes something does so as themselves. */
function checkWriter(call: Call, writer: string, { DOCTOR_CODE, HOSPITAL_ID }: Word) {
  // The id of the writer decides the check: the doctor's code of this word asks for that doctor,
  // any other id is looked up among the caller's own patients.
  if (writer === DOCTOR_CODE) actingDoctor(call, DOCTOR_CODE, HOSPITAL_ID)
  else patientOf(ownAccount(call).patients, writer)
}

operation(DOCTORS, 'savePatientWords', (call) => {
  const { HOSPITAL_ID, WORDS_TEXT, DOCTOR_CODE, USER_VS_ID } = JSON.parse(call.params.postdata ?? '{}')
  const isByDoctor = call.params.WORDS_FLAG === '1'
  // A doctor writes to someone among their own patients, a patient as a person of their own
  // account. The name shown is that of the patient in both cases.
  const person = isByDoctor
    ? patientsOfDoctor(DOCTOR_CODE).find((one) => one.USER_VS_ID === USER_VS_ID)
    : patientOf(ownAccount(call).patients, USER_VS_ID)
  // A text of spaces alone is refused too.
  if (!person || !WORDS_TEXT?.trim()) throw new Refusal('留言失败，请稍后再试')
  const word: Word = {
    WORDS_ID: newId(),
    ...{ WORDS_TEXT, WORDS_FLAG: isByDoctor ? 1 : 0, WORDS_TIME: serverTime(), WORDS_READ_FLAG: 0 },
    ...{ HOSPITAL_ID, DOCTOR_CODE, USER_VS_ID, SHOW_NAME: person.OFTEN_NAME, RESET: [] },
    visitor: DOCTOR_CODE === VIRTUAL ? call.userId : undefined,
  }
  // The word is built first, as the check reads its doctor and hospital, but it is added only once
  // the check has passed.
  checkWriter(call, isByDoctor ? DOCTOR_CODE : USER_VS_ID, word)
  addWord(word)
})

operation(DOCTORS, 'savePatientReset', (call) => {
  const posted = JSON.parse(call.params.postdata ?? '{}')
  const word = wordOf(posted.WORDS_ID)
  if (!word) throw new Refusal('该留言已被删除')
  // SEND_ID comes from the caller, so it is checked against the word before a reply is stored
  // under it.
  checkWriter(call, posted.SEND_ID, word)
  const { RESET_TEXT, SEND_ID, SEND_NAME, RECEIVE_ID, RECEIVE_NAME } = posted
  word.RESET.push({
    ...{ RESET_ID: newId(), RESET_TEXT, RESET_TIME: serverTime(), WORDS_READ_FLAG: 0 },
    ...{ SEND_ID, SEND_NAME, RECEIVE_ID, RECEIVE_NAME },
  })
  // The reply was pushed onto the kept word, so the answer holds the whole thread with the new
  // reply at its end.
  return { rows: [word] }
})

operation(DOCTORS, 'deleteRootMessage', (call) => {
  const word = wordOf(call.params.WORDS_ID)
  // A word that is already gone ends quietly, so deleting twice does no harm.
  if (!word) return
  checkWriter(call, word.WORDS_FLAG === 1 ? word.DOCTOR_CODE : word.USER_VS_ID, word)
  removeWord(word)
})
operation(DOCTORS, 'deletePatientReset', (call) => {
  const { RESET_ID } = call.params
  const word = wordOfReply(RESET_ID)
  if (!word) return
  // The sender of the reply is checked, not the writer of the message it belongs to.
  checkWriter(call, String(word.RESET.find((one) => one.RESET_ID === RESET_ID)?.SEND_ID), word)
  word.RESET = word.RESET.filter((one) => one.RESET_ID !== RESET_ID)
})

// The patient's doctors

/** The third of them takes no messages. */
operation(DOCTORS, 'querydoctorbyregeist', (call) => {
  const { hospitalId = '', userVsId } = call.params
  const person = patientOf(ownAccount(call).patients, userVsId)
  // Without a card at this hospital a person has no doctors there.
  if (!cardsAt(person, hospitalId).length) return { rows: [] }
  // The first doctor of each of the first three departments.
  const seen = departmentsOf(hospitalId)
    .slice(0, 3)
    .map(({ DEPT_CODE }) => doctorsOf(hospitalId, DEPT_CODE)[0])
  // READ_NUM counts what the patient has not read yet from that doctor.
  return {
    rows: seen.map(({ DOCTOR_CODE, DOCTOR_NAME, DOCTOR_SEX, DOCTOR_TITLE, DEPT_CODE, DEPT_NAME }) => ({
      ...{ DOCTOR_CODE, DOCTOR_NAME, DOCTOR_TITLE, DEPT_CODE, DEPT_NAME },
      ...{ SEX: DOCTOR_SEX, DOCTOR_PIC_PATH: '/upload/doctor_common_2_0_0.png' },
      READ_NUM: boardsOf(undefined, DOCTOR_CODE)
        .filter(({ USER_VS_ID }) => USER_VS_ID === userVsId)
        .flatMap((word) => unreadIn(word, false)).length,
    })),
  }
})
// A missing code gets 1, like any that does not end in 031.
operation(DOCTORS, 'queryDoctorFlag', ({ params }) => ({ FLAG: params.doctorCode?.endsWith('031') ? 0 : 1 }))
operation(DOCTORS, 'queryDoctorInfo', ({ params }) => {
  const doctor = doctorOf(params.HOSPITAL_ID ?? '', params.DEPT_CODE, params.DOCTOR_CODE)
  return doctor && { DOCTOR_PIC_PATH: '' }
})
