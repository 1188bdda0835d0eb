import type { ServerResult } from '@/app/HttpServiceBusService'
import { textsOf } from '@/common/text'
import { wherever } from '@/screen_framework/answers'
import { injector } from '@/screen_framework/injector'
import type { Scope } from '@/screen_framework/scope'
import '@/common/Current'
import '@/vumo_framework/VumoMessageService'
import '../../center/AuthenticationService'
import './ApplyCashService'

type Refusal = Pick<ServerResult, 'message' | 'resultCode'>

/** What is done with the answer of a request that takes money out. */
export interface CashOutAnswer {
  onDone: (text?: string) => void
  onRefused: (reply: Refusal) => void
  /** It may have been paid out all the same. */
  onLost: () => void
}

/** The real name was refused, or never proved. */
const [FAILED, UNPROVED] = ['0150101', '0150102']

/** Yes leads to where the refusal can be mended. */
export function offerMending(message: string | undefined, mend: () => void) {
  const text = textsOf('apply_cash')
  injector.get('VumoMessageService').confirm({
    title: textsOf('commonText')('msgTitle', '消息'),
    content: message,
    okText: text('goNow', '立即前往'),
    cancelText: text('later', '以后再说'),
    onSelect: (isOk) => isOk && mend(),
  })
}

/** Why no money was paid out: who has no proved name yet can prove it here, and then tries again. */
function processError(screen: Scope, reply: Refusal) {
  const { resultCode = '', message } = reply
  if (![FAILED, UNPROVED].includes(resultCode)) return injector.get('VumoMessageService').refused(reply)
  const { NAME, ID_NO, PHONE_NUMBER } = injector.get('Current').user
  const holder = { OFTEN_NAME: NAME, ID_NO, PHONE: PHONE_NUMBER, FLAG: resultCode === FAILED ? 2 : '' }
  offerMending(message, () =>
    injector.get('AuthenticationService').openFor(screen, holder, { AUTH_SOURCE: 1 }),
  )
}

/** Money is taken out once at a time, also when the form was left meanwhile and opened again. */
export const cashingOut = () => injector.get('ApplyCashService').cashingOut

/** Whatever has become of the money can be seen in the account. */
export function cashOutAnswer(screen: Scope): CashOutAnswer {
  const router = injector.get('Router')
  const form = router.name
  const showAccount = injector.get('Current').whileSame((content?: string) => {
    // The form may have been left and opened anew.
    if (router.name !== form) return
    wherever(() => router.go('apply_cash'))
    injector.get('VumoMessageService').broadcast({ content })
  }, 'user')
  return {
    onDone: showAccount,
    onRefused: (reply) => processError(screen, reply),
    onLost: () => showAccount(textsOf('apply_cash')('lost', '没有收到结果，请先查看收支明细，以免重复提现')),
  }
}
