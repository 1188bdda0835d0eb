import { plugins, type OnDone, type OnFail } from '@/screen_framework/plugins'
import { VumoModule } from '../VumoModule'

export class VumoPayService {
  /** A channel that this phone does not have never answers. */
  has(channel: string) {
    const { device, vumoPay, vumoWXPay, vumoAliPay, vumoUPPay, vumoHVPay, vumoTLPay } = plugins()
    if (device?.platform === 'Android') return !!vumoPay
    const objects = {
      wxpay: vumoWXPay,
      alipay: vumoAliPay,
      uppay: vumoUPPay,
      hvpay: vumoHVPay,
      allinpay: vumoTLPay,
    }
    return !!objects[channel as keyof typeof objects]
  }

  /** Pays through the app of a channel. */
  pay(channel: string, onSuccess: OnDone, onFail: OnFail, order: unknown) {
    const shell = plugins()
    if (shell.device?.platform === 'Android')
      return shell.vumoPay?.payForAndroid(channel, onSuccess, onFail, order)
    switch (channel) {
      case 'wxpay':
        return shell.vumoWXPay?.wxpay(onSuccess, onFail, order)
      case 'alipay':
        return shell.vumoAliPay?.alipay(onSuccess, onFail, order)
      case 'uppay':
        return shell.vumoUPPay?.uppay(onSuccess, onFail, order)
      case 'hvpay':
        return shell.vumoHVPay?.hvpay(onSuccess, onFail, order)
      case 'allinpay':
        return shell.vumoTLPay?.tlpay(onSuccess, onFail, order)
    }
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    VumoPayService: VumoPayService
  }
}

VumoModule()
  .group('vumo.framework.service.pay')
  .type('service')
  .name('VumoPayService')
  .action(() => new VumoPayService())
  .build()
