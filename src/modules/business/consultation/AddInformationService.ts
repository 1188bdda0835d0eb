import { Current } from '@/common/Current'
import { HttpServiceBus } from '@/app/HttpServiceBus'
import { cardInUse, cardsOf } from '@/common/cards'
import { isSameId } from '@/common/flags'
import type { CardInfo, Code, CustomPatient } from '@/common/records'
import { type Picture, PictureService } from '@/common/PictureService'
import { textsOf } from '@/common/text'
import { Live } from '@/screen_framework/scope'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { AppointmentDoctorService } from '../appointment/AppointmentDoctorService'
import { CustomPatientService } from '../center/CustomPatientService'
import { costOf } from './consult_order'
import { type ConsultPrices, priceFor } from './consult_price'

/** The consultation being ordered. */
export interface ConsultParam extends ConsultPrices {
  hospitalId?: string
  deptCode?: string
  doctorCode?: string
  /** The doctor knows the patient. */
  isRegular?: boolean
  /** The doctor takes nobody else. */
  isForKnown?: boolean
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
      /** Whom the price is for; absent when it was told before there was a patient. */
      USER_VS_ID?: string
      /** The number of that patient at the hospital, or an empty text. */
      patientId: string
    }
  }
}

type OnReminder = (reminder?: string) => void

/** What the patient writes. */
export interface Illness {
  name: string
  description: string
  history: string
}

interface NewOrder {
  consultParam: ConsultParam
  illness: Illness
  patient: CustomPatient
  patientId: string
  /** Another doctor may take it. */
  isShared: boolean
  /** Under which its pictures were sent. */
  sequenceNo: string
}
interface WrittenOrder {
  scConsultId: Code
  /** By which it is paid. */
  hvOrderNo?: string
}

/** What a consultation costs whom, and how it is ordered. */
export class AddInformationService extends Live {
  constructor(
    private readonly current: Current,
    private readonly message: VumoMessageService,
    private readonly doctors: AppointmentDoctorService,
    private readonly patients: CustomPatientService,
    private readonly http: HttpServiceBus,
    private readonly pictures: PictureService,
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

  /** Ends with false when one could not be sent, which the user has read, or when they are not wanted any more. */
  submitPictures(pictures: Picture[], sequenceNo: string, isWanted: () => boolean) {
    const weChatFlag = this.pictures.isFromMessagingApp
    const request = { url: 'third:pay_consult/order/image/upload', params: { sequenceNo, weChatFlag } }
    return this.pictures.uploadAll(pictures, () => request, isWanted)
  }

  /** Nothing: the answer got lost, and nobody knows whether there is an order. */
  submit(order: NewOrder) {
    const { consultParam, illness, patient, patientId, isShared, sequenceNo } = order
    const { hospitalId, deptCode, doctorCode, consultType, isRegular } = consultParam
    const payAmount = priceFor(consultParam)
    return this.http.request<WrittenOrder | null>({
      url: 'third:pay_consult/order/write',
      params: {
        diseaseName: illness.name,
        diseaseDescription: illness.description,
        diseaseHistory: illness.history,
        hospitalId,
        deptCode,
        doctorCode,
        userVsId: patient.USER_VS_ID,
        contactPhone: this.current.user.PHONE_NUMBER,
        consultType,
        free: payAmount === 0,
        isRegular,
        sequenceNo,
        payAmount,
        isShare: isShared ? '1' : '0',
        patientId,
        patientPosition: '',
      },
    })
  }

  /** The cards of now are those of the current hospital: another one knows the patient by another number. */
  numberAt(hospitalId: string | undefined, { PATIENT_ID = '' }: CardInfo) {
    return isSameId(this.current.hospital.id, hospitalId) ? PATIENT_ID : ''
  }

  refuseStranger() {
    this.message.message({
      title: textsOf('commonText')('warmTipMsg', '温馨提示'),
      content: '医生仅对复诊患者提供咨询服务。',
    })
  }

  /**
   * Before another patient becomes the current one: tells of a price that changes with it. Not called back when
   * the user keeps the patient for that, or the doctor does not take the other one; `onAgreed` gets what the
   * consultation becomes with the new one.
   */
  confirmPrice(
    consultParam: ConsultParam,
    patient: CustomPatient,
    onAgreed: (consultParam: ConsultParam) => void,
  ) {
    if (this.patients.isCurrent(patient.USER_VS_ID)) return onAgreed(consultParam)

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
      patientId: this.numberAt(hospitalId, cardInUse(cardsOf(patient))),
    }
    this.doctors.queryIsSecondVisit(request, ({ isSecondVisit }) => {
      const isRegular = !!isSecondVisit
      if (!isRegular && consultParam.isForKnown) return this.refuseStranger()
      const changed = { ...consultParam, isRegular }
      const [before, after] = [consultParam, changed].map((one) => costOf({ payAmount: priceFor(one) }))
      if (before === after) return onAgreed(changed)
      this.message.confirm({
        about: `${patient.OFTEN_NAME ?? ''} · ${after}`,
        content: isRegular
          ? '该就诊者是医生名下的复诊患者，完成切换可以享受优惠的咨询价格。'
          : '该就诊者非复诊患者，切换就诊者将无法享受优惠的价格。',
        okText: '切换',
        onSelect: (isOk) => isOk && onAgreed(changed),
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
    'PictureService',
  ])
  .action((...services) => new AddInformationService(...services))
  .build()
