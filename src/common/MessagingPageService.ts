/*
 * Gets a page's address signed by the server, passes the signature to the messaging browser's page
 * object, and hands that object to the caller once it is ready. The steps depend on each other:
 * reply, `config`, then `ready`. Nothing is kept between calls, so each `open` asks for a new
 * signature.
 */
import { HttpServiceBus } from '@/app/HttpServiceBus'
import { plugins, type MessagingPage } from '@/screen_framework/plugins'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'

interface PageSignature {
  appId: string
  timeStamp: string | number
  nonceStr: string
  signature: string
}

/** What the messaging app's browser offers its pages, once the server has signed for them. */
export class MessagingPageService {
  constructor(
    private readonly http: HttpServiceBus,
    private readonly message: VumoMessageService,
  ) {}

  /** Asks for the named operations; a refusal is shown here. */
  open(pageAddress: string, jsApiList: string[], onReady: (page: MessagingPage) => void) {
    this.http.connect<PageSignature>({
      url: 'realname/action/GetPictureActionC.jspx',
      params: { op: 'getWXConfig', currentUrl: pageAddress },
      onSuccess: ({ success, data, message }) => {
        // After a refusal `onReady` is not called, and `data` is not looked at.
        if (!success) return this.message.refused({ message }, undefined, 3000)
        const page = plugins().messagingPage
        // The server writes `timeStamp`, while `config` is given `timestamp`.
        const { appId, timeStamp: timestamp, nonceStr, signature } = data
        page?.config({ debug: false, appId, timestamp, nonceStr, signature, jsApiList })
        // Where there is no such page object, both calls are skipped and `onReady` never runs, so
        // a caller must not depend on it.
        page?.ready(() => onReady(page))
      },
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    MessagingPageService: MessagingPageService
  }
}

// The names in `params` must stay in the order of the constructor's parameters, as the services
// are spread into it.
VumoModule()
  .group('vumo.helvaran.common.messaging_page.service')
  .type('service')
  .name('MessagingPageService')
  .params(['HttpServiceBus', 'VumoMessageService'])
  .action((...services) => new MessagingPageService(...services))
  .build()
