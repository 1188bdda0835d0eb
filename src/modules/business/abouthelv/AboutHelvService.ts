import { Current } from '@/common/Current'
import { HttpServiceBus } from '@/app/HttpServiceBus'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

export interface ShareData {
  platform?: string
  infoUrl?: string
  infoTitle?: string
  infoDescription?: string
}

const SHARE_TYPES: Record<string, string | undefined> = { wxpyq: '1', weibo: '2', QQZone: '3', wxhy: '4' }

/** Help, feedback and the record of what users share. */
export class AboutHelvService extends Live {
  constructor(
    private readonly current: Current,
    private readonly http: HttpServiceBus,
  ) {
    super()
  }

  /** Told after every try to share: `status` is what the share plugin answered. */
  saveShareChannel(channel: string, status: unknown, share: ShareData) {
    const user = this.current.user
    this.http.connect({
      url: '/share/action/ShareAction.jspx',
      params: {
        op: 'saveShareHistory',
        loc: 'c',
        USER_ID: user.USER_ID || '0',
        SHARE_TYPE: SHARE_TYPES[channel],
        PHONE_STYLE: share.platform === 'iOS' ? 1 : 0,
        SHARE_STATUS: status,
        INFO_URL: share.infoUrl,
        INFO_TITLE: share.infoTitle,
        INFO_DESCRIPTION: share.infoDescription,
      },
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    AboutHelvService: AboutHelvService
  }
}

VumoModule()
  .group('vumo.helvaran.abouthelv.service')
  .type('service')
  .name('AboutHelvService')
  .params(['Current', 'HttpServiceBus'])
  .action((...services) => new AboutHelvService(...services))
  .build()
