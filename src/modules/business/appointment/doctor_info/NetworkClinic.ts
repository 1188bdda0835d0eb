/*
 * Shows how the doctor stands for video visits and for medicine bought from afar, and leads the
 * patient into either. `load` fetches the patient's visits and the online doctors into one record,
 * `clinic`, which the other methods read. `visitDoctor` looks for an unfinished order first, then
 * for a reason to say no, and only then has `askForNumber` fetch the numbers. Both a new number
 * and an old order end in `toVisitDoctor`, which needs the loaded record.
 */
import { Current } from '@/common/Current'
import { isCode } from '@/common/flags'
import { LoadedRecord } from '@/common/LoadedRecord'
import type { HospitalInfo } from '@/common/records'
import { textsOf } from '@/common/text'
import { RegistConfirmService } from '@/modules/business/regist/RegistConfirmService'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { AppointmentDoctorInfoController } from '../AppointmentDoctorInfoController'
import { AppointmentDoctorDetailService, type DoctorVisits } from '../AppointmentDoctorDetailService'
import { AppointmentDoctorService, type OnSlots } from '../AppointmentDoctorService'
import type { ClinicDetail } from '../booking'
import { type OnlineDoctors, VideoInterrogationService } from '../VideoInterrogationService'
import { agreeTo } from './terms'
import { takesVideoCalls } from './video_calls'

type OnlineKind = 'VIDEO' | 'PURCHASE'

/**
 * `satisfies` makes the compiler demand a switch for each kind and check that it is a field of
 * `HospitalInfo`, while `as const` keeps the exact names for the lookup in `statusOf`.
 */
const SWITCHES = {
  VIDEO: 'is_video_inteergation_enable',
  PURCHASE: 'is_remote_purchase_enable',
} as const satisfies Record<OnlineKind, keyof HospitalInfo>

const doctorsFor = (kind: OnlineKind, { diagnosisList, prescriptionList }: OnlineDoctors) =>
  kind === 'VIDEO' ? diagnosisList : prescriptionList

/** The doctor in the hospital's network clinic: visits by video, and medicine from afar. */
export class NetworkClinic extends Scope {
  /** Absent until the patient looks at it. */
  clinic: LoadedRecord<{ visits: DoctorVisits; online: OnlineDoctors }> | null = null

  constructor(
    private readonly router: Router,
    private readonly current: Current,
    private readonly message: VumoMessageService,
    private readonly details: AppointmentDoctorDetailService,
    private readonly network: VideoInterrogationService,
    private readonly doctors: AppointmentDoctorService,
    private readonly registrations: RegistConfirmService,
  ) {
    super()
  }

  private get screen() {
    return this.$parent as AppointmentDoctorInfoController
  }

  load() {
    // The record is made once; later calls leave it to `loadOther`.
    if (this.clinic) return this.clinic.loadOther()
    this.clinic = new LoadedRecord('patient', (onReply) => {
      // Read inside the callback, so each load takes the page and the patient of that moment. The
      // second request waits for the first, and `onReply` comes after both, so the data has both
      // parts or isn't there.
      const { pageData, key } = this.screen
      const { user, patient } = this.current
      const person = { USER_ID: user.USER_ID, USER_VS_ID: patient.USER_VS_ID }
      // An order that is not finished decides what the rest means.
      this.details.judgeRegist({ ...pageData, IS_ONLINE: '1' }, person, (visits) =>
        this.network.queryDoctorData(key, patient.USER_VS_ID, (online) =>
          onReply({ success: true, data: { visits, online } }),
        ),
      )
    })
  }

  /** An order of the patient's that is not finished. */
  private get order() {
    const { visits } = this.clinic?.data ?? {}
    // Needs a chosen patient as well as `FLAG` 1; visits loaded without a patient never count as
    // an order.
    return this.current.patient.USER_VS_ID && isCode(visits?.FLAG, 1) ? visits : undefined
  }

  /** How the doctor stands; `message` says why nobody can come now. */
  statusOf(kind: OnlineKind) {
    const text = textsOf('doctor_info')
    // Tested before the loaded data, so a service that the hospital hasn't opened says so even
    // while nothing has been loaded.
    if (!isCode(this.current.hospital[SWITCHES[kind]], 1))
      return { statusName: text('notOpened', '未开通'), message: text('notOpenedTips', '该功能暂未开通') }
    const { online } = this.clinic?.data ?? {}
    // With an open order the doctor's state doesn't matter, and before the answer it isn't known,
    // so both texts stay empty.
    if (this.order || !online) return { statusName: '', message: '' }
    const [doctor] = doctorsFor(kind, online)
    const isFull = text('onlineFull', '医生的接诊名额已满')
    // `String` makes 1 and '1' alike: both mean full for today. No doctor gives undefined and a
    // missing status gives '', and both end in the default branch.
    switch (doctor && String(doctor.NETWORK_STATUS ?? '')) {
      case '0':
        return { statusName: text('online', '正在问诊中'), message: '' }
      case '1':
        return { statusName: `当天${kind === 'VIDEO' ? '问诊' : '服务'}人数已满`, message: isFull }
      case '2':
        return { statusName: text('onlineStopped', '网络停诊'), message: isFull }
      default:
        return {
          statusName: text('noOnline', '暂无网络排班'),
          message: text('noOnlineTips', '当前医生暂无排班'),
        }
    }
  }

  visitDoctor(kind: OnlineKind) {
    const { order } = this
    const { message: content } = this.statusOf(kind)
    // The order goes before the reason, so the patient still gets to a visit that has begun when
    // the service is closed or full.
    if (order) {
      this.message.confirm({
        title: textsOf('commonText')('warmTipMsg', '温馨提示'),
        content: '您当前有未完成的网络订单，查看订单详情？',
        okText: '是',
        cancelText: '否',
        onSelect: (isOk) =>
          isOk && this.toVisitDoctor(isCode(order.ONLINE_BUSINESS_TYPE, 0) ? 'VIDEO' : 'PURCHASE'),
      })
    } else if (content) this.message.broadcast({ content })
    else this.askForNumber(kind)
  }

  private askForNumber(kind: OnlineKind) {
    // Only video depends on what the device can do; a purchase goes on without this test.
    if (kind === 'VIDEO' && !takesVideoCalls())
      return this.message.broadcast({ content: '暂不支持，请使用岚禾诊APP申请视频问诊' })
    const [doctor] = doctorsFor(kind, this.clinic!.data!.online)
    // The first schedule of the first doctor is the one meant, here and in `toVisitDoctor`. No
    // doctor, no list and an empty list all end in the same message.
    const schedule = doctor?.DOCTOR_SCHEDULE_LIST?.[0]
    const noNumber = textsOf('doctor_info')('noOnlineNumber', '暂无号源')
    if (!schedule) return this.message.broadcast({ content: noNumber })

    // `BUSSINESS_TYPE` 0 means the appointment service; anything else goes to registration, which
    // alone reports its failures and asks for consent to the terms.
    const isAppointment = isCode(schedule.BUSSINESS_TYPE, 0)
    const { hospitalId } = this.screen.key
    const request = {
      ...{ hospitalId, deptCode: doctor.DEPT_CODE, doctorCode: doctor.DOCTOR_CODE },
      ...{ schedule, IS_ONLINE: '1' },
    }
    const take: OnSlots = (reply) => {
      const detail = reply.data ?? {}
      if (!reply.success) {
        if (!isAppointment) this.registrations.registerGetHisFailure()
        // A refusal has to be handled before the rows are looked at, or it would be announced as
        // no number being left and its own reason lost.
        this.message.refused(reply)
      } else if (!detail.rows?.length) this.message.broadcast({ content: noNumber })
      else if (isAppointment) this.toVisitDoctor(kind, detail)
      else agreeTo(this.screen.pageData.NETWORK_REGIST_NOTIFICATION, () => this.toVisitDoctor(kind, detail))
    }
    if (isAppointment) this.doctors.queryAppointSource(request, take)
    else this.registrations.queryClinicData(request, take)
  }

  /** Without a number: the visit that has begun. */
  private toVisitDoctor(kind: OnlineKind, CLINIC_DETAIL?: ClinicDetail) {
    // The data is there for both callers: an order is read out of it, and `askForNumber` has
    // already used its doctors.
    const { visits, online } = this.clinic!.data!
    const { booking } = this.screen
    const state = kind === 'VIDEO' ? 'video_interrogation' : 'purchase_medince'
    // A missing detail is the sign for an order that is to be continued; the screen then gets only
    // the order's id and the hospital, and no slot data.
    if (!CLINIC_DETAIL)
      return void this.router.go(state, {
        REG_ID: this.order?.REG_ID,
        HOSPITAL_ID: booking.doctorInfo.HOSPITAL_ID,
      })
    const [doctor] = doctorsFor(kind, online)
    // The fields after the spread win, so the online schedule replaces any `selSchedule` that the
    // page's booking already has.
    this.router.go(state, {
      ...booking,
      selSchedule: doctor.DOCTOR_SCHEDULE_LIST![0],
      CLINIC_DETAIL,
      netHosRegistFeeType: visits.NET_HOS_REGIST_FEE_TYPE,
    })
  }
}

VumoModule()
  .group('vumo.helvaran.appointment.doctor_info.network_clinic')
  .type('controller')
  .name('NetworkClinic')
  .params([
    'Router',
    'Current',
    'VumoMessageService',
    'AppointmentDoctorDetailService',
    'VideoInterrogationService',
    'AppointmentDoctorService',
    'RegistConfirmService',
  ])
  .action((...services) => new NetworkClinic(...services))
  .build()
