/*
 * Builds the texts, the button and the step that the waiting page shows for an order. The order's
 * state picks a builder from a table, and the builder refines the wording by the kind of
 * consultation, by whether other doctors are involved and by whether the order is free. Orders
 * that came to nothing share one frame, which offers to begin anew. The texts are fetched on every
 * call, and a state or kind without a builder gives null.
 */
import { DeploymentConfig } from '@/app/DeploymentConfig'
import { isCode } from '@/common/flags'
import type { Tone } from '@/common/status'
import { textsOf } from '@/common/text'
import {
  type ConsultOrder,
  doctorIn,
  isFree,
  isPassedOn,
  isShared,
  PHONE,
  TEXT,
  VIDEO,
} from './consult_order'
import { ORDER } from './order_states'

/** What the one button of the page does. */
export type Deed = 'cancel' | 'talk' | 'finish' | 'again'

/** What the patient reads about an order that is on its way or came to nothing. */
interface WaitingStatus {
  tone: Tone
  title: string
  notices: string[]
  deed: Deed
  button: string
  /** Number of the current step; 0 when there is none any more. */
  step: number
}

const text = (key: string, chinese: string, values?: object) =>
  textsOf('wait_chatting')(key, chinese, { ...values })

/** Whoever waits in a browser would miss the call. */
const callsIn = ({ consultType }: ConsultOrder) =>
  isCode(consultType, VIDEO)
    ? [text('inApp', '医生的视频请求会出现在岚禾诊APP中，请在手机上打开APP并保持登录。')]
    : []

/** Nobody has taken it yet. */
function waiting(order: ConsultOrder): WaitingStatus {
  // -1: no other doctor is asked so far.
  const isPassing = isShared(order) && !isCode(order.shareScDoctorId ?? -1, -1)
  // Starts with '医生' because the name of the doctor first asked is put before it, as in
  // '甲医生可能正在忙'.
  const busy = text(
    'searching',
    '医生可能正在忙，超时未接诊，我们正在为您寻找其他医生，订单费用不产生变化，请耐心等待。',
  )
  // A shared order with shareScDoctorId 0 is already being passed on and gets the busy notice;
  // without that id it counts as -1 and gets the usual tips.
  return {
    tone: 'warning',
    title: text('wait', '等待接诊'),
    notices: isPassing
      ? [`${order.doctorName ?? ''}${busy}`, ...callsIn(order)]
      : [
          text('waitTip1', '1.您的订单已提交，请耐心等待医生接诊；'),
          text('waitTip2', '2.点击刷新按钮，查看订单的最新状态；'),
          ...(isFree(order) ? [] : [text('waitTip3', '3.医生如果未接诊，订单费用将原路退还。')]),
          ...callsIn(order),
        ],
    deed: 'cancel',
    button: text('cancel', '取消订单'),
    step: 3,
  }
}

/** A doctor writes, or is going to call. */
function taken(order: ConsultOrder): WaitingStatus | null {
  const { consultType, remark } = order
  // False unless another doctor serves; otherwise place and name run together, such as '一院内科乙',
  // ready for '医生已接诊' to follow.
  const other = isPassedOn(order) && placeOf(order) + (doctorIn(order).name ?? '')
  if (isCode(consultType, TEXT)) {
    const usual = text(
      'tookTip',
      '医生已接诊，快去和医生交流吧；订单有效时间内交流次数不限；医生工作较忙，如不能及时回复请耐心等待，多加谅解。',
    )
    return {
      tone: 'success',
      title: text('took', '医生已接诊'),
      notices: [other ? other + text('otherTook', '医生已接诊，快去和医生交流吧') : usual],
      deed: 'talk',
      button: text('talk', '发送消息'),
      step: 3,
    }
  }
  // An unknown kind ends here, before a wording for calls is chosen that would not fit it.
  if (!isCode(consultType, PHONE, VIDEO)) return null
  const isPhone = isCode(consultType, PHONE)
  const prefix = DeploymentConfig.CALL_BACK_AREA_CODE
  // In a taken order the remark holds the time span for the call; in a rejected one it is the
  // reason.
  const when = isPhone
    ? text('willPhone', '医生将于{{remark}}之间回拨您的电话({{prefix}}开头)，请注意接听', { remark, prefix })
    : text('willVideo', '医生将于{{remark}}之间向您发起视频请求，请注意接听', { remark })
  // Here the other doctor's place and name form a notice of their own, before the time of the
  // call. The step is 4, whereas a text consultation stays at 3.
  return {
    tone: 'success',
    title: isPhone ? text('waitPhone', '等待电话回拨') : text('waitVideo', '等待视频回拨'),
    notices: [...(other ? [other] : []), when, ...callsIn(order)],
    deed: 'finish',
    button: text('finish', '咨询完成'),
    step: 4,
  }
}

/** It came to nothing: the patient may begin anew. */
const closed = (title: string, notices: string[], tone: Tone = 'plain'): WaitingStatus => ({
  ...{ tone, title, notices, deed: 'again', step: 0 },
  button: text('again', '重新发起咨询'),
})
/**
 * The reason is left out when the remark is empty, and the refund when the order is free.
 */
const rejected = (order: ConsultOrder) =>
  closed(
    text('rejected', '订单被驳回'),
    [
      text('rejectedTip', '医生驳回了您的咨询申请'),
      ...(order.remark ? [text('reason', '驳回原因：') + order.remark] : []),
      ...(isFree(order) ? [] : [text('refund', '订单产生的咨询费用将为您原路退还。')]),
    ],
    'danger',
  )
/** Some cancel before they have paid. */
const cancelled = (order: ConsultOrder) =>
  closed(
    text('cancelled', '取消成功'),
    [
      isFree(order)
        ? text('cancelledFreeTip', '您的咨询订单已经成功取消，感谢使用岚禾诊。')
        : text(
            'cancelledTip',
            '您的咨询订单已经成功取消，如已支付咨询费用，将为您原路退还，感谢使用岚禾诊。',
          ),
    ],
    'success',
  )
/**
 * A shared order names the whole department, since more than the chosen doctor was asked.
 */
function expired(order: ConsultOrder) {
  const [why, refund] = isShared(order)
    ? [
        placeOf(order) + text('nobodyTook', '医生较忙，暂无精力接诊'),
        text('nobodyTookRefund', '，订单产生的费用将为您原路退还'),
      ]
    : [
        text('expiredTip', '医生可能正在忙哦，超时未接诊，订单已经关闭'),
        text('expiredRefund', '，咨询费用将为您原路退还'),
      ]
  // The refund part brings its own leading comma and no full stop, so the sentence closes properly
  // with or without it.
  return closed(text('expired', '超时未接诊'), [`${why}${isFree(order) ? '' : refund}。`])
}
/**
 * Any kind but PHONE gets the video wording. Both texts speak of a refund only in case there was a
 * charge, so isFree is not asked.
 */
const notCalled = ({ consultType }: ConsultOrder) =>
  closed(text('notCalled', '超时未回拨'), [
    isCode(consultType, PHONE)
      ? text('noPhone', '医生未按时回拨您的电话，如订单产生费用，岚禾将为您原路返还')
      : text('noVideo', '医生未按时向您发起视频，如订单产生费用，岚禾将为您原路返还。'),
  ])

/**
 * join turns a missing name into nothing, where + would print 'undefined'.
 */
const placeOf = ({ hospitalName, deptName }: ConsultOrder) => [hospitalName, deptName].join('')

/**
 * Object keys are strings, so the lookup converts the state first, and 2 and '2' find the same
 * builder. Unpaid and finished orders have no entry.
 */
const statuses: Record<string, (order: ConsultOrder) => WaitingStatus | null> = {
  [ORDER.WAITING]: waiting,
  [ORDER.TAKEN]: taken,
  [ORDER.REJECTED]: rejected,
  [ORDER.CANCELLED]: cancelled,
  [ORDER.EXPIRED]: expired,
  [ORDER.NOT_CALLED]: notCalled,
}
/** Nothing for a state or a kind that nobody knows. */
export const waitingStatusOf = (order: ConsultOrder) => statuses[String(order.orderState)]?.(order) ?? null
