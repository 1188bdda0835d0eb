import type { UrlInfoParams } from '@/common/records'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { type AccountReply, MessageSkipService } from './MessageSkipService'

/** Proves the right to an account with the extraction code and names its patient. */
export class ExtractAllInfoService {
  constructor(private readonly links: MessageSkipService) {}

  checkActivationCodeAndRegistPatient(
    showLoading: boolean,
    launch: UrlInfoParams,
    onData: (data?: AccountReply | null) => void,
  ) {
    const { userId, businessType, businessCode, activationCode, hospitalId, token, userName, idNum } = launch
    const business = { businessType, businessCode, activationCode, hospitalId, token, userName, idNum }
    const params = { op: 'checkActivationCodeAndRegistPatient', userId, ...business }
    this.links.ask(showLoading, params, { onData })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    ExtractAllInfoService: ExtractAllInfoService
  }
}

VumoModule()
  .group('vumo.helvaran.messageSkip.ExtractAllInfo.service')
  .type('service')
  .name('ExtractAllInfoService')
  .params(['MessageSkipService'])
  .action((links) => new ExtractAllInfoService(links))
  .build()
