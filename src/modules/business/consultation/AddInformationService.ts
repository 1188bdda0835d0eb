import { Current } from '@/common/Current'
import { HttpServiceBus } from '@/app/HttpServiceBus'
import { cardInUse, cardsOf } from '@/common/cards'
import { EXPERIENCE_HOSPITAL, type Code, type CustomPatient } from '@/common/records'
import { Live } from '@/screen_framework/scope'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { AppointmentDoctorService } from '../appointment/AppointmentDoctorService'
import { CustomPatientService } from '../center/CustomPatientService'

/** The consultation being ordered. */
export interface ConsultParam {
  hospitalId?: string
  deptCode?: string
  doctorCode?: string
  /** Priced for a patient whom the doctor knows. */
  isRegular?: boolean
  /** The price for everybody else, and that for known patients. */
  beforeConsultAmount?: Code
  afterConsultAmount?: Code
  payAmount?: Code
  free?: boolean
  /** 1 by text, 2 by phone, 3 by video. */
  consultType?: 1 | 2 | 3
  doctorName?: string
  deptName?: string
  /** "1": the hospital has a network clinic. */
  isOnline?: string
  /** What the patient reads above the form. */
  reminder?: string
  isOpenShare?: Code
  shareReminder?: string
}

declare module '@/screen_framework/states' {
  interface Opened {
    add_information: {
      consultParam: ConsultParam
      /** The patient's number at the hospital, or an empty text. */
      patientId: string
    }
  }
}

type OnReminder = (reminder?: string) => void

/** What a consultation costs whom. */
export class AddInformationService extends Live {
  constructor(
    private readonly current: Current,
    private readonly message: VumoMessageService,
    private readonly doctors: AppointmentDoctorService,
    private readonly patients: CustomPatientService,
    private readonly http: HttpServiceBus,
  ) {
    super()
  }

  chooseImReminder(hospitalId: string | undefined, onReminder: OnReminder) {
    this.chooseReminder('im', hospitalId, onReminder)
  }
  choosePhoneReminder(hospitalId: string | undefined, onReminder: OnReminder) {
    this.chooseReminder('phone', hospitalId, onReminder)
  }
  chooseVideoReminder(hospitalId: string | undefined, onReminder: OnReminder) {
    this.chooseReminder('video', hospitalId, onReminder)
  }
  /** What a hospital tells those who ask a doctor; a refusal is shown here. */
  private chooseReminder(kind: string, hospitalId: string | undefined, onReminder: OnReminder) {
    this.http.connect<{ reminder?: string } | null>({
      url: `third:pay_consult/reminder/${kind}`,
      params: { hospitalId },
      refusal: 'TOAST',
      onSuccess: ({ data }) => onReminder(data?.reminder || undefined),
    })
  }

  /**
   * Before another patient becomes the current one: tells of a price that changes with it. Not called back when
   * the user keeps the patient for that; `onAgreed` gets what the consultation becomes with the new one.
   */
  confirmPrice(
    consultParam: ConsultParam,
    patient: CustomPatient,
    onAgreed: (consultParam: ConsultParam) => void,
  ) {
    const isTrial = this.current.hospital.id === EXPERIENCE_HOSPITAL
    if (isTrial || this.patients.isCurrent(patient.USER_VS_ID)) return onAgreed(consultParam)

    const { hospitalId, deptCode, doctorCode } = consultParam
    const request = {
      userId: patient.USER_ID,
      userVsId: patient.USER_VS_ID,
      hospitalId,
      patientName: patient.OFTEN_NAME,
      idCardNo: patient.ID_NO,
      phone: patient.PHONE,
      deptCode,
      doctorCode,
      patientId: cardInUse(cardsOf(patient)).PATIENT_ID ?? '',
    }
    this.doctors.queryIsSecondVisit(request, ({ isSecondVisit: isRegular }) => {
      if (isRegular === undefined || isRegular === !!consultParam.isRegular) return onAgreed(consultParam)
      const payAmount = isRegular ? consultParam.afterConsultAmount : consultParam.beforeConsultAmount
      this.message.confirm({
        content: isRegular
          ? '该就诊者是医生名下的复诊患者，完成切换可以享受优惠的咨询价格。'
          : '该就诊者非复诊患者，切换就诊者将无法享受优惠的价格。',
        okText: '切换',
        onSelect: (isOk) => isOk && onAgreed({ ...consultParam, isRegular, payAmount }),
      })
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    AddInformationService: AddInformationService
  }
}

VumoModule()
  .group('vumo.helvaran.consultation.add_information.service')
  .type('service')
  .name('AddInformationService')
  .params([
    'Current',
    'VumoMessageService',
    'AppointmentDoctorService',
    'CustomPatientService',
    'HttpServiceBus',
  ])
  .action((...services) => new AddInformationService(...services))
  .build()
