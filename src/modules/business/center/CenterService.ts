import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { CurrentUserRecord, CustomPatient, HospitalInfo } from '@/common/records'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { CustomPatientService } from './CustomPatientService'

const PICTURES = 'resource/images/center/'

/** The header of the centre tab: whom the account acts for. */
export class CenterService extends Live {
  constructor(
    private readonly http: HttpServiceBus,
    private readonly caches: CacheServiceBus,
    private readonly patients: CustomPatientService,
  ) {
    super()
  }

  /** Nothing is called after a refusal, nor when user, hospital or patient have changed meanwhile. */
  getSelectCustomInfo(
    user: CurrentUserRecord,
    _ignored: unknown,
    onPatient: (isFound: boolean, image: string, patient: CustomPatient) => void,
  ) {
    const { HOSPITAL_INFO } = CACHE_CONSTANTS.STORAGE_CACHE
    const isStillAsked = this.patients.noteCurrent()
    this.http.connect<CustomPatient[] | undefined>({
      url: '/center/action/CustomPatientAction.jspx',
      params: {
        op: 'selectedCustomPatient',
        userId: user.USER_ID,
        hospitalId: this.caches.getStorageCache().get<HospitalInfo>(HOSPITAL_INFO)?.id ?? '',
      },
      showLoading: false,
      onSuccess: ({ success, data }) => {
        if (!success || !isStillAsked()) return
        const patient = data?.[0]
        if (!patient) return onPatient(false, this.dealWithImage({}), { OFTEN_NAME: '' })
        this.patients.makeCurrent(patient)
        onPatient(true, this.dealWithImage(patient), patient)
      },
    })
  }

  dealWithImage({ IMAGE_PATH, SEX }: CustomPatient) {
    return IMAGE_PATH || PICTURES + (String(SEX) === '2' ? 'headF.png' : 'headM.png')
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    CenterService: CenterService
  }
}

VumoModule()
  .group('vumo.helvaran.center.service')
  .type('service')
  .name('CenterService')
  .params(['HttpServiceBus', 'CacheServiceBus', 'CustomPatientService'])
  .action((...services) => new CenterService(...services))
  .build()
