import { plugins, type OnDone, type OnFail } from '@/screen_framework/plugins'
import { VumoModule } from '../VumoModule'

export type ShareTarget = 'WeiXinCircle' | 'WeiXinHY' | 'Qzone' | 'sinashare'
/** Page address, title, description and the picture's address. */
type ShareContent = readonly string[]

export class VumoShareService {
  share(target: ShareTarget, onSuccess: OnDone, onFail: OnFail, content: ShareContent) {
    const shell = plugins()
    if (shell.device?.platform === 'Android') {
      if (target === 'sinashare') return shell.vumoShare?.share('weiboshare', onSuccess, onFail, content)
      return shell.umengSocial?.share(onSuccess, onFail, [target, ...content.slice(0, 4)])
    }
    switch (target) {
      case 'WeiXinCircle':
        return shell.vumoWXShare?.wxshare(onSuccess, onFail, content)
      case 'WeiXinHY':
        return shell.vumoWXShare?.wxhyshare(onSuccess, onFail, content)
      case 'Qzone':
        return shell.vumoTencentShare?.tencentshare(onSuccess, onFail, content)
      case 'sinashare':
        return shell.vumoWeiboShare?.weiboshare(onSuccess, onFail, content)
    }
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    VumoShareService: VumoShareService
  }
}

VumoModule()
  .group('vumo.framework.service.share')
  .type('service')
  .name('VumoShareService')
  .action(() => new VumoShareService())
  .build()
