import type { UrlInfoParams } from '@/common/records'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { type AccountReply, MessageSkipService } from './MessageSkipService'

/** Proves the right to an account with the extraction code. */
export class ExtractCodeInfoService {
  constructor(private readonly links: MessageSkipService) {}

  checkActivationCodeAndActivate(
    showLoading: boolean,
    launch: UrlInfoParams,
    onData: (data?: AccountReply | null) => void,
  ) {
    const { userId, userVsId, businessType, businessCode, activationCode, notCheckUserVsId, token } = launch
    const business = { businessType, businessCode, activationCode, notCheckUserVsId, token }
    const params = { op: 'checkActivationCodeAndActivate', userId, userVsId, ...business }
    this.links.ask(showLoading, params, { onData })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    ExtractCodeInfoService: ExtractCodeInfoService
  }
}

VumoModule()
  .group('vumo.helvaran.messageSkip.ExtractCodeInfo.service')
  .type('service')
  .name('ExtractCodeInfoService')
  .params(['MessageSkipService'])
  .action((links) => new ExtractCodeInfoService(links))
  .build()
