import type { CurrentUserRecord, CustomPatient, UrlInfoParams } from '@/common/records'
import { VumoModule } from '@/vumo_framework/VumoModule'

export interface CheckUserExistReply {
  loginUser?: CurrentUserRecord & { PATIENT_COUNT?: string | number }
  customPatient?: CustomPatient
}

/** Finds the account of who scanned a QR code, and records the visit. */
export class QRCodeSkipService {
  queryUserInfoByOpenId(
    showLoading: boolean,
    openId: string,
    hospitalId: string | undefined,
    token: string | null,
    onData: (data?: CheckUserExistReply) => void,
  ) {}
  addRecord(launch: UrlInfoParams) {}
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    QRCodeSkipService: QRCodeSkipService
  }
}

VumoModule()
  .group('vumo.helvaran.qrcodeSkip.service')
  .type('service')
  .name('QRCodeSkipService')
  .action(() => new QRCodeSkipService())
  .build()
