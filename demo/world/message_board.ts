/*
 * Keeps the message boards between doctors and patients, with made-up talk to begin with. All
 * boards lie in one flat list, `words`, and a message carries the doctor, the patient and, for the
 * virtual doctor, the visitor to whom it belongs. `boardsOf` picks out what a request may see and
 * first makes up the virtual boards if that visitor has none. Other functions find, add or remove
 * a message in the same list, and `unreadIn` works on a message taken from it.
 */
import dayjs from 'dayjs'
import type { BoardReply, MessageBoardWord } from '../../src/modules/business/interaction/board/message_board'
import { store } from '../core/operations'
import { accounts, newId } from './accounts'
import { doctorAccounts, HOSPITAL, nameOfDoctor, VIRTUAL } from './doctor_accounts'
import { serverTime } from './time'

/** A patient as doctors see them. */
interface TreatedPatient {
  USER_VS_ID: string
  OFTEN_NAME: string
  PATIENT_ID: string
  SEX: 1 | 2
  AGE: number
}
export interface Word extends MessageBoardWord {
  HOSPITAL_ID: string
  DOCTOR_CODE: string
  USER_VS_ID: string
  WORDS_READ_FLAG: 0 | 1
  /**
   * The answers, which `wordsOf` takes over in the order of `Told`, the oldest first.
   */
  RESET: BoardReply[]
  /** The account that looks around: what it writes as a virtual doctor is for nobody else. */
  visitor?: string
}

/**
 * Position decides id and age, the last character the sex. Index 4 gets V105 and the age 24 + (68
 * % 55) = 37, so a name inserted in the middle changes everybody after it.
 */
const names =
  '王建国 刘淑芬 张晓梅 赵志强 孙丽华 周子轩 吴桂英 郑海涛 冯雨桐 褚卫东 卫兰香 蒋文博 韩雪 杨立新 朱秀珍 秦浩然 许桂芳 何俊杰 吕思琪 施国庆 曹美玲 严振宇 金淑贞 魏子涵'.split(
    ' ',
  )
/** They belong to no account. */
const madeUp = names.map((OFTEN_NAME, index): TreatedPatient => ({
  OFTEN_NAME,
  USER_VS_ID: `V${101 + index}`,
  PATIENT_ID: `PV${101 + index}`,
  SEX: /[芬梅华英桐香雪珍芳琪玲贞]$/.test(OFTEN_NAME) ? 2 : 1,
  AGE: 24 + ((index * 17) % 55),
}))

export function patientsOfDoctor(doctorCode: string): TreatedPatient[] {
  // The virtual doctor gets no patients with an account, so none of their names appear on boards
  // that visitors play with.
  if (doctorCode === VIRTUAL) return madeUp
  const known = accounts.value.flatMap(({ patients }) =>
    patients.flatMap(({ USER_VS_ID, OFTEN_NAME = '', SEX, DATE_OF_BIRTH, cards }) => {
      // A patient counts as known to the doctor only with a card of status 1 at this hospital; the
      // empty array lets `flatMap` drop the rest.
      const card = cards.find((one) => one.HOSPITAL_ID === HOSPITAL && one.CARD_STATUS === 1)
      if (!card) return []
      const AGE = dayjs().diff(DATE_OF_BIRTH, 'year')
      return { USER_VS_ID, OFTEN_NAME, PATIENT_ID: card.PATIENT_ID ?? '', SEX: Number(SEX) as 1 | 2, AGE }
    }),
  )
  return [...known, ...madeUp]
}

const ago = (hours: number) => serverTime(dayjs().subtract(hours, 'hour'))

interface Told {
  by: 'patient' | 'doctor'
  text: string
  /**
   * How long ago it was written, so that the talk stays recent whenever it is made up.
   */
  hours: number
  isRead?: boolean
  answers?: { by: 'patient' | 'doctor'; text: string; hours: number; isRead?: boolean }[]
}

/**
 * Runs from the newest to the oldest, while the answers to a message run the other way. The last
 * seven are spaced 90 hours apart, from 200 to 740 hours ago.
 */
const talk: Told[] = [
  {
    by: 'patient',
    text: '医生您好，换药以后早上的血压还是 150/95 左右，需要加量吗？',
    hours: 3,
  },
  {
    by: 'doctor',
    text: '请连续两周早晚各量一次血压并记下来，复诊时带上。',
    hours: 50,
  },
  {
    by: 'patient',
    text: '阿司匹林可以和降压药一起吃吗？',
    hours: 76,
    isRead: true,
    answers: [
      { by: 'doctor', text: '可以。阿司匹林饭后吃，降压药早上吃。', hours: 74, isRead: true },
      { by: 'patient', text: '明白了。最近有点牙龈出血，有关系吗？', hours: 20 },
    ],
  },
  ...[
    '复诊需要空腹吗？',
    '动态心电图的报告出来了，麻烦您看一下。',
    '晚上起夜比较多，是药的原因吗？',
    '可以游泳吗？',
    '出差忘了带药，停了两天有影响吗？',
    '家里的血压计和医院的差 10，以哪个为准？',
    '吃药后脚踝有点肿，正常吗？',
  ].map((text, index): Told => ({ by: 'patient', text, hours: 200 + index * 90, isRead: true })),
]

function wordsOf(doctorCode: string, person: TreatedPatient, told: Told[], visitor?: string): Word[] {
  const sides = {
    doctor: { id: doctorCode, name: nameOfDoctor(HOSPITAL, doctorCode) },
    patient: { id: person.USER_VS_ID, name: person.OFTEN_NAME },
  }
  // `WORDS_FLAG` tells who wrote: 1 for the doctor, 0 for the patient. `unreadIn` relies on this.
  return told.map(({ by, text, hours, isRead, answers = [] }) => ({
    WORDS_ID: newId(),
    WORDS_TEXT: text,
    WORDS_FLAG: by === 'doctor' ? 1 : 0,
    WORDS_TIME: ago(hours),
    WORDS_READ_FLAG: isRead ? 1 : 0,
    HOSPITAL_ID: HOSPITAL,
    DOCTOR_CODE: doctorCode,
    USER_VS_ID: person.USER_VS_ID,
    SHOW_NAME: person.OFTEN_NAME,
    visitor,
    RESET: answers.map((answer) => {
      // An answer names both sides, because either of them may write under the same message.
      const [sender, receiver] =
        answer.by === 'doctor' ? [sides.doctor, sides.patient] : [sides.patient, sides.doctor]
      return {
        RESET_ID: newId(),
        RESET_TEXT: answer.text,
        RESET_TIME: ago(answer.hours),
        ...{ SEND_ID: sender.id, SEND_NAME: sender.name },
        ...{ RECEIVE_ID: receiver.id, RECEIVE_NAME: receiver.name },
        WORDS_READ_FLAG: answer.isRead ? 1 : 0,
      }
    }),
  }))
}

/**
 * The first patient gets the whole talk, the others one message each in turn: index 1 gets
 * `talk[1]`, index 2 `talk[2]` and index 3 `talk[0]`.
 */
const firstWords = (doctorCode: string, visitor?: string) =>
  patientsOfDoctor(doctorCode).flatMap((person, index) =>
    wordsOf(doctorCode, person, index ? talk.slice(index % 3, (index % 3) + 1) : talk, visitor),
  )

/**
 * Only the first doctor account begins with messages; the boards of the others are empty until
 * `addWord`.
 */
const words = store(() => doctorAccounts.value.slice(0, 1).flatMap(({ code }) => firstWords(code)))

/** All that a request may see: a virtual doctor's boards are made up for each visitor. */
export function boardsOf(userId?: string, doctorCode?: string) {
  const isVirtual = doctorCode === VIRTUAL
  const isTheirs = (word: Word) => word.visitor === (isVirtual ? userId : undefined)
  // Made up at the first request and kept, so later changes stay. A visitor who has removed every
  // message gets a new set.
  if (isVirtual && !words.value.some(isTheirs)) words.value.push(...firstWords(VIRTUAL, userId))
  return words.value.filter((word) => isTheirs(word) && word.DOCTOR_CODE === doctorCode)
}
export const wordOf = (id?: string) => words.value.find(({ WORDS_ID }) => WORDS_ID === id)
export const wordOfReply = (id?: string) =>
  words.value.find(({ RESET }) => RESET.some(({ RESET_ID }) => RESET_ID === id))
/**
 * Goes to the front, so that it comes before the older messages of its board.
 */
export const addWord = (word: Word) => void words.value.unshift(word)
export function removeWord(word: Word) {
  // Compares by identity: pass the object that `wordOf` or `boardsOf` returned, since a copy
  // removes nothing.
  words.value = words.value.filter((one) => one !== word)
}

/** What one side of a board has not read: the message itself and answers to it. */
export function unreadIn(word: Word, isDoctor: boolean): { WORDS_READ_FLAG?: string | number }[] {
  const own = isDoctor ? word.DOCTOR_CODE : word.USER_VS_ID
  // A doctor waits for messages with flag 0, written by patients, and a patient for those with
  // flag 1.
  const isForMe = word.WORDS_FLAG === (isDoctor ? 0 : 1)
  // Returns the stored objects themselves, so setting their flag marks them as read. Unread means
  // the number 0 or no flag; the string '0' would count as read.
  return [
    ...(isForMe ? [word] : []),
    ...word.RESET.filter(({ RECEIVE_ID, SEND_ID }) => RECEIVE_ID === own && SEND_ID !== own),
  ].filter(({ WORDS_READ_FLAG }) => !WORDS_READ_FLAG)
}
