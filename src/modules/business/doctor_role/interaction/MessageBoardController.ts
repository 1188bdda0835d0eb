/*
 * Fits the shared board screen to a doctor who writes with one patient. The patient comes from the
 * parameters with which the screen was opened and stays the same; the doctor is asked of
 * DoctorLoginService. Both meet in the pair, which is put together anew at each read and so
 * follows the doctor of now.
 */
import { Current } from '@/common/Current'
import type { Router } from '@/screen_framework/router'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { BoardScreen } from '../../interaction/board/BoardScreen'
import { BoardService } from '../../interaction/board/BoardService'
import type { BoardPair } from '../../interaction/board/message_board'
import { DoctorLoginService } from '../login/DoctorLoginService'
import type { DoctorPatient } from './DoctorInteractionController'

/** A doctor's side of the board. */
export class MessageBoardController extends BoardScreen {
  readonly isOwnPage: () => boolean
  protected readonly unreadState = 'doctorUnreadMessage'
  private readonly patient: DoctorPatient

  constructor(
    current: Current,
    router: Router,
    service: BoardService,
    message: VumoMessageService,
    listeners: VumoListenerRegister,
    private readonly doctors: DoctorLoginService,
  ) {
    // Kept in a variable because it is needed twice: super() takes it as an argument, and
    // this.patient can be set only after super() has run.
    const opened = router.opened('patientInfo.doctorMessageBoard')
    super(router, service, message, listeners, opened)
    this.patient = opened.paramData ?? {}
    this.isOwnPage = current.mark('user')
  }

  get pair(): BoardPair {
    // The hospital is the doctor's own and not the one that the app shows. Missing ids and names
    // become empty strings, while a missing DEPT_CODE stays undefined.
    const { code, hospitalId } = this.doctors.doctor
    const { USER_VS_ID = '', OFTEN_NAME = '', DOCTOR_NAME = '', DEPT_CODE } = this.patient
    return {
      hospitalId,
      deptCode: DEPT_CODE,
      doctor: { id: code, name: DOCTOR_NAME },
      patient: { id: USER_VS_ID, name: OFTEN_NAME },
      isDoctor: true,
    }
  }
}

VumoModule()
  .group('vumo.helvaran.doctor_role.board.controller')
  .type('controller')
  .name('MessageBoardController')
  .params([
    'Current',
    'Router',
    'BoardService',
    'VumoMessageService',
    'VumoListenerRegister',
    'DoctorLoginService',
  ])
  .action((...services) => new MessageBoardController(...services))
  .build()
