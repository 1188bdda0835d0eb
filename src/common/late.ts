import { answerNow } from '@/screen_framework/answers'
import { injector, isRegistered, type Injectables, type InjectionName } from '@/screen_framework/injector'
import { loadLate, loadSurely } from '@/screen_framework/late_code'
import '@/vumo_framework/VumoI18nService'
import '@/vumo_framework/VumoMessageService'

type Call<N extends InjectionName> = (service: Injectables[N]) => void
type Load = () => Promise<unknown>

/**
 * A service that the start does without: `load` imports its file with the first call. Calls are kept until it has
 * come; once it is there they run at once.
 */
export function late<N extends InjectionName>(name: N, load: Load) {
  return (call: Call<N>) => {
    if (isRegistered(name)) call(injector.get(name))
    else void loadSurely(load).then(() => call(injector.get(name)))
  }
}

/**
 * The same for what the user has just asked for: they see that it is on its way, or read that it does not come. Who has
 * gone elsewhere meanwhile is led nowhere.
 */
export function lateForUser<N extends InjectionName>(name: N, load: Load) {
  return (call: Call<N>) => {
    if (isRegistered(name)) return call(injector.get(name))
    if (answerNow().hasLeft) return
    const message = injector.get('VumoMessageService')
    const isHere = injector.get('Router').place()
    message.loading({ delay: 300 })
    void loadLate(load)
      .finally(() => message.hideLoading())
      .then(
        () => isHere() && call(injector.get(name)),
        () => {
          const content = injector
            .get('VumoI18nService')
            .get('commonText.httpErrTips', '加载失败，似乎网络出问题了！')
          message.broadcast({ content, duration: 2000 })
        },
      )
  }
}
