import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { HttpServiceBus } from '@/app/HttpServiceBus'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** What happened to doctors' posts since the user last looked. */
export interface NewStatus {
  momentsSum?: number
  commentAndReplyRecords?: unknown[]
}

/** Doctors' posts and consultations. */
export class ConsultDoctorMainService extends Live {
  constructor(
    private readonly http: HttpServiceBus,
    private readonly caches: CacheServiceBus,
  ) {
    super()
  }

  getNewStatus(onStatus: (status: NewStatus) => void) {
    const { scUserId } = this
    const key = `${scUserId}startDate`
    const startDate = localStorage.getItem(key) ?? String(Date.now())
    this.http.connect<NewStatus | undefined>({
      url: 'third:doctor_dynamics/getNewStatus',
      params: { startDate, endDate: Date.now(), scUserId },
      showLoading: false,
      onSuccess: ({ data }) => {
        // Somebody else may have logged in meanwhile.
        if (!data || scUserId !== this.scUserId) return
        if (!localStorage.getItem(key)) localStorage.setItem(key, startDate)
        onStatus(data)
      },
    })
  }

  /** The user looks at the posts now. */
  markSeen() {
    localStorage.setItem(`${this.scUserId}startDate`, String(Date.now()))
  }

  private get scUserId() {
    const { USER_ACT_INFO } = CACHE_CONSTANTS.STORAGE_CACHE
    return this.caches.getStorageCache().get<{ scUserId: string }>(USER_ACT_INFO)?.scUserId
  }
}

declare module '@/screen_framework/states' {
  interface Opened {
    new_actions: { actions: NewStatus }
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    ConsultDoctorMainService: ConsultDoctorMainService
  }
}

VumoModule()
  .group('vumo.helvaran.consultation.consult_doctor_main.service')
  .type('service')
  .name('ConsultDoctorMainService')
  .params(['HttpServiceBus', 'CacheServiceBus'])
  .action((...services) => new ConsultDoctorMainService(...services))
  .build()
