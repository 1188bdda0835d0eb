import { operation } from '../core/operations'
import { ownAccount } from '../world/accounts'
import { openTalk } from '../world/consultations'
import { groupsOf } from '../world/groups'
import { relationOf } from '../world/my_doctors'
import { isPrescriber } from '../world/online_visits'

const MINUTE = 60
/** So long a talk is paid for, and so long the hospital lets it go on. */
const [AGREED, LONGEST] = [30 * MINUTE, 45 * MINUTE]

operation('third:pay_consult/order/config/load', '', (call) => {
  const { USER_ID } = ownAccount(call).record
  const { yxUser = '', scConsultId } = call.params
  const talk = openTalk(USER_ID, yxUser, scConsultId)
  if (!talk) {
    // The patient's own doctor, who runs one of their groups and who prescribes for them answer without an order.
    const isKnown = !!relationOf(USER_ID, yxUser) || groupsOf(USER_ID).some(({ owner }) => owner === yxUser)
    return { isChatOpen: isKnown || isPrescriber(USER_ID, yxUser) }
  }
  const passed = Math.floor((Date.now() - talk.since) / 1000)
  return {
    scConsultId: talk.id,
    isChatOpen: passed < LONGEST,
    dueTime: Math.max(0, AGREED - passed),
    dueTimeHos: Math.max(0, LONGEST - passed),
    imAutoFinishTime: LONGEST,
    aheadTime: 5 * MINUTE,
  }
})
operation('third:pay_consult/order/reminder', '', () => null)
