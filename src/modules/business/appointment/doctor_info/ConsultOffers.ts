/*
 * Offers online consultations with the doctor of the parent screen and takes the patient on to
 * ordering one. `load` fetches two records, the doctor's offers and whether the doctor knows the
 * patient; `status` holds back the offers in `kinds` until both have data. A choice then ends in a
 * refusal, an order or the list of call times, depending on the state of the offer. The numbers 1
 * to 3 used for the kinds are places in KINDS, counted from one.
 */
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { Current } from '@/common/Current'
import { isCode } from '@/common/flags'
import { LoadedRecord, type OnReply } from '@/common/LoadedRecord'
import { textsOf } from '@/common/text'
import { AddInformationService } from '@/modules/business/consultation/AddInformationService'
import { LoginService } from '@/modules/business/login/LoginService'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { AppointmentDoctorInfoController } from '../AppointmentDoctorInfoController'
import { AppointmentDoctorService } from '../AppointmentDoctorService'
import {
  type ConsultDoctor,
  type ConsultDuration,
  type ConsultKind,
  DoctorConsultationService,
} from '../DoctorConsultationService'
import { asUser } from './as_user'
import { KNOWN, LATER, offerOf, pricesOf } from './consult_offer'
import { takesVideoCalls } from './video_calls'

/** As the server numbers them, beginning with 1. */
const KINDS: ConsultKind[] = ['im', 'phone', 'video']

/** Asking the doctor online: by text, by phone or by video. */
export class ConsultOffers extends Scope {
  /** Absent until the patient looks at it. */
  consultation: LoadedRecord<ConsultDoctor> | null = null
  /** Whether the doctor knows the patient: until that is known there is no price. */
  private acquaintance: LoadedRecord<{ isSecondVisit?: boolean }> | null = null
  /** When calls are taken, while the patient looks at it. */
  paySchedule: ConsultDuration[] | null = null

  constructor(
    private readonly router: Router,
    private readonly caches: CacheServiceBus,
    private readonly current: Current,
    private readonly message: VumoMessageService,
    private readonly login: LoginService,
    private readonly doctors: AppointmentDoctorService,
    private readonly offers: DoctorConsultationService,
    private readonly information: AddInformationService,
  ) {
    super()
  }

  /**
   * Supplies the doctor's key and page data, so this scope works only as a child of the doctor's
   * details.
   */
  private get screen() {
    return this.$parent as AppointmentDoctorInfoController
  }
  /** The doctor knows the patient, who pays less then. */
  get isConsulted() {
    // Also false while the answer is awaited, so it means "not known" only once `status` is null.
    return !!this.acquaintance?.data?.isSecondVisit
  }
  /** Of what is still missing before prices can be told. */
  get status() {
    // `find` gives undefined when both records have data, but null when it stops at a record not
    // created yet. Only undefined means that nothing is missing, hence the strict comparison
    // below. The doctor's record comes first, so its trouble is told first.
    const missing = [this.consultation, this.acquaintance].find((record) => !record?.data)
    return missing === undefined ? null : (missing?.status ?? { state: 'loading' as const })
  }
  /**
   * Kept in the order of KINDS, so `kinds[type - 1]` is the offer for that type: 2 gives 'phone'.
   * Empty as long as `status` is set.
   */
  get kinds() {
    const doctor = this.consultation?.data
    return doctor && !this.status ? KINDS.map((kind) => offerOf(doctor, kind, this.isConsulted)) : []
  }

  /**
   * The first call creates the two records; a later one, such as a retry, loads the same ones
   * again.
   */
  load() {
    if (this.acquaintance) this.acquaintance.load()
    else this.acquaintance = new LoadedRecord('person', (...answer) => this.askWhetherKnown(...answer))
    if (this.consultation) return this.consultation.load()
    this.consultation = new LoadedRecord('opened', (onReply, onError) =>
      this.offers.getDoctorConsultationData(
        this.screen.key,
        ({ success, message, data }) => onReply({ success, message, data: data?.doctorVo }),
        onError,
      ),
    )
  }

  /**
   * Without a login or a patient nobody is asked: the empty answer leaves `isSecondVisit` unset,
   * and the usual price applies. A lost request goes to `onLost` instead, so that no price is
   * shown that might be wrong.
   */
  private askWhetherKnown(onReply: OnReply<{ isSecondVisit?: boolean }>, onLost: () => void) {
    const { user, patient, card, hospital } = this.current
    // An answer without data counts as an empty one, because the default stands in for undefined.
    const answer = (data = {}) => void onReply({ success: true, data })
    if (!this.current.isLoggedIn || !patient.USER_VS_ID) return answer()
    const { deptCode, doctorCode } = this.screen.key
    this.doctors.queryIsSecondVisit(
      {
        userId: user.USER_ID,
        userVsId: patient.USER_VS_ID,
        hospitalId: hospital.id,
        patientName: patient.OFTEN_NAME,
        idCardNo: patient.ID_NO,
        phone: patient.PHONE,
        deptCode,
        doctorCode,
        patientId: card.PATIENT_ID ?? '',
      },
      answer,
      // Whoever the server refuses to look up pays what everybody pays.
      { onRefused: () => answer(), onLost },
    )
  }

  /** 1 by text, 2 by phone, 3 by video. */
  chooseConsultItem(type: 1 | 2 | 3) {
    // `kinds` is empty until then, and taking an offer out of it would throw.
    if (this.status) return
    const { state: offered, isOpen: isOffered } = this.kinds[type - 1]
    // The hint appears only where the video offer could lead further. An offer that is closed for
    // other reasons goes on and ends without effect below.
    if (type === 3 && (isOffered || isCode(offered, KNOWN, LATER)) && !takesVideoCalls())
      return this.message.broadcast({
        content: textsOf('doctor_info')('videoInApp', '暂不支持，请使用岚禾诊APP申请视频咨询'),
      })
    // The offer is read again inside, not taken from above, so that it is the one that holds when
    // `asUser` runs this.
    asUser('img_text_detail', () => {
      if (type === 1) this.prepareTalk()
      const { state, isOpen } = this.kinds[type - 1]
      // This comes before the check for `isOpen`, so that an offer meant for the doctor's own
      // patients is not ordered by a stranger. Text has no call times, so LATER does nothing for
      // type 1.
      if (isCode(state, KNOWN) && !this.isConsulted) this.information.refuseStranger()
      else if (isOpen) this.order(type)
      else if (type !== 1 && isCode(state, LATER)) this.openPaySchedule(type)
    })
  }

  /** Talks by text need an account of their own. */
  private prepareTalk() {
    const { YX_LOGIN_INFO } = CACHE_CONSTANTS.STORAGE_CACHE
    // Asked for only when none is stored, and not waited for: the order goes on meanwhile.
    if (!this.caches.getStorageCache().get(YX_LOGIN_INFO)) this.login.getIMLoginInfo()
  }

  private order(type: 1 | 2 | 3) {
    const kind = KINDS[type - 1]
    // Present because `chooseConsultItem` stops while `status` is set.
    const doctor = this.consultation!.data!
    const { key, pageData } = this.screen
    const { hospital, patient, card } = this.current
    const usual =
      type === 1 ? '详细描述病情以便医生接诊，咨询期间不限交流次数。' : '请详细描述病情，方便医生接诊与指导。'
    // Called back once the reminder is settled. The usual text stands in only for undefined; an
    // empty reminder is passed on as it is.
    const open = (reminder: string = usual) =>
      this.router.go('add_information', {
        USER_VS_ID: patient.USER_VS_ID,
        patientId: card.PATIENT_ID ?? '',
        consultParam: {
          ...key,
          ...pricesOf(doctor, kind),
          consultType: type,
          isRegular: this.isConsulted,
          isForKnown: isCode(doctor[`${kind}State`], KNOWN),
          doctorName: pageData.DOCTOR_NAME,
          deptName: pageData.DEPT_NAME,
          isOnline: isCode(hospital.NETWORK_CLINIC, 1) ? '1' : undefined,
          reminder,
          isOpenShare: doctor.isOpenShare,
          shareReminder: doctor.shareReminder,
        },
      })
    // Each kind has its own reminder for the hospital. The screen changes only when the service
    // calls `open`, so without that call the patient stays here.
    const { information } = this
    if (type === 1) information.chooseImReminder(key.hospitalId, open)
    else if (type === 2) information.choosePhoneReminder(key.hospitalId, open)
    else information.chooseVideoReminder(key.hospitalId, open)
  }

  /**
   * The times are fetched anew on each opening, and `paySchedule` stays as it is until they
   * arrive.
   */
  openPaySchedule(type: 2 | 3) {
    const show = this.whileShown((durations: ConsultDuration[]) => (this.paySchedule = durations))
    this.offers.getPhoneOrVideoSchedule(this.screen.key, type, show)
  }
  cancelPaySchedule() {
    this.paySchedule = null
  }
}

// The names must stand in the order of the constructor's parameters, as the services are passed on
// by position.
VumoModule()
  .group('vumo.helvaran.appointment.doctor_info.consult_offers')
  .type('controller')
  .name('ConsultOffers')
  .params([
    'Router',
    'CacheServiceBus',
    'Current',
    'VumoMessageService',
    'LoginService',
    'AppointmentDoctorService',
    'DoctorConsultationService',
    'AddInformationService',
  ])
  .action((...services) => new ConsultOffers(...services))
  .build()
