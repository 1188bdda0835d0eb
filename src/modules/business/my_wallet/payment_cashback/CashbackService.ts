/*
 * Asks the payment server for the cashback rules and hands the caller just the string from the
 * reply. Nothing is cached, so each call of loadData sends a request.
 */
import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { OnReply } from '@/common/LoadedRecord'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** What patients get back of what they pay. */
export class CashbackService extends Live {
  constructor(private readonly http: HttpServiceBus) {
    super()
  }

  /** The address of the page with the rules. */
  loadData(onReply: OnReply<string>, onError: () => void) {
    this.http.connect<{ rules?: string } | null>({
      url: '/apppay/action/PayActionC.jspx',
      params: { op: 'getPaymentCashbackRule' },
      showLoading: false,
      // data may be null, and then the caller gets undefined rules along with the server's own
      // success and message.
      onSuccess: ({ success, message, data }) => onReply({ success, message, data: data?.rules }),
      onError,
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    CashbackService: CashbackService
  }
}

VumoModule()
  .group('vumo.helvaran.myWallet.cashback.service')
  .type('service')
  .name('CashbackService')
  .params(['HttpServiceBus'])
  .action((...services) => new CashbackService(...services))
  .build()
