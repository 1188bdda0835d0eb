import { clockText } from '@/common/Countdown'
import { isOn } from '@/common/flags'
import type { Code } from '@/common/records'
import { whenShownAgain } from '@/common/shown_again'
import { textsOf } from '@/common/text'
import { Live } from '@/screen_framework/scope'
import type { OpenConsultation } from '../PersonalChatService'

const SECOND = 1000
/** The phone has slept, or its clock was set. */
const GAP = 5 * SECOND
const ASK_AGAIN = 15 * SECOND

interface Talk {
  /** Asks the server how things stand. */
  ask: () => void
  /** Adds a line of the app's own. */
  say: (content: string) => void
  /** Nothing is left of the time. */
  end: (scConsultId: Code) => void
}

/** The time of a paid talk with a doctor: counted here, known to the server. */
export class Consultation extends Live {
  scConsultId: Code | null = null
  /** Nobody may write: there is no consultation, or it has ended. */
  isHideInputForm = false
  /** Another consultation with this doctor runs than the one that the chat was opened for. */
  other: Code | null = null
  /** It can be finished. */
  isShowRightBtn = false
  isShowClock = false
  /** So many have ended here: what the server said before that no longer counts. */
  ended = 0
  remainTime = ''
  private counted: { from: number; own: number; hard: number; ahead: number; mayLast: boolean } | null = null
  private last = 0
  /** Since when only the server can say what is left; 0: the count holds. */
  private unsure = 0
  private timer?: ReturnType<typeof setInterval>
  /** What both have been told of the time already. */
  private readonly said = new Set<string>()
  private readonly unlisten: () => void

  constructor(private readonly talk: Talk) {
    super()
    this.unlisten = whenShownAgain(() => this.counted && this.tick())
  }

  /** What the server says; `expected`: the consultation that the chat was opened for. */
  take(data: OpenConsultation, expected?: Code) {
    this.pause()
    const { scConsultId = null, dueTime, dueTimeHos, imAutoFinishTime, aheadTime } = data
    const [own, hard, ahead] = [dueTime, dueTimeHos, aheadTime].map((time) => (Number(time) || 0) * SECOND)
    const isTimed = own > 0 || hard > 0
    const isOther = isTimed && expected !== undefined && String(expected) !== String(scConsultId)
    this.other = isOn(data.isChatOpen) && isOther ? scConsultId : null
    this.isHideInputForm = !isOn(data.isChatOpen) || isOther
    this.scConsultId = this.isHideInputForm ? null : scConsultId
    if (this.isHideInputForm) return false
    this.isShowRightBtn = isTimed
    const mayLast = Number(imAutoFinishTime) > 0
    if (own > 0 || (mayLast && hard > 0)) this.start({ own, hard, ahead, mayLast })
    return isTimed
  }

  private start(times: { own: number; hard: number; ahead: number; mayLast: boolean }) {
    this.last = Date.now()
    this.unsure = 0
    this.counted = { ...times, from: this.last }
    this.timer = setInterval(() => this.tick(), SECOND)
    this.tick(true)
  }
  /** The screen is left: the server knows the time when one comes back. */
  pause() {
    clearInterval(this.timer)
    this.counted = null
    this.isShowClock = this.isShowRightBtn = false
  }
  stop() {
    this.pause()
    this.ended++
    this.scConsultId = null
    this.isHideInputForm = true
  }
  end() {
    this.pause()
    this.unlisten()
  }

  private tick(isFirst = false) {
    if (!this.counted || document.visibilityState === 'hidden') return
    const now = Date.now()
    const isGap = Math.abs(now - this.last) > GAP
    this.last = now
    if (isGap || (this.unsure && now - this.unsure > ASK_AGAIN)) {
      this.unsure = now
      this.talk.ask()
    }

    const { from, own, hard, ahead, mayLast } = this.counted
    const [ownLeft, hardLeft] = [own, hard].map((time) => time - (now - from))
    this.isShowClock = ownLeft > 0
    this.remainTime = clockText(Math.ceil(Math.max(ownLeft, 0) / SECOND))
    if (this.unsure) return

    if (ownLeft > 0) {
      if (!mayLast && ownLeft <= ahead) this.sayClosing()
    } else if (mayLast && hardLeft > 0) {
      if (!isFirst || hardLeft > ahead)
        this.say('timeUp', '您的咨询时限已到，请尽快完成交流，医生随时可以结束此次咨询。')
      if (hardLeft <= ahead) this.sayClosing()
    } else {
      const id = this.scConsultId!
      this.stop()
      this.talk.end(id)
    }
  }
  private sayClosing() {
    this.say('closing', '温馨提示：订单即将自动关闭')
  }
  /** Once for each consultation. */
  private say(key: string, chinese: string) {
    const mark = `${this.scConsultId} ${key}`
    if (this.said.has(mark)) return
    this.said.add(mark)
    this.talk.say(textsOf('personal_chat')(key, chinese))
  }
}
