import { now } from '@/common/dates'
import type { ServerResult } from '@/app/HttpServiceBusService'
import { LoadedRecord, type OnReply } from '@/common/LoadedRecord'
import { type RatedItem, Rating } from '@/common/Rating'
import type { Code } from '@/common/records'
import type { Matter } from '@/common/UnansweredService'
import '@/common/UnansweredService'
import { Sending } from '@/common/Sending'
import { textsOf } from '@/common/text'
import { injector } from '@/screen_framework/injector'
import { Live, type Scope } from '@/screen_framework/scope'
import '@/vumo_framework/VumoMessageService'

/** One item as the server lists it; it goes back as it came, with its score. */
export interface SurveyItem extends RatedItem {
  ITEM_NAME?: string
  /** Not empty: a choice that must be made, in place of stars. */
  SPECIAL_TYPE?: string | null
  /** Of a saved one. */
  CREATE_DATE?: string
}

/** What is asked; once it is rated, what was said. */
export interface SurveyContent {
  items: SurveyItem[]
  score?: Code | null
  /** "YYYY/MM/DD" */
  day?: string
  comment?: string | null
  /** What was added later. */
  appended?: string | null
  appendedAt?: string | null
}

export interface SurveyAnswers {
  items: SurveyItem[]
  comment: string
}

/** One side of a visit that patients rate, its doctor or the hospital, and the server that asks them about it. */
export interface SurveySubject<Visit> {
  /** For items that the patient leaves out. */
  readonly defaultStars: number
  readonly texts: {
    /** Some have no stars. */
    incomplete: string
    /** The patient turns to the other side of the visit. */
    leaving: string
    done: string
  }
  isRated(visit: Visit): boolean
  load(visit: Visit, onReply: OnReply<SurveyContent>, onError?: () => void): void
  /** Whether the server would like to read why. */
  check?(visit: Visit, answers: SurveyAnswers, onDone: (isPoor: boolean) => void): void
  /** The hospital confirms also what is sent on the way to the other side. */
  readonly confirmsAlways?: boolean
  /** By what an unanswered rating is known again. */
  matterOf(visit: Visit): Matter
  /** Marks the visit as rated. */
  save(visit: Visit, answers: SurveyAnswers, onAnswer: (answer: Saved | null) => void): void
  /** True when the hospital has a rating already, which marks the visit; null: it has none; undefined: nobody can say. */
  look(visit: Visit, onFound: (isRated: true | null | undefined) => void): void
}

/** What the server answers, with the score. */
export type Saved = Pick<ServerResult<Code | null>, 'success' | 'message' | 'data'>

/** After a rating that was not answered: null when it is known not to have arrived. */
export function lostText(found: null | undefined) {
  const text = textsOf('satisfaction_menu')
  return found === null
    ? text('notSent', '评价没有提交成功，请再试一次')
    : text('unknown', '网络不稳定，还不知道评价是否已提交，请稍后再试')
}

export const today = () => now().format('YYYY/MM/DD')

/** What a patient says of one side of a visit. */
export class Survey<Visit extends object = object> extends Live {
  rating = new Rating<SurveyItem>()
  readonly sending = new Sending()
  readonly content: LoadedRecord<SurveyContent>

  constructor(
    private readonly screen: Scope,
    private readonly subject: SurveySubject<Visit>,
    readonly visit: Visit,
    /** What is asked, if that is known already. */
    items?: SurveyItem[],
  ) {
    super()
    this.content = new LoadedRecord(
      'opened',
      (onReply, onError) => {
        const show: OnReply<SurveyContent> = (reply) => {
          // One that comes late must not take away what was typed meanwhile.
          if (!onReply(reply)) return
          const { items = [], comment } = reply.data ?? {}
          this.rating = new Rating(items, subject.defaultStars < 5)
          this.rating.comment = comment ?? ''
        }
        if (items && !this.isRated) show({ success: true, data: { items } })
        else subject.load(visit, show, onError)
      },
      { empty: textsOf('satisfaction_menu')('noItems', '这里没有可以评价的项目') },
    )
  }

  get isRated() {
    return this.subject.isRated(this.visit)
  }
  /** Place of the first choice that must be made and was not; 0 when there is none. */
  private get missing() {
    return this.rating.items.findIndex((item) => item.SPECIAL_TYPE && !this.rating.isAnswered(item)) + 1
  }

  private get message() {
    return injector.get('VumoMessageService')
  }
  private tell(content: string, onOk?: () => void) {
    const text = textsOf('commonText')
    this.message.message({
      title: text('warmTipMsg', '温馨提示'),
      content,
      okText: text('iknowMsg', '我知道了'),
      onOk,
    })
  }
  private ask(content: string, okText: string, cancelText: string, onSelect: (isOk: boolean) => void) {
    const title = textsOf('commonText')('warmTipMsg', '温馨提示')
    const answer = (isOk?: boolean) => isOk !== undefined && onSelect(isOk)
    this.message.confirm({ title, content, okText, cancelText, onSelect: answer })
  }

  submit() {
    const text = textsOf('satisfaction_menu')
    if (this.missing)
      return this.tell(text('hospital_hospital.selectOne', '请选择第{{index}}项！', { index: this.missing }))
    const send = () => this.send(() => this.tell(this.subject.texts.done))
    if (this.rating.isComplete) return send()
    const [yes, no] = [text('submit', '提交'), text('goOn', '继续评价')]
    this.ask(this.subject.texts.incomplete, yes, no, (isOk) => isOk && send())
  }

  /** Before the patient turns to the other side of the visit: what they have begun can be sent. */
  leave(go: () => void) {
    if (this.isRated || this.sending.isBusy || !this.rating.hasInput) return go()
    const text = textsOf('satisfaction_menu')
    if (this.missing)
      return this.ask(
        text('weiPingJiaMenuAlert', '您有未评价的必选项目，是否留在本页面继续评价？'),
        text('goOn', '继续评价'),
        text('leave', '离开'),
        (isOk) => isOk || go(),
      )
    const [yes, no] = [text('submit', '提交'), text('notNow', '暂不提交')]
    this.ask(this.subject.texts.leaving, yes, no, (isOk) => {
      if (!isOk) return go()
      this.send(() => {
        if (this.subject.confirmsAlways) this.tell(this.subject.texts.done, this.screen.whileShown(go))
        else go()
      })
    })
  }

  private send(onSaved: () => void) {
    this.rating.complete(this.subject.defaultStars)
    const { subject, visit, answers } = this
    this.sending.start(() => {
      if (!subject.check) return this.save(onSaved)
      subject.check(visit, answers, (isPoor) => {
        if (isPoor && !answers.comment && this.screen.$isShown) this.askWhy(onSaved)
        else this.save(onSaved)
      })
    })
  }
  private get answers(): SurveyAnswers {
    const { items, comment } = this.rating
    return { items, comment }
  }

  private askWhy(onSaved: () => void) {
    const text = textsOf('commonText')
    this.ask(
      textsOf('satisfaction_menu')(
        'satisfaction.selectAlertTxt',
        '就医体验不满意？写下您的评价意见可以帮助医院提升医疗服务哦~',
      ),
      text('backwriteMsg', '去填写'),
      text('upMsg', '坚持提交'),
      (isOk) => {
        if (isOk) this.rating.askForComment()
        else this.sending.start(() => this.save(onSaved))
      },
    )
  }

  private save(onSaved: () => void) {
    const release = this.sending.hold()
    void this.sendOnce()
      .then((isSaved) => isSaved && this.screen.$isShown && onSaved())
      .finally(release)
  }
  /** An answer may get lost after the hospital has taken the rating: then what it has counts. */
  private async sendOnce() {
    const { subject, visit, content, answers } = this
    const { reply, found } = await injector.get('UnansweredService').send(subject.matterOf(visit), null, {
      send: () => new Promise<Saved | null>((resolve) => subject.save(visit, answers, resolve)),
      look: () => new Promise<true | null | undefined>((resolve) => subject.look(visit, resolve)),
    })
    if (reply?.success) {
      const { items, comment } = answers
      content.data = { items, comment, score: items.length ? reply.data : null, day: today() }
    } else if (found) content.loadOther()
    else if (reply) this.message.refused(reply)
    else if (this.screen.$isShown) this.message.refused(null, lostText(found))
    return !!(reply?.success || found)
  }
}
