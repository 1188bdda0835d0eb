import { isCode, isSameId } from '@/common/flags'
import type { Code } from '@/common/records'
import { textsOf } from '@/common/text'

/** An answer below a message. Ids are doctors' codes and patients' `USER_VS_ID`s. */
export interface BoardReply {
  RESET_ID: Code
  RESET_TEXT?: string
  RESET_TIME?: string
  SEND_ID?: Code
  SEND_NAME?: string
  RECEIVE_ID?: Code
  RECEIVE_NAME?: string
  /** 0 until its receiver has read it. */
  WORDS_READ_FLAG?: Code
}

/** A message that a patient or a doctor has left the other one, with what came of it. */
export interface MessageBoardWord {
  WORDS_ID: Code
  WORDS_TEXT?: string
  /** 0 the patient wrote it, 1 the doctor. */
  WORDS_FLAG?: Code
  WORDS_TIME?: string
  WORDS_READ_FLAG?: Code
  USER_VS_ID?: Code
  DOCTOR_CODE?: Code
  /** The patient. */
  SHOW_NAME?: string
  /** Unread messages on the whole board; in its first row only. */
  READ_NUM?: Code
  RESET?: BoardReply[] | null
}

export interface Person {
  id: string
  name: string
}
/** Who talks with whom, and who of them uses the app now. */
export interface BoardPair {
  hospitalId: string
  deptCode?: string
  doctor: Person
  patient: Person
  isDoctor: boolean
}
/** What the pages of a board share: it loads anew when something was changed on one of them. */
export interface BoardVisit {
  pair: BoardPair
  isChanged: boolean
  /** Messages that nobody has seen yet. */
  unread: number
  /** Nobody else uses the app by now. */
  isOwn: () => boolean
}

export const ownSide = ({ isDoctor, doctor, patient }: BoardPair) => (isDoctor ? doctor : patient)
export const otherSide = ({ isDoctor, doctor, patient }: BoardPair) => (isDoctor ? patient : doctor)

const isByDoctor = ({ WORDS_FLAG }: MessageBoardWord) => isCode(WORDS_FLAG, 1)
export const isOwnWord = (pair: BoardPair, word: MessageBoardWord) =>
  isByDoctor(word) === pair.isDoctor &&
  isSameId(pair.isDoctor ? word.DOCTOR_CODE : word.USER_VS_ID, ownSide(pair).id)
/** A board may hold what others wrote to the same patient or doctor. */
export const isAnswerable = (pair: BoardPair, word: MessageBoardWord) =>
  isByDoctor(word) !== pair.isDoctor || isOwnWord(pair, word)
/** Whom an answer to the message itself goes to. */
export const writerOf = ({ doctor, patient }: BoardPair, word: MessageBoardWord) =>
  isByDoctor(word) ? doctor : patient

/** What the reader has already written with these words: as messages, or as answers below `word`. */
export function alike(pair: BoardPair, words: MessageBoardWord[], text: string, word?: MessageBoardWord) {
  if (!word) return words.filter((one) => isOwnWord(pair, one) && one.WORDS_TEXT === text)
  const replies = words.find(({ WORDS_ID }) => isSameId(WORDS_ID, word.WORDS_ID))?.RESET ?? []
  return replies.filter(
    ({ SEND_ID, RESET_TEXT }) => isSameId(SEND_ID, ownSide(pair).id) && RESET_TEXT === text,
  )
}

/** How a reader of the board calls somebody. */
export function nameOf(pair: BoardPair, id?: Code, name = '') {
  const text = textsOf('patientInfo.doctorMessageBoard')
  if (isSameId(id, ownSide(pair).id)) return text('me', '我')
  return isSameId(id, pair.doctor.id) ? text('doctor', '医生') : name
}
export function nameOfWriter(pair: BoardPair, word: MessageBoardWord) {
  if (isOwnWord(pair, word)) return textsOf('patientInfo.doctorMessageBoard')('me', '我')
  return isByDoctor(word)
    ? textsOf('patientInfo.doctorMessageBoard')('doctor', '医生')
    : (word.SHOW_NAME ?? '')
}

/** What somebody has not read yet. */
export interface UnreadEntry {
  name: string
  time?: string
  text?: string
  word: MessageBoardWord
}

export function unreadOf(pair: BoardPair, words: MessageBoardWord[]): UnreadEntry[] {
  const own = ownSide(pair).id
  const doctor = textsOf('patientInfo.doctorMessageBoard')('doctor', '医生')
  const entry = (word: MessageBoardWord, name?: string, time?: string, text?: string) => ({
    ...{ word, time, text },
    name: pair.isDoctor ? (name ?? '') : doctor,
  })
  return words.flatMap((word) => {
    const isForMe = isByDoctor(word) !== pair.isDoctor && (pair.isDoctor || isSameId(word.USER_VS_ID, own))
    const isNew = isForMe && isCode(word.WORDS_READ_FLAG, 0)
    const replies = (word.RESET ?? []).filter(
      ({ WORDS_READ_FLAG, RECEIVE_ID, SEND_ID }) =>
        isCode(WORDS_READ_FLAG, 0) && isSameId(RECEIVE_ID, own) && !isSameId(SEND_ID, own),
    )
    return [
      ...(isNew ? [entry(word, word.SHOW_NAME, word.WORDS_TIME, word.WORDS_TEXT)] : []),
      ...replies.map((reply) => entry(word, reply.SEND_NAME, reply.RESET_TIME, reply.RESET_TEXT)),
    ]
  })
}
