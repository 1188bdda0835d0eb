import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { HttpServiceBus, isSilent, isYes } from '@/app/HttpServiceBus'
import { type Picture, PictureService } from '@/common/PictureService'
import type { Code } from '@/common/records'
import { textsOf } from '@/common/text'
import { UnansweredService } from '@/common/UnansweredService'
import { login } from '@/modules/business/login/late_login'
import type { Receiver } from '@/modules/business/patients_group/chat/PersonalChatController'
import type { Router } from '@/screen_framework/router'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { opVersion } from '../../patient_recharge/PatientRechargeService'
import type { DoctorKey } from '../DoctorConsultationService'
import type { OnlineClinicDetail } from './online_visit'

const PRESCRIPTIONS = 'appoint/action/OnlinePrescriptionActionC.jspx'

/** What a patient asks a doctor for; the texts as `sentText` makes them. */
export interface PurchaseApplication {
  REG_ID: string
  HOSPITAL_ID?: Code
  /** Under which its pictures were sent. */
  IMG_SEQUENCE_NO: string
  CONDITION_DESCRIPTION: string
  DRUG_LIST: string
  EXAM_TEST_ITEMS: string
}

/** The doctor's account for instant messages. */
interface ChatAccount {
  yxUser?: string
  doctorName?: string
  doctorPhoto?: string
  doctorSex?: string
}
interface DoctorQuery extends DoctorKey {
  doctorName?: string
  /** 1: asked by the codes of an online visit, 3: by the name. */
  type?: 1 | 3
}

/** Medicine and examinations from afar. */
export class PurchaseMedinceService {
  constructor(
    private readonly http: HttpServiceBus,
    private readonly pictures: PictureService,
    private readonly message: VumoMessageService,
    private readonly caches: CacheServiceBus,
    private readonly router: Router,
    private readonly unanswered: UnansweredService,
  ) {}

  /** Ends with false when one could not be sent, which the user has read, or when they are not wanted any more. */
  uploadPictures(
    pictures: Picture[],
    { IMG_SEQUENCE_NO, HOSPITAL_ID }: Pick<PurchaseApplication, 'IMG_SEQUENCE_NO' | 'HOSPITAL_ID'>,
    isWanted: () => boolean,
  ) {
    const requestOf = (index: number) => ({
      url: `${PRESCRIPTIONS}?loc=c&op=uploadPictureActionC`,
      params: { IMG_SEQUENCE_NO, HOSPITAL_ID, INDEX: index + 1, opVersion },
    })
    return this.pictures.uploadAll(pictures, requestOf, isWanted)
  }

  /** Whether the hospital has it now; the user has read why not. */
  async confirmPurchaseInfo({ HOSPITAL_ID, ...application }: PurchaseApplication) {
    const { REG_ID } = application
    const visit = { HOSPITAL_ID, REG_ID }
    const { reply, found } = await this.unanswered.send(['application', HOSPITAL_ID, REG_ID], visit, {
      send: async () => {
        const reply = await this.http.request({
          url: PRESCRIPTIONS,
          params: { op: 'submitActionC', ...application },
        })
        return isSilent(reply) ? null : reply
      },
      look: (visit) => this.findApplication(visit),
    })
    if (isYes(reply) || found) return true
    // Who has applied from another device is refused here.
    if (reply && (await this.findApplication(visit))) return true
    const text = textsOf('purchase_medince')
    const lost =
      found === null
        ? text('notSent', '申请没有提交成功，请再试一次')
        : text('unknown', '网络不稳定，还不知道申请是否已提交，请稍后再试')
    this.message.refused(reply, reply ? undefined : lost)
    return false
  }
  private async findApplication(visit: Pick<PurchaseApplication, 'HOSPITAL_ID' | 'REG_ID'>) {
    const record = await this.http.request<OnlineClinicDetail | null>({
      url: PRESCRIPTIONS,
      params: { op: 'getOnlineRecordDetailActionC', ...visit },
    })
    if (!isYes(record) || !record.data) return undefined
    return record.data.CONDITION_DESCRIPTION ? true : null
  }

  /** The doctor has got the message about the application. */
  updateBusinessStatus(REG_ID: string) {
    this.http.connect({
      url: PRESCRIPTIONS,
      params: { op: 'updateBusinessStatusActionC', REG_ID },
      showLoading: false,
    })
  }

  /** Opens the chat with a doctor; `receiver` says what is known already. */
  chatWithDoctor({ hospitalId, deptCode, doctorCode, type, doctorName }: DoctorQuery, receiver?: Receiver) {
    this.http.connect<ChatAccount | null>({
      url: 'third:forApp/doctor/get/yxAccount',
      params: { hospitalId, deptCode, doctorCode, type, doctorName },
      refusal: 'TOAST',
      onSuccess: ({ data }) => {
        if (!data?.yxUser) return this.message.refused(null)
        const { USER_ACT_INFO } = CACHE_CONSTANTS.STORAGE_CACHE
        const profile = this.caches.getStorageCache().get<{ scUserId?: string }>(USER_ACT_INFO)
        if (!profile) login((service) => service.getIMLoginInfo())
        this.router.go('personal_chat', {
          receiverInfo: {
            yxUser: data.yxUser,
            userRole: 2,
            userPetname: doctorName ?? data.doctorName,
            userPhoto: data.doctorPhoto,
            sex: data.doctorSex,
            scUserId: profile?.scUserId,
            ...receiver,
          },
        })
      },
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    PurchaseMedinceService: PurchaseMedinceService
  }
}

VumoModule()
  .group('vumo.helvaran.appointment.purchase_medince.service')
  .type('service')
  .name('PurchaseMedinceService')
  .params([
    'HttpServiceBus',
    'PictureService',
    'VumoMessageService',
    'CacheServiceBus',
    'Router',
    'UnansweredService',
  ])
  .action((...services) => new PurchaseMedinceService(...services))
  .build()
