/*
 * Keeps whether the current patient follows the doctor of the parent screen, and switches it.
 * `load` asks the service and remembers the answer together with the patient it was about. A tap
 * goes from `careDoctor` through `asUser` to `change`, which either saves the opposite state or
 * asks for a patient first. `load` can also end in a save of its own, when `asked` says why it was
 * called. The parent screen supplies the doctor's key and may take part in the login token and the
 * follower count.
 */
import type { AppScope } from '@/vumo_framework/AppScope'
import { Current } from '@/common/Current'
import { Sending } from '@/common/Sending'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { AppointmentDoctorDetailService, type CareKey } from '../AppointmentDoctorDetailService'
import { asUser } from './as_user'

/** A screen that shows a doctor who can be followed. */
interface DoctorScreen {
  key: CareKey
  /** By which a login that was needed is known. */
  loginToken?: string
  /** How many followers more than at first. */
  tellCare?(change: number): void
}

/** Whether the patient follows the doctor. */
export class DoctorFollow extends Scope {
  CARE = false
  /** The hospital shows its doctors' scores. */
  showMYD = false
  readonly sending = new Sending()
  /** Whom the last answer was about. */
  private follower: { patient?: string } | null = null

  constructor(
    private readonly router: Router,
    private readonly appScope: AppScope,
    private readonly current: Current,
    private readonly message: VumoMessageService,
    private readonly details: AppointmentDoctorDetailService,
  ) {
    super()
  }

  private get screen() {
    return this.$parent as unknown as DoctorScreen
  }

  /** `asked`: by who scanned the doctor's code, or has logged in for it. */
  load(asked?: 'code' | 'tap') {
    const patient = this.current.patient.USER_VS_ID
    // For another patient the mark is cleared at once, before the answer comes; a reload for the
    // same patient keeps what is shown.
    if (this.follower?.patient !== patient) this.CARE = false
    this.details.loadDoctorCareInfo(
      this.screen.key,
      patient,
      this.current.whileSame((isFollowed, showsScores) => {
        this.CARE = isFollowed
        this.showMYD = showsScores
        // Has to be worked out before `follower` is replaced below. The test for null covers a
        // first answer without a patient, where undefined would equal undefined.
        const isNew = !this.follower || this.follower.patient !== patient
        this.follower = { patient }
        // Without this return, a tap that led to a login would undo a follow that already exists,
        // since `change` saves the opposite of `CARE`.
        if (isFollowed) return
        if (asked === 'tap') this.change()
        else if (asked && patient) this.save(true, 1)
        else if (isNew && this.router.behind === 'attending_doctor') this.advise()
      }),
    )
  }

  /** Who looks for the doctor who treats them finds that doctor again by following. */
  private advise() {
    const text = textsOf('attending_doctor')
    const content = text('tips', '点击右上角的“关注”，下次不用搜索就能找到这位医生。')
    if (this.$isShown) this.message.message({ title: text('title', '温馨提醒'), content, tapBgToClose: true })
  }

  careDoctor() {
    this.appScope.OperationMonitor?.record('countFavoritBox', this.router.name)
    const { loginToken } = this.screen
    // A token of the screen's own takes the place of the default one, and the third argument is
    // then left undefined.
    asUser(loginToken ?? 'appointment_doctor_detail', () => this.change(), loginToken ? undefined : 'follow')
  }

  private change() {
    if (this.current.patient.USER_VS_ID) return this.save(!this.CARE)
    if (!this.$isShown) return
    const text = textsOf('doctor_info')
    this.message.confirm({
      title: text('message', '消息'),
      content: text('choosePatient', '您还没有选择就诊者，是否选择？'),
      okText: text('toChoose', '去选择'),
      onSelect: (isOk) => isOk && this.router.go('custom_patient'),
    })
  }

  private save(isWanted: boolean, careSource: 0 | 1 = 0) {
    const { patient, card } = this.current
    const follower = { userVsId: patient.USER_VS_ID, patientId: card.PATIENT_ID, careSource }
    const done = this.current.whileSame(() => {
      // The difference has to be taken before `CARE` changes: from false to true it is 1 - 0 = 1,
      // from true to false -1, and 0 if the state was already the wanted one.
      this.screen.tellCare?.(Number(isWanted) - Number(this.CARE))
      this.CARE = isWanted
      const content = isWanted ? '您已成功关注该医生' : '您已取消关注该医生'
      this.message.broadcast({ content, duration: 3000 })
    })
    this.sending.start(() => this.details.careDoctor(this.screen.key, follower, isWanted, done))
  }
}

// The names in `params` stand in the order of the constructor's parameters, because the services
// are spread into it by position.
VumoModule()
  .group('vumo.helvaran.appointment.doctor_info.follow')
  .type('controller')
  .name('DoctorFollow')
  .params(['Router', 'AppScope', 'Current', 'VumoMessageService', 'AppointmentDoctorDetailService'])
  .action((...services) => new DoctorFollow(...services))
  .build()
