/*
 * Runs a page of three parts, of which the service remembers the one shown last in lastSelectPage.
 * selectClick changes it, and load then fetches the followed doctors or enters the bookings to
 * match. Family doctors are loaded apart from this through findFamilies, which passes the answer
 * to the list first and then to the callback that queryInteractionInfo may have left in
 * onFamilies.
 */
import { Current } from '@/common/Current'
import { isCode, isSameId } from '@/common/flags'
import { LoadedList, type OnReply } from '@/common/LoadedRecord'
import { leaveScreen, onBack } from '@/common/navigation'
import { Sending } from '@/common/Sending'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { hasHost } from '@/vumo_framework/bridge'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { AppointmentDoctorDetailService } from '../appointment/AppointmentDoctorDetailService'
import { BookingList } from '../appointment/BookingList'
import { HospitalSwitchService } from '../hospital/HospitalSwitchService'
import {
  type CaredDoctor,
  type FamilyDoctor,
  type FamilyDoctors,
  MyCareDoctorsService,
} from './MyCareDoctorsService'

/** Family doctors, and those for a chronic disease. */
export type Kind = 'family' | 'chronic'
/**
 * The type codes by which doctorsOf picks the doctors of a kind.
 */
const TYPES: Record<Kind, 2 | 3> = { family: 2, chronic: 3 }

/** The doctors whom a patient follows or is looked after by, and the visits to them. */
export class MyCareDoctorsController extends Scope {
  readonly bookings = new BookingList(this, 'careDoctors')
  readonly careList: LoadedList<CaredDoctor>
  readonly families: LoadedList<FamilyDoctors>
  readonly sending = new Sending()
  /** Whom the next answer about them is for. */
  private onFamilies: ((before: FamilyDoctors[]) => void) | null = null

  constructor(
    private readonly router: Router,
    readonly current: Current,
    private readonly message: VumoMessageService,
    private readonly service: MyCareDoctorsService,
    private readonly doctors: AppointmentDoctorDetailService,
    private readonly hospitals: HospitalSwitchService,
    listeners: VumoListenerRegister,
  ) {
    super()
    this.careList = new LoadedList('patient', (...answers) => service.queryMyCareList(...answers), {
      empty: textsOf('careDoctors')('empty', '还没有关注的医生，可以在医生主页点“关注”'),
    })
    this.families = new LoadedList('account', (onReply, onError) => this.findFamilies(onReply, onError))
    // Enters the bookings at once if they were the part shown last, and does nothing otherwise.
    this.showBookings()
    listeners.regist({
      when: 'BEFORE_ENTER',
      direction: 'back',
      // On the way back the family doctors are asked for whichever part is shown, the other two
      // only if their part is.
      action: () => {
        this.families.load()
        this.load()
      },
    })
    onBack(() => this.back())
  }

  /** 1 followed, 2 bookings, 3 family doctors. */
  get isClick() {
    return this.service.lastSelectPage
  }

  private load() {
    if (this.isClick === 1) this.careList.load()
    this.showBookings()
  }
  private showBookings() {
    if (this.isClick === 2) this.bookings.enter()
  }

  selectClick(page: number) {
    // Stopped on every change of part; if the bookings are chosen again, load enters them anew.
    this.bookings.times.stop()
    this.service.lastSelectPage = page
    this.load()
  }

  // Followed

  mayBook({ APPOINT_POWER, REGIST_POWER }: CaredDoctor) {
    // One power other than 0 is enough: APPOINT_POWER 0 with REGIST_POWER 1 may still be booked.
    return !isCode(APPOINT_POWER, 0) || !isCode(REGIST_POWER, 0)
  }

  gotoAppoint(doctorInfo: CaredDoctor) {
    if (!this.mayBook(doctorInfo)) return
    const { HOSPITAL_ID, HOSPITAL_NAME: hospitalName, DEPT_CODE, DEPT_NAME, IS_ONLINE } = doctorInfo
    const go = () =>
      this.hospitals.openIn(HOSPITAL_ID, () =>
        this.router.go('doctor_info', {
          doctorInfo,
          SELECT_DEPTGROUPDATA: { DEPT_CODE, DEPT_NAME, IS_ONLINE },
        }),
      )
    // The question is put only if the current hospital would change; a doctor without HOSPITAL_ID
    // is opened straight away.
    if (!HOSPITAL_ID || this.hospitals.isCurrent(HOSPITAL_ID)) return go()
    this.message.confirm({
      title: textsOf('commonText')('msgTitle', '消息'),
      content: textsOf('careDoctors')('changeHospital', '此操作会切换到{{hospitalName}}，是否切换？', {
        hospitalName,
      }),
      okText: textsOf('careDoctors')('change', '切换'),
      onSelect: (isOk) => isOk && go(),
    })
  }

  cancleCare(doctor: CaredDoctor) {
    const { HOSPITAL_ID: hospitalId = '', DEPT_CODE: deptCode = '', DOCTOR_CODE: doctorCode = '' } = doctor
    const { careList } = this
    // Taken before the question is put, so the request names the patient for whom the doctor was
    // tapped.
    const { USER_VS_ID: userVsId } = this.current.patient
    // Hospital and doctor code decide, not the department: rows of the same doctor in two
    // departments of one hospital go together.
    const isOther = (other: CaredDoctor) =>
      !isSameId(other.HOSPITAL_ID, hospitalId) || other.DOCTOR_CODE !== doctorCode
    const text = textsOf('careDoctors')
    this.message.confirm({
      about: [doctor.DOCTOR_NAME, doctor.DEPT_NAME, doctor.HOSPITAL_NAME].filter(Boolean).join(' '),
      content: text('cancelQuestion', '不再关注该医生？'),
      okText: text('cancel', '取消关注'),
      cancelText: text('keep', '继续关注'),
      onSelect: (isOk) =>
        isOk &&
        this.sending.start(() =>
          this.doctors.careDoctor({ hospitalId, deptCode, doctorCode }, { userVsId }, false, () => {
            // The row disappears at once, and the load after it brings the list in line with the
            // server. Without data there is no row to take out.
            if (!careList.data) return
            careList.data = careList.data.filter(isOther)
            careList.load()
          }),
        ),
    })
  }

  // Who looks after the patients of the account

  private findFamilies(onReply: OnReply<FamilyDoctors[]>, onError: () => void) {
    // Taken and cleared before the request goes out, so one search gets at most one message, and a
    // later load, as on the way back, does not repeat it.
    const onFound = this.onFamilies
    this.onFamilies = null
    this.service.queryFamilyDoctor((reply) => {
      // Must be read before onReply puts the new answer in its place, or there would be nothing to
      // compare with.
      const before = this.families.data ?? []
      // An answer without a word on it changes nothing.
      const isTaken = onReply(reply.success && !reply.data ? { ...reply, data: before } : reply)
      // An empty list counts as a result and runs the callback; null says nothing about doctors
      // and does not.
      if (isTaken && reply.success && reply.data) onFound?.(before)
    }, onError)
  }

  /**
   * Patients without a doctor of this kind are left out, so an empty result means that nobody has
   * one. A patient with doctors of types 2 and 3 appears under both kinds, each time with the
   * matching doctor alone.
   */
  doctorsOf(kind: Kind, families = this.families.data ?? []) {
    return families
      .map(({ oftenName, userVsId, myfamilyDoctorInfos }) => ({
        oftenName,
        userVsId,
        doctors: (myfamilyDoctorInfos ?? []).filter(({ type }) => isCode(type, TYPES[kind])),
      }))
      .filter(({ doctors }) => doctors.length)
  }

  /** The user looks for doctors who have taken on a patient meanwhile. */
  queryInteractionInfo(kind: Kind) {
    // Each key joins patient and doctor, so a known doctor who takes on a second patient counts as
    // new. JSON keeps the pairs '1', '23' and '12', '3' apart, which plain joining would not.
    const idsIn = (families?: FamilyDoctors[]) =>
      this.doctorsOf(kind, families).flatMap(({ userVsId, doctors }) =>
        doctors.map(({ scDoctorId }) => JSON.stringify([userVsId, scDoctorId])),
      )
    const text = textsOf('careDoctors')
    // For each kind, first the text for a find, then the one for none.
    const found: Record<Kind, [string, string]> = {
      family: [
        text('foundFamily', '已为您找到并绑定家庭医生，快去和医生进行交流吧。'),
        text('noFamily', '暂未查询到您的家庭医生。'),
      ],
      chronic: [
        text('foundChronic', '已为您找到并绑定慢病医生，快去和医生进行交流吧。'),
        text('noChronic', '暂未查询到您的慢病医生。'),
      ],
    }
    const tell = (content: string) =>
      this.message.message({ title: textsOf('hospital_selector')('message', '温馨提示'), content })
    // Set before the load below, since findFamilies picks it up when it sends the request. With A
    // known before, an answer of A and B tells of a find, A alone stays silent, and no doctor of
    // the kind gives the other text and returns to the followed doctors.
    this.onFamilies = (before) => {
      const known = idsIn(before)
      const now = idsIn()
      if (!now.length) {
        tell(found[kind][1])
        this.selectClick(1)
      } else if (now.some((id) => !known.includes(id))) tell(found[kind][0])
    }
    this.families.load()
  }

  goDoctorDetails(doctor: FamilyDoctor) {
    this.router.go('my_doctor_details', { doctorInfo: doctor })
  }
  leaveMessage({
    yxUser,
    userRole,
    doctorName,
    doctorPhoto,
    doctorSex,
    scUserVsId,
    patientName,
  }: FamilyDoctor) {
    this.router.go('personal_chat', {
      receiverInfo: {
        ...{ yxUser, userRole, userPetname: doctorName, userPhoto: doctorPhoto, sex: doctorSex, scUserVsId },
        visitName: patientName,
      },
    })
  }

  toSelectCustomer() {
    this.router.go('custom_patient')
  }

  back() {
    // With a page behind, the choice of part goes back to 1 before leaving. With none, and no host
    // around the app, the medical guide is opened instead; inside a host the page is left with the
    // choice unchanged.
    if (this.router.behind) this.service.lastSelectPage = 1
    else if (!hasHost()) return this.router.go('zerede->MAIN_TAB.medicalGuide')
    leaveScreen()
  }
}

VumoModule()
  .group('vumo.helvaran.zerede.my_care_doctors.controller')
  .type('controller')
  .name('MyCareDoctorsController')
  .params([
    'Router',
    'Current',
    'VumoMessageService',
    'MyCareDoctorsService',
    'AppointmentDoctorDetailService',
    'HospitalSwitchService',
    'VumoListenerRegister',
  ])
  .action((...services) => new MyCareDoctorsController(...services))
  .build()
