import { CacheServiceBus } from '@/app/CacheServiceBus'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { HttpServiceBus } from '@/app/HttpServiceBus'
import { whileHere } from '@/common/navigation'
import { login } from '@/modules/business/login/late_login'
import type { Router } from '@/screen_framework/router'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** The doctor's account for instant messages. */
interface ChatAccount {
  yxUser?: string
  doctorPhoto?: string
  doctorSex?: string
}

/** The server side of a reminder to take medicines. */
export class MedicationPushService {
  constructor(
    private readonly http: HttpServiceBus,
    private readonly caches: CacheServiceBus,
    private readonly router: Router,
  ) {}

  /** The patient has seen what to take. */
  updateReadFlag(medicineList?: string) {
    if (!medicineList) return
    this.http.connect({
      url: 'messageCenter/action/MessageCenterActionC.jspx',
      params: { op: 'updateMedicineRemindReadFlag', medicineList },
      showLoading: false,
    })
  }

  chatWithDoctor(doctorName: string) {
    this.http.connect<ChatAccount | null>({
      url: 'third:forApp/doctor/get/yxAccount',
      params: { doctorName, type: 3 },
      refusal: 'TOAST',
      onSuccess: whileHere(({ data }) => {
        const { USER_ACT_INFO } = CACHE_CONSTANTS.STORAGE_CACHE
        const profile = this.caches.getStorageCache().get<{ scUserId?: string }>(USER_ACT_INFO)
        if (!profile) login((service) => service.getIMLoginInfo())
        this.router.go('personal_chat', {
          receiverInfo: {
            yxUser: data?.yxUser,
            userRole: 2,
            userPetname: doctorName,
            userPhoto: data?.doctorPhoto,
            sex: data?.doctorSex,
            scUserId: profile?.scUserId,
          },
        })
      }),
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    MedicationPushService: MedicationPushService
  }
}

VumoModule()
  .group('vumo.helvaran.patients_group.medication_push.service')
  .type('service')
  .name('MedicationPushService')
  .params(['HttpServiceBus', 'CacheServiceBus', 'Router'])
  .action((...services) => new MedicationPushService(...services))
  .build()
