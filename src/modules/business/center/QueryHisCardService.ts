import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import type { CacheServiceBus } from '@/app/CacheServiceBus'
import type { HttpServiceBus } from '@/app/HttpServiceBus'
import type { CurrentUserRecord, CustomPatient, HospitalInfo } from '@/common/records'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { CustomPatientService } from './CustomPatientService'

const CARDS = 'center/action/CustomPatientAction.jspx'
const { MEMORY_CACHE, STORAGE_CACHE } = CACHE_CONSTANTS

/** Makes the card of an order the patient's default card. */
export class QueryHisCardService extends Live {
  constructor(
    private readonly http: HttpServiceBus,
    private readonly caches: CacheServiceBus,
    private readonly patients: CustomPatientService,
  ) {
    super()
  }

  /** Fails silently: the order goes on with the card that it names. */
  updateCardByUserVsId(
    onDone: () => void,
    userVsId: string,
    cardNo: string,
    hospitalId: string,
    isQuiet = false,
  ) {
    this.http.connect({
      url: CARDS,
      params: { loc: 'c', op: 'updateCardByUserVsId', userVsId, cardNo, hospitalId },
      showLoading: !isQuiet,
      onSuccess: ({ success }) => success && this.refresh(userVsId, onDone),
    })
  }

  private refresh(userVsId: string, onDone: () => void) {
    const memory = this.caches.getMemoryCache()
    if (memory.get<CustomPatient>(MEMORY_CACHE.CURRENT_CUSTOM_PATIENT)?.USER_VS_ID !== userVsId) return
    const isStillAsked = this.patients.noteCurrent()
    this.http.connect<CustomPatient[] | undefined>({
      url: CARDS,
      params: {
        loc: 'c',
        op: 'selectedCustomPatient',
        userId: memory.get<CurrentUserRecord>(MEMORY_CACHE.CURRENT_USER_RECORD)?.USER_ID,
        hospitalId: this.caches.getStorageCache().get<HospitalInfo>(STORAGE_CACHE.HOSPITAL_INFO)?.id,
      },
      showLoading: false,
      onSuccess: ({ success, data }) => {
        if (!success || !data?.length || !isStillAsked()) return
        this.patients.makeCurrent(data[0])
        onDone()
      },
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    QueryHisCardService: QueryHisCardService
  }
}

VumoModule()
  .group('vumo.helvaran.center.query_his_card.service')
  .type('service')
  .name('QueryHisCardService')
  .params(['HttpServiceBus', 'CacheServiceBus', 'CustomPatientService'])
  .action((...services) => new QueryHisCardService(...services))
  .build()
