import type { KeepsPerson } from '@/common/person'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { PerpaidService } from './PerpaidService'

/** How the deposit top-up was opened. */
export class PerpaidPayInfoService extends Live implements KeepsPerson {
  isFromQRCode = false
  /** The inpatient number typed on the page of the QR code. */
  inNoQRCode = ''

  constructor(private readonly deposits: PerpaidService) {
    super()
  }

  forgetPerson() {
    this.inNoQRCode = ''
  }

  changePatientOrHospital(_ignored: boolean, onDone: (isAllowed: true) => void) {
    this.deposits.changePatientOrHospital(onDone)
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    PerpaidPayInfoService: PerpaidPayInfoService
  }
}

VumoModule()
  .group('vumo.helvaran.myWallet.perpaidPayInfo.service')
  .type('service')
  .name('PerpaidPayInfoService')
  .params(['PerpaidService'])
  .action((...services) => new PerpaidPayInfoService(...services))
  .build()
