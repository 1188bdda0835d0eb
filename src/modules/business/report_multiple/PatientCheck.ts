import type { Current } from '@/common/Current'
import { Countdown } from '@/common/Countdown'
import { isCode } from '@/common/flags'
import type { Code } from '@/common/records'
import { Sending } from '@/common/Sending'
import { textsOf } from '@/common/text'
import { Live } from '@/screen_framework/scope'
import type { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import type { ReportMultipleService } from './ReportMultipleService'

const WAIT = 60
const SHORTEST_CODE = 4
const INCOMPLETE = '0013601'
const WRONG_CODE = '0013602'

/** Some hospitals show reports only after a code that they send to the patient's phone. */
export class PatientCheck extends Live {
  isNeeded = false
  checkCode = ''
  readonly countdown = new Countdown()
  readonly sending = new Sending()
  private messageId: Code | null = null

  constructor(
    private readonly service: ReportMultipleService,
    private readonly current: Current,
    private readonly message: VumoMessageService,
    private readonly then: { completePatient: () => void; onPassed: () => void },
  ) {
    super()
  }

  /** The code belongs to the patient that it was sent for. */
  forget() {
    this.isNeeded = false
    this.checkCode = ''
    this.messageId = null
    this.countdown.stop()
  }

  get canCommit() {
    return !!this.messageId && this.checkCode.trim().length >= SHORTEST_CODE
  }

  getCheckAndCode() {
    const { countdown, message } = this
    countdown.lock()
    const isSame = this.current.mark('user', 'patient')
    this.service.getCheckAndCode(
      ({ success, data, resultCode, message: content }) => {
        if (!isSame()) return
        countdown.release()
        if (success) {
          this.messageId = data
          countdown.start(WAIT)
        } else if (resultCode === INCOMPLETE && content) {
          message.message({
            title: textsOf('commonText')('warmTipMsg', '温馨提示'),
            content,
            okText: '立即前往',
            onOk: (isTapped) => isTapped && this.then.completePatient(),
          })
        } else this.fail()
      },
      () => {
        if (!isSame()) return
        countdown.release()
        this.lose()
      },
    )
  }

  toCommit() {
    const { checkCode, messageId, message } = this
    if (!checkCode.trim()) return message.broadcast({ content: '验证码不能为空，请输入验证码！' })
    if (!messageId) return
    const isSame = this.current.mark('user', 'patient')
    this.sending.start(() =>
      this.service.toCommit(
        messageId,
        checkCode.trim(),
        ({ success, resultCode, message: content }) => {
          if (!isSame()) return
          if (success) {
            message.broadcast({ content: '验证通过，正在为您查询...', duration: 2000 })
            this.forget()
            this.then.onPassed()
          } else if (resultCode === WRONG_CODE && content) message.refused({ message: content })
          else this.fail()
        },
        () => isSame() && this.lose(),
      ),
    )
  }

  take(isNeeded?: Code) {
    this.isNeeded = isCode(isNeeded, 1)
  }
  private fail() {
    this.message.refused({ message: '校验失败！' })
  }
  private lose() {
    this.message.broadcast({ content: '网络连接异常！' })
  }
}
