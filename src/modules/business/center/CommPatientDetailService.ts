import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { ServerResult } from '@/app/HttpServiceBusService'
import { type Picture, PictureService } from '@/common/PictureService'
import type { Code, CustomPatient } from '@/common/records'
import type { Router } from '@/screen_framework/router'
import { Live } from '@/screen_framework/scope'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { InsuranceCard } from './BindMSCardService'
import type { ExpandReply } from './ExpandInfo'

const PATIENTS = '/center/action/CustomPatientAction.jspx'

/** What the server says of a patient beside the list. */
export interface PatientDetail extends ExpandReply {
  PATIENT_INFO?: CustomPatient
  /** 1: name and ID number are fixed. */
  CHANGE_FLAG?: Code
  /** The card used at the current hospital. */
  CARD_NO?: string
  CARD_SHOW?: string
}

interface SavedPatient {
  /** Set and not "false": the patient must be authenticated; `msg` asks for it. */
  needAuth?: unknown
  flag?: Code
  msg?: string
}

declare module '@/screen_framework/states' {
  interface Opened {
    comm_patient_detail: {
      /** As the server has the patient; without one it is the current patient. */
      item?: CustomPatient
      /** Goes on after saving, in place of going back. */
      onSaved?: () => void
    }
  }
}

/** Corrects the data of the account's patients. */
export class CommPatientDetailService extends Live {
  constructor(
    private readonly http: HttpServiceBus,
    private readonly message: VumoMessageService,
    private readonly i18n: VumoI18nService,
    private readonly router: Router,
    private readonly pictures: PictureService,
  ) {
    super()
  }

  /** Has a patient's data completed, from wherever in the app. */
  editPatient(patient: CustomPatient) {
    this.router.go('comm_patient_detail', { item: { ...patient } })
  }

  /** `postdata` and `expandInfo` are JSON texts; a refusal is shown here. */
  updateCustomPatient(
    postdata: string,
    hospitalId: string,
    expandInfo: string,
    onDone: (reply: ServerResult<SavedPatient | undefined>) => void,
  ) {
    this.http.connect<SavedPatient | undefined>({
      url: PATIENTS,
      params: { op: 'updateCustomPatient', postdata, hospitalID: hospitalId, expandInfo },
      refusal: 'TOAST',
      refusalText: this.i18n.get('comm_patient_detail.updateOften', '修改常用就诊者失败！'),
      onSuccess: onDone,
    })
  }

  queryBindCardNo(userVsId: string, onReply: (reply: ServerResult<PatientDetail | undefined>) => void) {
    this.http.connect<PatientDetail | undefined>({
      url: PATIENTS,
      params: { op: 'queryBindCardNo', userVsId },
      showLoading: false,
      onSuccess: onReply,
    })
  }

  /** Asks for a patient's medical-insurance card at a hospital. */
  queryMedicalSecurityCardInfo(
    HOSPITAL_ID: string,
    { USER_VS_ID, OFTEN_NAME, ID_NO }: CustomPatient,
    onReply: (reply: ServerResult<InsuranceCard | undefined>) => void,
  ) {
    this.http.connect<InsuranceCard | undefined>({
      url: '/medicalSecurity/action/MedicalSecurityActionC.jspx',
      params: { op: 'queryMedicalSecurityCardInfo', HOSPITAL_ID, USER_VS_ID, OFTEN_NAME, ID_NO },
      showLoading: false,
      onSuccess: onReply,
    })
  }

  /** Sends a new picture of the patient; a failure is shown here. */
  uploadImage(userVsId: string, { address }: Picture, onDone: () => void, onSettled: () => void) {
    if (this.pictures.isFromMessagingApp)
      return this.uploadImageToWxServer(userVsId, address, onDone, onSettled)
    this.pictures.upload({
      url: `${PATIENTS.slice(1)}?loc=c&op=uploadPatientImage`,
      address,
      params: { userVsId },
      onReply: (reply) => {
        onSettled()
        if (reply?.success) onDone()
        else this.refuse('loadHearFalse', '上传头像失败请重试！')
      },
    })
  }

  private uploadImageToWxServer(
    userVsId: string,
    localId: string,
    onDone: () => void,
    onSettled: () => void,
  ) {
    const save = (serverId: string) =>
      this.http.connect({
        url: PATIENTS,
        params: { op: 'uploadPatientImageFromWx', userVsId, serverId },
        onSuccess: ({ success, message }) =>
          success ? onDone() : this.refuse('loadHearFalse', '上传头像失败请重试！', message),
        onSettled,
      })
    this.pictures.uploadToMessagingApp(localId, save, () => {
      onSettled()
      this.refuse('uploadPhotoFail', '上传照片信息失败，请稍后重试.')
    })
  }

  private refuse(key: string, text: string, message?: string) {
    this.message.refused({ message }, this.i18n.get(`comm_patient_detail.${key}`, text))
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    CommPatientDetailService: CommPatientDetailService
  }
}

VumoModule()
  .group('vumo.helvaran.center.comm_patient_detail.service')
  .type('service')
  .name('CommPatientDetailService')
  .params(['HttpServiceBus', 'VumoMessageService', 'VumoI18nService', 'Router', 'PictureService'])
  .action((...services) => new CommPatientDetailService(...services))
  .build()
