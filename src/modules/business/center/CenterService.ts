import type { CurrentUserRecord, CustomPatient } from '@/common/records'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** The header of the centre tab: whom the account acts for. */
export class CenterService extends Live {
  getSelectCustomInfo(
    _user: CurrentUserRecord,
    _ignored: unknown,
    _onPatient: (isFound: boolean, image: string, patient: CustomPatient) => void,
  ) {}
  dealWithImage(_patient: CustomPatient): string {
    return ''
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
  .action(() => new CenterService())
  .build()
