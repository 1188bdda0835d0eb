import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { ServerResult } from '@/app/HttpServiceBusService'
import type { CodeReply, Countdown } from '@/common/Countdown'
import { withoutCountryCode } from '@/common/identity'
import type { KeepsPerson } from '@/common/person'
import type { Code, CurrentUserRecord, CustomPatient, HospitalInfo } from '@/common/records'
import type { ConsultDoctor } from '@/modules/business/appointment/DoctorConsultationService'
import { AddCustomPatientService } from '@/modules/business/center/AddCustomPatientService'
import { RsaUtilService } from '@/modules/business/login/RsaUtilService'
import { Live } from '@/screen_framework/scope'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'

export interface DoctorPatientQuery {
  DOCTOR_QR_CODE?: string
  PATIENT_NAME: string
  PHONE_NUMBER: string
  ID_NO: string
}

/** What the QR code of a doctor or a hospital service hands to the pages that ask for the patient. */
export class DoctorPatientRelationService extends Live implements KeepsPerson {
  /** The doctor's QR code. */
  DOCTOR_UUID?: string
  doctorName?: string
  deptName?: string
  /** A known patient, whose data is not asked again. */
  patientInfo?: Pick<CustomPatient, 'OFTEN_NAME' | 'ID_NO' | 'PHONE'>
  /** The known account to log in as, without registering. */
  retInfo?: CurrentUserRecord
  /** 1: reports also need the card number. */
  reportAdditionalCard?: number
  /** 1: reports also need the inpatient number. */
  reportAdditionalInpNo?: number
  /** The outpatient payment also needs the card number. */
  paymentAdditionalCard?: boolean
  /** The deposit also needs the inpatient number. */
  paymentAdditionalInpNo?: boolean
  registType?: Code
  deptType?: Code
  /** The doctor and the hospital that both steps of a doctor's code show. */
  doctorInfo: ConsultDoctor = {}
  hosName = ''
  /** Who the patient is, from the first step. */
  patientName = ''
  idCard = ''

  constructor(
    private readonly http: HttpServiceBus,
    private readonly caches: CacheServiceBus,
    private readonly message: VumoMessageService,
    private readonly rsa: RsaUtilService,
    private readonly checks: AddCustomPatientService,
  ) {
    super()
  }

  forgetPerson() {
    this.patientInfo = this.retInfo = undefined
    this.patientName = this.idCard = ''
  }

  /** Tells the hospital whose patient the doctor gets. */
  getDoctorPatientInfo(query: DoctorPatientQuery, onReply: (reply: ServerResult) => void) {
    this.http.connect({
      url: 'appoint/action/DoctorPatientRelationActionC.jspx',
      params: {
        op: 'getDoctorPatientInfoActionC',
        ...query,
        PHONE_NUMBER: withoutCountryCode(query.PHONE_NUMBER),
      },
      onSuccess: onReply,
    })
  }

  sendCheckCode(
    phone: string,
    onSent: (reply: ServerResult<CodeReply | null>) => void,
    onSettled?: () => void,
  ) {
    this.http.connect<CodeReply | null>({
      url: '/user/action/DataValidationActionC.jspx',
      params: {
        op: 'sendRegCheckCodeActionC',
        messageType: 2,
        PHONE_NUMBER: this.rsa.getRsaResult(withoutCountryCode(phone)),
        modId: 10001,
        businessType: '1',
      },
      onSuccess: (reply) => (reply.success ? onSent(reply) : this.message.refused(reply)),
      onSettled,
    })
  }

  /** Sends a code to a phone that may get one; the countdown says when the next may be asked for. */
  askForCode(phone: string, countdown: Countdown) {
    if (!this.checks.validatePhoneNum(phone)) return
    countdown.lock()
    this.sendCheckCode(
      phone,
      ({ data }) => countdown.startForCode(data),
      () => countdown.release(),
    )
  }

  /** Calls back with "1" when the hospital wants to know who showed the patient the way. */
  isGuideShow(onShow: (isShown: '1') => void) {
    const { HOSPITAL_INFO } = CACHE_CONSTANTS.STORAGE_CACHE
    const hospitalId = this.caches.getStorageCache().get<HospitalInfo>(HOSPITAL_INFO)?.id ?? ''
    this.http.connect<{ IS_SHOW?: Code } | null, { IS_SHOW?: Code }>({
      url: '/user/action/LoginAction.jspx',
      params: { op: 'ifShowGuid', hospitalId },
      showLoading: false,
      onSuccess: ({ success, data, IS_SHOW = data?.IS_SHOW }) => {
        if (success && String(IS_SHOW) === '1') onShow('1')
      },
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    DoctorPatientRelationService: DoctorPatientRelationService
  }
}

VumoModule()
  .group('vumo.helvaran.doctor.patient.relation.service')
  .type('service')
  .name('DoctorPatientRelationService')
  .params([
    'HttpServiceBus',
    'CacheServiceBus',
    'VumoMessageService',
    'RsaUtilService',
    'AddCustomPatientService',
  ])
  .action((...services) => new DoctorPatientRelationService(...services))
  .build()
