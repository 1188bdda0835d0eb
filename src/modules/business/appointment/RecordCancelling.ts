import { isCode } from '@/common/flags'
import { Sending } from '@/common/Sending'
import { textsOf } from '@/common/text'
import { injector } from '@/screen_framework/injector'
import { Live, type Scope } from '@/screen_framework/scope'
import { type AppointRegistRecord, describeVisit, type RecordRef } from './booked_record'
import './AppointmentRegistDetilService'
import { cancelKind, type CancelKind, type RecordDetail } from './record_detail'

const questions: Record<CancelKind, [key: string, question: string, deed: string]> = {
  appointment: ['isCancelAppoint', '是否取消该预约？', '取消预约'],
  converted: ['isCancelAppoint', '是否取消该预约？', '取消预约'],
  registration: ['isCancelRegist', '是否取消该挂号？', '取消挂号'],
  order: ['isCancelOrder', '是否取消该订单？', '取消订单'],
  registrationOrder: ['isCancelOrder', '是否取消该订单？', '取消订单'],
  offline: ['isCancelAppoint', '是否取消该预约？', '取消预约'],
}
export const cancelText = (record: RecordDetail) => {
  const kind = cancelKind(record)
  return kind && questions[kind][2]
}

/** Gives a booking up, once the patient has read what that means. */
export class RecordCancelling extends Live {
  readonly sending = new Sending()

  constructor(
    private readonly screen: Scope,
    /** Or nobody knows whether it was. */
    private readonly onCancelled: () => void,
  ) {
    super()
  }

  private get records() {
    return injector.get('AppointmentRegistDetilService')
  }

  /** `reference`: what the record was loaded by. */
  start(reference: RecordRef, record: RecordDetail) {
    const kind = cancelKind(record)
    if (!kind) return
    const ids = { ...reference, C_REG_ID: record.C_REG_ID, PAY_STATUS: record.PAY_STATUS }
    const ask = (warning?: string) => this.ask(kind, ids, record, warning)
    const askHospital = this.screen.whileShown((warning?: string) => {
      if (kind === 'appointment' && isCode(record.IS_CANCLE_APPOINT_DELAY, 1))
        this.records.appointCancelDelay(ids, () => ask(warning))
      else ask(warning)
    })
    const isRisky = ['appointment', 'converted'].includes(kind) && isCode(record.IS_SHOW_RISK_MSG, 1)
    this.sending.start(() => {
      if (isRisky) this.records.riskAppointCancel(reference, askHospital)
      else askHospital(record.CANCEL_WARN_MSG)
    })
  }

  private ask(kind: CancelKind, ids: AppointRegistRecord, record: RecordDetail, warning?: string) {
    const text = textsOf('appointment_regist_deti')
    const [key, question, deed] = questions[kind]
    injector.get('VumoMessageService').confirm({
      title: text('cancelmessage', '取消提示'),
      about: describeVisit(record),
      content: [warning, text(key, question)].filter(Boolean).join('<br>'),
      cancelText: text('keep', '不取消'),
      okText: text(`deed${kind}`, deed),
      isLoss: true,
      onSelect: (isOk) => isOk && this.cancel(kind, ids, record),
    })
  }

  private cancel(kind: CancelKind, ids: AppointRegistRecord, record: RecordDetail) {
    const { records } = this
    const done = this.onCancelled
    switch (kind) {
      case 'appointment':
        return records.appointCancel(ids, done, done)
      case 'converted':
        return records.appointToregistCancel(record, done, done)
      case 'registration':
        return records.registCancel(record, done, done)
      case 'order':
        return records.cancelAppointOrder(record, done, done)
      case 'registrationOrder':
        return records.cancelRegisterOrder(record, done, done)
      case 'offline':
        return records.offlineCancel(record, record.CANCEL_ACTION!, done, done)
    }
  }
}
