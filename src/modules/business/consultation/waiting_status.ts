import { DeploymentConfig } from '@/app/DeploymentConfig'
import { isCode } from '@/common/flags'
import type { Tone } from '@/common/status'
import { textsOf } from '@/common/text'
import { type ConsultOrder, isPassedOn, isShared, PHONE, TEXT, VIDEO } from './consult_order'
import { ORDER } from './order_states'

/** What the one button of the page does. */
export type Deed = 'cancel' | 'talk' | 'finish' | 'again'

/** What the patient reads about an order that is on its way or came to nothing. */
export interface WaitingStatus {
  tone: Tone
  title: string
  notices: string[]
  deed: Deed
  button: string
  /** Number of the current step; 0 when there is none any more. */
  step: number
}

const { WAITING, TAKEN, REJECTED, CANCELLED, EXPIRED, NOT_CALLED } = ORDER

export function waitingStatusOf(order: ConsultOrder): WaitingStatus | null {
  const { orderState, consultType, remark = '', hospitalName = '', deptName = '', doctorName = '' } = order
  const text = textsOf('wait_chatting')
  const place = hospitalName + deptName
  const waiting = { tone: 'warning', title: text('wait', '等待接诊'), deed: 'cancel', step: 3 } as const
  const taken = { tone: 'success', deed: 'talk', button: text('talk', '发送消息'), step: 3 } as const
  const called = { tone: 'success', deed: 'finish', button: text('finish', '咨询完成'), step: 4 } as const
  const over = { tone: 'plain', deed: 'again', button: text('again', '重新发起咨询'), step: 0 } as const
  const cancel = text('cancel', '取消订单')

  if (isCode(orderState, WAITING)) {
    // -1: nobody else has been asked yet.
    const isSearching = isShared(order) && !isCode(order.shareScDoctorId ?? -1, -1)
    const notices = isSearching
      ? [
          doctorName +
            text(
              'searching',
              '医生可能正在忙，超时未接诊，我们正在为您寻找其他医生，订单费用不产生变化，请耐心等待。',
            ),
        ]
      : [
          text('waitTip1', '1.您的订单已提交，请耐心等待医生接诊；'),
          text('waitTip2', '2.点击刷新按钮，查看订单的最新状态；'),
          text('waitTip3', '3.医生如果未接诊，订单费用将原路退还。'),
        ]
    return { ...waiting, button: cancel, notices }
  }

  if (isCode(orderState, TAKEN)) {
    const name = isPassedOn(order) ? [place + doctorName] : []
    if (isCode(consultType, TEXT)) {
      const notice = isPassedOn(order)
        ? place + doctorName + text('otherTook', '医生已接诊，快去和医生交流吧')
        : text(
            'tookTip',
            '医生已接诊，快去和医生交流吧；订单有效时间内交流次数不限；医生工作较忙，如不能及时回复请耐心等待，多加谅解。',
          )
      return { ...taken, title: text('took', '医生已接诊'), notices: [notice] }
    }
    if (isCode(consultType, PHONE)) {
      const prefix = DeploymentConfig.CALL_BACK_AREA_CODE
      const when = text('willPhone', '医生将于{{remark}}之间回拨您的电话({{prefix}}开头)，请注意接听', {
        remark,
        prefix,
      })
      return { ...called, title: text('waitPhone', '等待电话回拨'), notices: [...name, when] }
    }
    if (isCode(consultType, VIDEO)) {
      const when = text('willVideo', '医生将于{{remark}}之间向您发起视频请求，请注意接听', { remark })
      return { ...called, title: text('waitVideo', '等待视频回拨'), notices: [...name, when] }
    }
  }

  if (isCode(orderState, REJECTED))
    return {
      ...over,
      tone: 'danger',
      title: text('rejected', '订单被驳回'),
      notices: [
        text('rejectedTip', '医生驳回了您的咨询申请'),
        text('reason', '驳回原因：') + remark,
        text('refund', '订单产生的咨询费用将为您原路退还。'),
      ],
    }
  if (isCode(orderState, CANCELLED))
    return {
      ...over,
      tone: 'success',
      title: text('cancelled', '取消成功'),
      notices: [
        text('cancelledTip', '您的咨询订单已经成功取消，订单产生的咨询费用将为您原路退还，感谢使用岚禾诊。'),
      ],
    }
  if (isCode(orderState, EXPIRED)) {
    const notice = isShared(order)
      ? place + text('nobodyTook', '医生较忙，暂无精力接诊，订单产生的费用将为您原路退还。')
      : text('expiredTip', '医生可能正在忙哦，超时未接诊，订单已经关闭，咨询费用将为您原路退还。')
    return { ...over, title: text('expired', '超时未接诊'), notices: [notice] }
  }
  if (isCode(orderState, NOT_CALLED)) {
    const notice = isCode(consultType, PHONE)
      ? text('noPhone', '医生未按时回拨您的电话，如订单产生费用，岚禾将为您原路返还')
      : text('noVideo', '医生未按时向您发起视频，如订单产生费用，岚禾将为您原路返还。')
    return { ...over, title: text('notCalled', '超时未回拨'), notices: [notice] }
  }
  return null
}
