import type { ServerResult } from '@/app/HttpServiceBusService'
import type { Sending } from '@/common/Sending'
import { textsOf } from '@/common/text'
import { injector } from '@/screen_framework/injector'
import type { StateName } from '@/screen_framework/states'
import '@/app/HttpServiceBus'
import '@/common/Current'
import '@/vumo_framework/VumoMessageService'
import { BENEFITS } from './benefits'

/**
 * Whether a visit has taken place that the fund pays for; the server words the answer. Who or what is missing for it is
 * asked for first.
 */
export function askVisitStatus(sending: Sending, { needsCard = false } = {}) {
  const text = textsOf('register_free')
  const title = textsOf('commonText')('msgTitle', '消息')
  const messages = injector.get('VumoMessageService')
  const router = injector.get('Router')
  const { user, patient, card } = injector.get('Current')

  const offer = (content: string, state: StateName) =>
    messages.confirm({ title, content, onSelect: (isOk) => isOk && router.goTo(state) })
  if (!patient.USER_VS_ID)
    return user.NAME && user.ID_NO
      ? offer(text('pleaseSelectUserVsId', '您还没有选择就诊者，是否选择？'), 'custom_patient')
      : offer(
          text('improvePatientMsg', '您还没有完善个人信息，是否完善？'),
          needsCard ? 'update_user' : 'account_authentication',
        )
  if (needsCard && !card.PATIENT_ID)
    return offer(text('pleaseSelectPatient', '您还没有选择就诊卡，是否选择？'), 'patient_card_select')

  const tell = (reply: ServerResult & { isBindPhone?: string }) => {
    if (!reply.success && reply.isBindPhone === 'bindPhone') router.go('binding12320')
    messages.message({
      title: reply.success ? title : textsOf('commonText')('sysTipsMsg', '系统提示'),
      content: reply.message,
    })
  }
  sending.start(() =>
    injector.get('HttpServiceBus').connect({
      url: BENEFITS,
      params: {
        op: 'getNJVisitStatusActionC',
        USER_ID: user.USER_ID,
        ...(needsCard && { PATIENT_ID: card.PATIENT_ID }),
      },
      onSuccess: tell,
    }),
  )
}
