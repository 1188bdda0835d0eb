import { Current } from '@/common/Current'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import type { HospitalRow } from '@/common/records'
import { answerNow } from '@/screen_framework/answers'
import { Live } from '@/screen_framework/scope'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { MyCareDoctorsService, type RegistJumpInfo } from '../zerede/MyCareDoctorsService'
import { HospitalSelectorService, type KnownHospital } from './HospitalSelectorService'
import type { HomeData } from './HospitalService'
import { evaluateRights } from './module_rights'

const { STORAGE_CACHE } = CACHE_CONSTANTS

/** A hospital that is known with its place; an id alone is looked up. */
type Hospital = Pick<HospitalRow, 'HOSPITAL_ID'> & Place
/** 0 is a clinic, current only while it is visited. */
type Place = RegistJumpInfo & Pick<KnownHospital, 'HOSPITAL_TYPE'>

/** Leads to what belongs to a hospital, which becomes the current one first. */
export class HospitalSwitchService extends Live {
  constructor(
    private readonly current: Current,
    private readonly caches: CacheServiceBus,
    private readonly message: VumoMessageService,
    private readonly i18n: VumoI18nService,
    private readonly selector: HospitalSelectorService,
    private readonly hospitals: MyCareDoctorsService,
  ) {
    super()
  }

  isCurrent(id: string) {
    return String(id) === String(this.current.hospital.id)
  }

  /**
   * Opens at once in the current hospital, and when none is named. `onStay`: the other one is closed or can't be had; the
   * user has read why, and the hospital is still the one before.
   */
  openIn(hospital: string | Hospital | undefined, open: () => void, onStay?: () => void) {
    const id = typeof hospital === 'object' ? hospital.HOSPITAL_ID : hospital
    if (!hospital || !id || this.isCurrent(id)) return open()
    const become = (place: Place) => {
      const HOSPITAL_TYPE = this.selector.visitedClinics.includes(String(id)) ? 0 : undefined
      this.selector.selectHospital(
        { HOSPITAL_TYPE, ...place, HOSPITAL_ID: id },
        { onDone: () => open(), onStay },
      )
    }
    if (typeof hospital === 'object') become(hospital)
    else
      this.hospitals.queryHospitalInfo(id, become, (message) => {
        // Without a reply the network's own message shows.
        if (message !== undefined) this.message.refused({ message })
        if (!answerNow().hasLeft) onStay?.()
      })
  }

  /** Opens a page of bookings; a hospital that takes none says so instead. */
  openBookingIn(hospital: string | Hospital | undefined, open: () => void, onStay?: () => void) {
    const openHere = () => {
      if (this.current.hospital.is_home_appoint_enable !== '0') return open()
      const { rights = [] } = this.storage.get<HomeData>(STORAGE_CACHE.HOME_DATA) ?? {}
      const closed = this.i18n.get('home->MAIN_TAB.appointmentNotOpen', '该医院预约挂号功能暂未开通')
      this.message.broadcast({ content: evaluateRights(rights).disableText || closed })
      onStay?.()
    }
    this.openIn(hospital, openHere, onStay)
  }

  /** What was found in the current hospital can be read there even when it takes no bookings. */
  openFoundIn(hospital: string | Hospital | undefined, open: () => void) {
    const id = typeof hospital === 'object' ? hospital.HOSPITAL_ID : hospital
    if (!id || this.isCurrent(id)) open()
    else this.openBookingIn(hospital, open)
  }

  private get storage() {
    return this.caches.getStorageCache()
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    HospitalSwitchService: HospitalSwitchService
  }
}

VumoModule()
  .group('vumo.helvaran.hospital.hospital_switch.service')
  .type('service')
  .name('HospitalSwitchService')
  .params([
    'Current',
    'CacheServiceBus',
    'VumoMessageService',
    'VumoI18nService',
    'HospitalSelectorService',
    'MyCareDoctorsService',
  ])
  .action((...services) => new HospitalSwitchService(...services))
  .build()
