/*
 * Opens the message board between the current patient and the doctor handed over by the router.
 * The constructor fixes both, and `pair` turns them into the form in which the shared board code
 * knows the two sides. Two further requests concern the doctor alone: whether messages are taken,
 * and a photo if none came along. If no doctor was handed over, neither is sent.
 */
import { isCode } from '@/common/flags'
import { Current } from '@/common/Current'
import { LoadedRecord } from '@/common/LoadedRecord'
import type { Code, CustomPatient } from '@/common/records'
import type { Router } from '@/screen_framework/router'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { BoardScreen } from './board/BoardScreen'
import { BoardService } from './board/BoardService'
import type { BoardPair } from './board/message_board'
import { DoctorMessageBoardService } from './DoctorMessageBoardService'

interface BoardDoctor {
  DOCTOR_CODE?: string
  DOCTOR_NAME?: string
  DEPT_CODE?: string
  HOSPITAL_ID?: Code
  HOSPITAL_NAME?: string
  DOCTOR_PIC_PATH?: string
  LOGO_PHOTO?: string
}
declare module '@/screen_framework/states' {
  interface Opened {
    /** The doctor to write to; `onRead` when the patient has seen what was new, but for so many messages. */
    doctorMessageBoard: { paramData: BoardDoctor; onRead?: (unread: number) => void }
  }
}

/** A patient's side of the board. */
export class DoctorMessageBoardController extends BoardScreen {
  readonly doctor?: BoardDoctor
  /**
   * Stays null if the page was opened without a doctor.
   */
  readonly access: LoadedRecord<{ FLAG?: Code }> | null = null
  photo?: string
  readonly isOwnPage: () => boolean
  protected readonly unreadState = 'patientUnreadMessage'
  /** The page is theirs: what is asked for while another one is the current patient must not come onto it. */
  private readonly patient: CustomPatient

  constructor(
    private readonly current: Current,
    router: Router,
    board: BoardService,
    message: VumoMessageService,
    listeners: VumoListenerRegister,
    service: DoctorMessageBoardService,
  ) {
    // Read before `super`, which needs it; `this` cannot be used yet, so the plain parameter is.
    const opened = router.opened('doctorMessageBoard')
    super(router, board, message, listeners, opened)
    // Turns false while another patient is the current one and true again when this one returns.
    this.isOwnPage = current.mark('user', 'patient')
    // `pair` takes the patient from here, so it must not be read while `super` is still running.
    this.patient = current.patient
    const doctor = (this.doctor = opened.paramData)
    if (!doctor) return
    // Read through `pair`, so the requests get the same fallbacks as the board; `who` avoids a
    // clash with the record above.
    const { hospitalId, deptCode, doctor: who } = this.pair
    this.access = new LoadedRecord('opened', (...answers) =>
      service.queryDoctorBindingFlag(hospitalId, who.id, ...answers),
    )
    // `||` lets an empty path fall through as well: '' with a logo 'a.png' gives 'a.png'.
    this.photo = doctor.DOCTOR_PIC_PATH || doctor.LOGO_PHOTO
    if (!this.photo)
      service.queryDoctorCareInfo(hospitalId, deptCode, who.id, (photo) => (this.photo = photo))
  }

  get isClosed() {
    // `FLAG` is undefined without a doctor and until the reply is there.
    return isCode(this.access?.data?.FLAG, 0)
  }

  /**
   * Worked out anew at every read. A `HOSPITAL_ID` of 2101 becomes '2101'; if it is missing, the
   * hospital current at that moment is used, whereas the patient stays the one kept by the
   * constructor.
   */
  get pair(): BoardPair {
    const { DOCTOR_CODE = '', DOCTOR_NAME = '', DEPT_CODE, HOSPITAL_ID } = this.doctor ?? {}
    const { USER_VS_ID = '', OFTEN_NAME = '' } = this.patient
    return {
      hospitalId: String(HOSPITAL_ID ?? this.current.hospital.id),
      deptCode: DEPT_CODE,
      doctor: { id: DOCTOR_CODE, name: DOCTOR_NAME },
      patient: { id: USER_VS_ID, name: OFTEN_NAME },
      isDoctor: false,
    }
  }
}

VumoModule()
  .group('vumo.helvaran.interaction.doctor_board.controller')
  .type('controller')
  .name('DoctorMessageBoardController')
  .params([
    'Current',
    'Router',
    'BoardService',
    'VumoMessageService',
    'VumoListenerRegister',
    'DoctorMessageBoardService',
  ])
  .action((...services) => new DoctorMessageBoardController(...services))
  .build()
