/*
 * Plays both sides of the message board, doctor and patient, against the demo server in a test
 * app. The helpers open pages as a user would and let time pass after each step; `setFault` makes
 * one operation refuse, fail or lose its answer until it is set to null. Much of it checks that
 * counts and rows agree across pages, and that an unsent text is kept while one that arrived is
 * not sent twice.
 */
import { setFault } from '@demo/core/operations'
import { accounts } from '@demo/world/accounts'
import { addWord, boardsOf } from '@demo/world/message_board'
import { beforeEach, describe, expect, it } from 'vitest'
import { startTestApp } from '@/app/testing'
import type { MessageBoardController } from '../doctor_role/interaction/MessageBoardController'
import type { VisitRecordsController } from '../doctor_role/interaction/visitRecordsController'
import type { PatientScreeningController } from '../doctor_role/patient_screening/patientScreeningController'
import type { ThreadScreen } from './board/ThreadScreen'
import type { UnreadScreen } from './board/UnreadScreen'
import type { DoctorMessageBoardController } from './DoctorMessageBoardController'
import type { DoctorSelectController } from './DoctorSelectController'

/**
 * Built anew before each test; the helpers read it when they are called.
 */
let app: ReturnType<typeof startTestApp>
const toast = () => app.get('Overlays').toast?.content
/**
 * The scope in a slot of the state now shown. The doctor's board sits in a slot of the patient
 * page, so it needs that slot's name.
 */
const screenAt = <S>(slot = 'main_view') => app.router.shown?.slots[slot].scope as S
const doctorBoard = () => screenAt<MessageBoardController>('doctor_patient_view@patientInfo')

/**
 * The default account is the patient's; the doctor's tests pass their own.
 */
async function logIn(user = '13800138000') {
  app.get('LoginService').doLogin({ user, pwd: 'demo123' }, undefined)
  await app.pass(3000)
}
/** As PagedList does when it is drawn. */
async function load(board: { words: { load(): void } }) {
  board.words.load()
  await app.pass(500)
}
/**
 * Returns the row of the screening list, so that a test can see its `READ_NUM` follow the board.
 */
async function openPatient(name = '陈思远') {
  const screening = await app.go<PatientScreeningController>('patientScreening')
  await app.pass(500)
  const row = screening.patients.data!.find(({ OFTEN_NAME }) => OFTEN_NAME === name)!
  screening.open(row)
  await app.pass(500)
  await load(doctorBoard())
  return row
}
/**
 * Does not load the messages; a test that looks at existing ones calls `load` itself.
 */
async function openDoctor(at = 0) {
  const list = await app.go<DoctorSelectController>('interaction')
  await app.pass(500)
  list.open(list.doctors.data![at])
  await app.pass(500)
  return screenAt<DoctorMessageBoardController>()
}
async function back() {
  app.router.back()
  await app.pass(500)
}

beforeEach(async () => {
  app = startTestApp({ stored: { hospitalInfo: { id: '2101' } } })
  await app.pass()
})

describe('a doctor', () => {
  beforeEach(async () => {
    // This account is bound to a doctor.
    await logIn('13800138001')
    // Has to follow the log-in, as part of setting up the doctor's session.
    app.get('AppScope').ROLE_CODE = 3
  })

  it('reads what is new, answers it, and finds the answer on the board', async () => {
    const row = await openPatient()
    const board = doctorBoard()
    // `Number`, because a count from the server may be a text.
    expect([Number(row.READ_NUM), board.unread, board.words.rows.length]).toEqual([2, 2, 8])
    board.openUnread()
    await app.pass(500)
    const unread = screenAt<UnreadScreen>()
    expect(unread.entries!.data!.map(({ name }) => name)).toEqual(['陈思远', '陈思远'])
    unread.open(unread.entries!.data![1])
    await app.pass(500)
    const thread = screenAt<ThreadScreen>()
    // The same record that the thread works on, so its `RESET` shows what has been added.
    const word = thread.opened.words!
    thread.openReply(word, word.RESET![1])
    expect(thread.hint).toBe('回复陈思远')

    thread.edit('请来门诊')
    // A refusal must lose nothing: the text stays, the input stays open and the reason is shown.
    setFault('savePatientReset', 'refuse')
    thread.send()
    await app.pass(500)
    expect([thread.text, thread.isWriting, toast()]).toEqual(['请来门诊', true, '服务器拒绝了请求'])
    setFault('savePatientReset', null)
    thread.send()
    // Sent again before the first answer is back: `RESET` grows from 2 to 3, not to 4.
    thread.send()
    await app.pass(500)
    expect([thread.text, thread.isWriting, word.RESET!.length]).toEqual(['', false, 3])

    thread.answer(word)
    thread.edit('带上记录')
    // The answer to the request is lost, but the message has reached the server: it is found in
    // the thread, and the input is emptied as after a success.
    setFault('savePatientReset', 'lose')
    thread.send()
    await app.pass(500)
    expect(word.RESET!.map(({ RESET_TEXT }) => RESET_TEXT).slice(2)).toEqual(['请来门诊', '带上记录'])
    expect([thread.text, thread.isWriting]).toEqual(['', false])
    setFault('savePatientReset', null)

    // From the thread to the unread list, then to the board.
    await back()
    await back()
    expect([Number(row.READ_NUM), board.unread]).toEqual([0, 0])
    // Looked up by its ID, since the board may hold a new record; the two older answers put the
    // new one at index 2.
    const answered = board.words.rows.find(({ WORDS_ID }) => WORDS_ID === word.WORDS_ID)
    expect(answered?.RESET?.[2]).toMatchObject({ RESET_TEXT: '请来门诊', RECEIVE_NAME: '陈思远' })
  })

  it('is told of what did not fit into the list of unread messages, or never came', async () => {
    const [patient] = accounts.value[0].patients
    const old = boardsOf(undefined, '2101011').find(({ USER_VS_ID }) => USER_VS_ID === patient.USER_VS_ID)!
    // Added before the patient is opened, so the first count has them: 2 + 8 = 10.
    for (let at = 0; at < 8; at++)
      addWord({ ...old, WORDS_ID: `new${at}`, WORDS_FLAG: 0, WORDS_READ_FLAG: 0, RESET: [] })
    const row = await openPatient()
    const board = doctorBoard()
    const counts: number[] = []
    // Counted before each visit to the unread list. The failed visit leaves 10, the next shows 8
    // and leaves 2, and the third takes those, so both counts end at 0.
    for (const fault of ['fail', null, null] as const) {
      counts.push(board.unread)
      setFault('queryDoctorWordsInit', fault)
      board.openUnread()
      await app.pass(500)
      await back()
    }
    expect([...counts, board.unread, row.READ_NUM]).toEqual([10, 10, 2, 0, 0])
  })

  it('stays the doctor of their own hospital when the app turns to another one', async () => {
    // Changes the app's hospital after the log-in; the doctor's pair must still say 2101.
    app.get('CacheServiceBus').getStorageCache().set('hospitalInfo', { id: '2201' })
    await openPatient()
    expect(doctorBoard().pair).toMatchObject({ hospitalId: '2101', doctor: { id: '2101011' } })
    expect(doctorBoard().words.rows.length).toBe(8)
  })

  it('sees all visits of a patient, and the same lab report twice', async () => {
    await openPatient()
    app.router.go('patientInfo.visitRecords')
    await app.pass(500)
    const { visits } = screenAt<VisitRecordsController>('doctor_patient_view@patientInfo')
    const counts: number[] = []
    visits.load()
    // Pages of 10, 10 and 5 rows add up to 10, 20 and 25, and with the third the list is finished.
    for (let page = 0; page < 3; page++) {
      await app.pass(500)
      counts.push(visits.rows.length)
      visits.more()
    }
    expect([counts, visits.isFinished]).toEqual([[10, 20, 25], true])

    const [report] = visits.rows[0].LAB_LIST!
    // The same report object is opened twice: if the first tap changed it in place, the second
    // would no longer give a text that parses to 4 entries.
    for (let tap = 0; tap < 2; tap++) {
      screenAt<VisitRecordsController>('doctor_patient_view@patientInfo').openLab(report)
      await app.pass(500)
      const { INSPECTION_DETAIL } = app.router.opened('inspectiondetail')
      expect(JSON.parse(INSPECTION_DETAIL!.LABDETAIL!)).toHaveLength(4)
      await back()
    }
  })
})

describe('a patient', () => {
  // The arrow is needed: a bare `logIn` would receive the hook's context as `user`.
  beforeEach(() => logIn())

  it('writes to a doctor, deletes only what the server has deleted, and leaves nothing to others', async () => {
    const board = await openDoctor()
    await load(board)
    expect(board.writerOf(board.words.rows[1])).toBe('医生')
    expect(board.words.rows.map((word) => board.isOwn(word)).slice(0, 2)).toEqual([true, false])
    board.write()
    expect(board.hint).toBe('给许怀瑾留言')
    // The blanks around the text must be gone from the message that is stored.
    board.edit('  头晕  ')
    board.send()
    await app.pass(500)
    const [word] = board.words.rows
    expect(word).toMatchObject({ WORDS_TEXT: '头晕', WORDS_FLAG: 0 })

    // Deleting asks first; closing the popup with true is the consent.
    const remove = async () => {
      board.delete(word)
      app.get('Overlays').popup?.close(true)
      await app.pass(500)
    }
    // The row may go only after the server has agreed, so a refusal leaves it in place.
    setFault('deleteRootMessage', 'refuse')
    await remove()
    expect(board.words.rows[0].WORDS_TEXT).toBe('头晕')
    setFault('deleteRootMessage', null)
    await remove()
    expect(board.words.rows[0].WORDS_TEXT).not.toBe('头晕')

    const memory = app.get('CacheServiceBus').getMemoryCache()
    const { patient } = app.get('Current')
    // The account's second patient becomes the current one while the board of the first is still
    // open.
    const { USER_VS_ID, OFTEN_NAME } = accounts.value[0].patients[1]
    memory.set('currentCustomPatient', { USER_VS_ID, OFTEN_NAME })
    expect(board.isOwnPage()).toBe(false)
    // An answer that comes now has the board loaded anew.
    await load(board)
    memory.set('currentCustomPatient', patient)
    expect(board.isOwnPage()).toBe(true)
    // Whatever was loaded in between, the board holds messages of its own patient alone.
    expect(new Set(board.words.rows.map((one) => one.USER_VS_ID))).toEqual(new Set([patient.USER_VS_ID]))
  })

  it('is still told of what is new when the newest message is deleted', async () => {
    const { USER_VS_ID, OFTEN_NAME } = accounts.value[0].patients[1]
    app.get('CacheServiceBus').getMemoryCache().set('currentCustomPatient', { USER_VS_ID, OFTEN_NAME })
    const board = await openDoctor()
    board.write()
    board.edit('谢谢')
    board.send()
    await app.pass(500)
    // The message just sent and an older one; the unread count is not touched by one's own
    // message.
    expect([board.words.rows.length, board.unread]).toEqual([2, 1])
    board.delete(board.words.rows[0])
    app.get('Overlays').popup?.close(true)
    await app.pass(500)
    // Deleting the newest must not clear the count, for the other message is still unread.
    expect([board.words.rows.length, board.unread]).toEqual([1, 1])
  })

  it('sees an answer that was sent a second time, and deletes it only by 删除', async () => {
    const board = await openDoctor()
    await load(board)
    board.answer(board.words.rows[1])
    board.edit('记下来了')
    // The first attempt fails and keeps the text, so the second can send it without typing;
    // afterwards there is one answer, not two.
    for (const fault of ['fail', null] as const) {
      setFault('savePatientReset', fault)
      board.send()
      await app.pass(500)
      expect(board.text).toBe(fault ? '记下来了' : '')
    }
    const word = board.words.rows[1]
    const answers = () => word.RESET!.map(({ RESET_TEXT }) => RESET_TEXT)
    expect(answers()).toEqual(['记下来了'])

    // -1 closes the sheet without a choice and deletes nothing; 0 is the button 删除.
    for (const [button, left] of [
      [-1, ['记下来了']],
      [0, []],
    ] as const) {
      board.openReply(word, word.RESET![0])
      app.get('Overlays').closeSheet(button)
      await app.pass(500)
      expect(answers()).toEqual(left)
    }
  })

  // With 'fail' the message is not on the server, so the text stays for another try and no row
  // appears. With 'lose' it has arrived, so the input is emptied and the row is there once.
  it.each([
    ['fail', '明天可以来吗？', 0],
    ['lose', '', 1],
  ] as const)(
    'a message that may have arrived (%s) is left to be sent only if it has not',
    async (fault, left, count) => {
      const board = await openDoctor()
      await load(board)
      board.write()
      board.edit('明天可以来吗？')
      setFault('savePatientWords', fault)
      board.send()
      await app.pass(500)
      // Writing goes on exactly when there is text left.
      expect([board.text, board.isWriting]).toEqual([left, !!left])
      expect(board.words.rows.filter(({ WORDS_TEXT }) => WORDS_TEXT === '明天可以来吗？')).toHaveLength(count)
    },
  )

  it('cannot write to a doctor who takes no messages', async () => {
    const board = await openDoctor(2)
    // `isNew` still holds because nothing here loads the messages; that the doctor takes none is
    // known from the flag alone.
    expect([board.isClosed, board.words.isNew]).toEqual([true, true])
  })
})
