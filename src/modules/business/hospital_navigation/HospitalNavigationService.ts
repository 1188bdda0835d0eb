import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

export interface NavigationPlace {
  HOSPITAL_ID?: string
  DEPT_NAME?: string
  HOSPITAL_AREA?: string
}

/** The department that in-hospital navigation is to find. */
export class HospitalNavigationService extends Live {
  fixedPositionInfro?: NavigationPlace
  /** The state that opened the navigation; only some of them have their department looked up. */
  lastClassName?: string
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    HospitalNavigationService: HospitalNavigationService
  }
}

VumoModule()
  .group('vumo.helvaran.hospitalNavigation.service')
  .type('service')
  .name('HospitalNavigationService')
  .action(() => new HospitalNavigationService())
  .build()
