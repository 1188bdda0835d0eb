import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { Code } from '@/common/records'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { type BoardPair, type MessageBoardWord, ownSide, type Person } from './message_board'

export const BOARD = '/patientwords/action/PatientWordsActionC.jspx'
/** Messages a page. */
export const WORDS = 8

type OnWords = (reply: { success: boolean; message?: string; data: MessageBoardWord[] }) => void

/** The board on which patients and doctors leave each other messages. */
export class BoardService {
  constructor(private readonly http: HttpServiceBus) {}

  /** `isUnread`: only messages in which there is something new. */
  queryChatWords(pair: BoardPair, isUnread: boolean, page: number, onReply: OnWords, onError: () => void) {
    const { hospitalId, doctor, patient, isDoctor } = pair
    this.http.connect<{ rows?: MessageBoardWord[] } | null>({
      url: BOARD,
      params: {
        ...(isDoctor
          ? { op: 'queryDoctorWordsInit', userVsId: patient.id }
          : { op: 'queryPatientWordsInit', USER_VS_ID: patient.id }),
        hospitalId,
        doctorCode: doctor.id,
        readFlag: isUnread ? 1 : 0,
        page,
        limit: WORDS,
      },
      showLoading: false,
      onSuccess: ({ success, message, data }) => onReply({ success, message, data: data?.rows ?? [] }),
      onError,
    })
  }

  /** `onError`: nobody knows whether it has arrived. */
  postRootWord(pair: BoardPair, WORDS_TEXT: string, onDone: () => void, onError: () => void) {
    const { hospitalId, doctor, patient, deptCode, isDoctor } = pair
    this.http.connect({
      url: BOARD,
      params: {
        op: 'savePatientWords',
        postdata: {
          HOSPITAL_ID: hospitalId,
          WORDS_TEXT,
          DOCTOR_CODE: doctor.id,
          WORDS_FLAG: 0,
          USER_VS_ID: patient.id,
          DEPT_CODE: deptCode,
        },
        WORDS_FLAG: isDoctor ? 1 : 0,
      },
      refusal: 'TOAST',
      onSuccess: onDone,
      onError,
    })
  }

  /** `onDone` gets all answers below the message. */
  postResetWord(
    pair: BoardPair,
    WORDS_ID: Code,
    RESET_TEXT: string,
    receiver: Person,
    onDone: (replies: MessageBoardWord['RESET']) => void,
    onError: () => void,
  ) {
    const { hospitalId, doctor, deptCode } = pair
    const sender = ownSide(pair)
    this.http.connect<{ rows?: MessageBoardWord[] } | null>({
      url: BOARD,
      params: {
        op: 'savePatientReset',
        postdata: {
          HOSPITAL_ID: hospitalId,
          RESET_TEXT,
          WORDS_ID,
          DOCTOR_CODE: doctor.id,
          ...{ SEND_ID: sender.id, SEND_NAME: sender.name },
          ...{ RECEIVE_ID: receiver.id, RECEIVE_NAME: receiver.name },
          DEPT_CODE: deptCode,
        },
        hospitalId,
        doctorCode: doctor.id,
        wordsId: WORDS_ID,
      },
      refusal: 'TOAST',
      onSuccess: ({ data }) => onDone(data?.rows?.[0]?.RESET),
      onError,
    })
  }

  deleteRootWord(WORDS_ID: Code, onDone: () => void) {
    this.delete({ op: 'deleteRootMessage', WORDS_ID }, onDone)
  }
  deleteResetWord(RESET_ID: Code, onDone: () => void) {
    this.delete({ op: 'deletePatientReset', RESET_ID }, onDone)
  }
  private delete(params: object, onSuccess: () => void) {
    this.http.connect({ url: BOARD, params: { ...params }, refusal: 'TOAST', onSuccess })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    BoardService: BoardService
  }
}

VumoModule()
  .group('vumo.helvaran.interaction.board.service')
  .type('service')
  .name('BoardService')
  .params(['HttpServiceBus'])
  .action((...services) => new BoardService(...services))
  .build()
