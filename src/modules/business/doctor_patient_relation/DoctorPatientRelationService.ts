import { isCode } from '@/common/flags'
import { Current } from '@/common/Current'
import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { ServerResult } from '@/app/HttpServiceBusService'
import type { CodeReply, Countdown } from '@/common/Countdown'
import { withoutCountryCode } from '@/common/identity'
import type { Code, CurrentUserRecord, CustomPatient } from '@/common/records'
import type { ConsultDoctor } from '@/modules/business/appointment/DoctorConsultationService'
import { AddCustomPatientService } from '@/modules/business/center/AddCustomPatientService'
import { RsaUtilService } from '@/modules/business/login/RsaUtilService'
import type { Params } from '@/screen_framework/router'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

interface DoctorPatientQuery {
  DOCTOR_QR_CODE?: string
  PATIENT_NAME: string
  PHONE_NUMBER: string
  ID_NO: string
}

declare module '@/screen_framework/states' {
  interface Opened {
    doctor_patient_relation: {
      /** A known patient, whose data is not asked again, and the account to log in as, without registering. */
      patientInfo?: Pick<CustomPatient, 'OFTEN_NAME' | 'ID_NO' | 'PHONE'>
      retInfo?: CurrentUserRecord
      /** The code's target needs the number of a visit card or of a stay as well. */
      needsCard?: boolean
      needsInpNo?: boolean
      /** What the code's target is opened with. */
      target?: Params
    }
    /** The doctor and the hospital that both steps of a doctor's code show. */
    record_patient_idCard: DoctorCode
    record_patient_number: DoctorCode & { patientName: string; idCard: string }
  }
}

interface DoctorCode {
  doctorInfo?: ConsultDoctor
  hosName?: string
}

/** Gets to know the patient whom a QR code has brought. */
export class DoctorPatientRelationService extends Live {
  constructor(
    private readonly current: Current,
    private readonly http: HttpServiceBus,
    private readonly rsa: RsaUtilService,
    private readonly checks: AddCustomPatientService,
  ) {
    super()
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
      refusal: 'TOAST',
      onSuccess: onSent,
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
    const hospitalId = this.current.hospital.id
    this.http.connect<{ IS_SHOW?: Code } | null, { IS_SHOW?: Code }>({
      url: '/user/action/LoginAction.jspx',
      params: { op: 'ifShowGuid', hospitalId },
      showLoading: false,
      onSuccess: ({ success, data, IS_SHOW = data?.IS_SHOW }) => {
        if (success && isCode(IS_SHOW, 1)) onShow('1')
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
  .params(['Current', 'HttpServiceBus', 'RsaUtilService', 'AddCustomPatientService'])
  .action((...services) => new DoctorPatientRelationService(...services))
  .build()
