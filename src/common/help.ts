import { DeploymentConfig } from '@/app/DeploymentConfig'
import { injector } from '@/screen_framework/injector'
import '@/app/services/OperationMonitor'
import '@/vumo_framework/VumoMessageService'
import '@/vumo_framework/device/VumoPhoneService'

/** For people who get no further: they write. `page` is what the records of taps call the screen. */
export function goFeedback(page: string) {
  injector.get('OperationMonitor').record('abouthelv_feedback', page)
  injector.get('Router').go('abouthelv_feedback')
}

/** Or they call. */
export function callCustomerService() {
  const i18n = injector.get('VumoI18nService')
  injector.get('VumoMessageService').confirm({
    title: i18n.get('login.hint', '提示'),
    content: i18n.get('regist.isCall', '拨打客服电话？'),
    okText: i18n.get('commonText.callMsg', '拨打'),
    onSelect: (isOk) => isOk && injector.get('VumoPhoneService').callOnly(DeploymentConfig.SERVICE_PHONE),
  })
}
