import { Current } from '@/common/Current'
import { isCode } from '@/common/flags'
import { LoadedRecord } from '@/common/LoadedRecord'
import { leaveScreen, onBack } from '@/common/navigation'
import { ScrollArea } from '@/common/ScrollArea'
import { Sending } from '@/common/Sending'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import type { RecordOf } from '@/screen_framework/states'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import {
  type BackVisitForm,
  idsIn,
  isMissing,
  isOneOf,
  type QuestionnaireQuery,
  QuestionnaireSurveyService,
  type Topic,
  type TopicItem,
  topicsIn,
} from './QuestionnaireSurveyService'

const STATE = 'questionnaire_survey'
const [OPEN, HANDED_IN] = [1, 2]

declare module '@/screen_framework/states' {
  interface Opened {
    questionnaire_survey: {
      queryQuestionInfoParams: QuestionnaireQuery
      /** Who is told of it once it is handed in. */
      receiverInfo: RecordOf<'personal_chat'>['receiverInfo']
      /** As the patient has filled it in so far. */
      form?: BackVisitForm
      isOwn?: () => boolean
    }
  }
}

/** What a doctor asks a patient after the visit. */
export class QuestionnaireSurveyController extends Scope {
  readonly form: LoadedRecord<BackVisitForm>
  readonly sending = new Sending()
  /** The answer to an attempt was lost. */
  private isUncertain = false
  private readonly opened
  private readonly page = new ScrollArea(this)

  constructor(
    private readonly router: Router,
    private readonly message: VumoMessageService,
    private readonly service: QuestionnaireSurveyService,
    current: Current,
  ) {
    super()
    const opened = router.opened(STATE)
    this.opened = opened
    opened.isOwn ??= current.mark('user')
    this.form = new LoadedRecord<BackVisitForm>(
      'opened',
      (onReply, onError) => {
        // The answers outlive the screen.
        if (opened.form) return onReply({ success: true, data: opened.form })
        service.queryQuestionInfo(
          opened.queryQuestionInfoParams ?? {},
          (reply) => {
            // Without questions there is nothing to hand in.
            const data = topicsIn(reply.data).length ? reply.data : null
            if (!onReply({ ...reply, data }) || !this.form.data) return
            opened.form = this.form.data
            if (this.isOpen) service.restoreAnswers(this.form.data)
            this.restoreTicks()
          },
          onError,
        )
      },
      { empty: textsOf(STATE)('empty', '暂无需要填写的问卷') },
    )
    onBack(() => this.back())
  }

  readonly isOwn = () => !!this.opened.isOwn?.()

  get isOpen() {
    return isCode(this.form.data?.visitStatus, OPEN)
  }
  get person() {
    const { sex, age } = this.form.data ?? {}
    const sexes: Record<string, string> = { 1: '男', 2: '女' }
    return [sexes[String(sex)] ?? sex, isCode(age, Number(age)) ? `${age}岁` : age].filter(Boolean).join(' ')
  }
  get topics() {
    return topicsIn(this.form.data)
  }
  private restoreTicks() {
    if (!isCode(this.form.data?.visitStatus, OPEN, HANDED_IN)) return
    for (const topic of this.topics)
      for (const item of topic.itemList ?? []) item.isChecked = idsIn(topic).includes(String(item.scItemId))
  }

  hintFor({ isFacing }: Topic) {
    if (!this.isOpen) return ''
    return isFacing ? textsOf(STATE)('wordsNeeded', '请填写（必答）') : textsOf(STATE)('words', '请填写')
  }
  choose(topic: Topic, item: TopicItem) {
    if (!this.isOpen) return
    const isChecked = isOneOf(topic) || !item.isChecked
    if (isOneOf(topic)) for (const other of topic.itemList ?? []) other.isChecked = false
    item.isChecked = isChecked
    topic.objectAnswer = ''
    this.service.keepAnswers(this.form.data!)
  }
  write(topic: Topic, words: string) {
    if (!this.isOpen) return
    topic.subjectAnswer = words
    this.service.keepAnswers(this.form.data!)
  }

  submit() {
    const form = this.form.data
    if (!form) return
    const missing = this.topics.find(isMissing)
    if (missing) return this.askFor(missing)
    this.sending.start(() =>
      this.service.submitAnswer(
        form,
        () => this.finish(),
        (isLost) => this.lookUp(isLost),
      ),
    )
  }
  /** It may have been handed in all the same: here, when an answer was lost, or on another device. */
  private lookUp(isLost: boolean) {
    this.isUncertain ||= isLost
    this.service.queryQuestionInfo(
      this.opened.queryQuestionInfoParams ?? {},
      ({ data }) => {
        if (!isCode(data?.visitStatus, HANDED_IN) || !this.isOwn()) return
        if (this.isUncertain) this.finish()
        else this.showHandedIn()
      },
      () => {},
    )
  }
  private showHandedIn() {
    this.forgetAnswers()
    this.form.load()
  }
  private forgetAnswers() {
    if (this.form.data) this.service.forgetAnswers(this.form.data)
    this.opened.form = undefined
  }
  private askFor({ scTopicId }: Topic) {
    this.message.message({
      title: textsOf('update_user')('sms', '消息'),
      content: textsOf(STATE)('incomplete', '为了帮助医生全面了解您的就医情况，请完成全部问题后提交。'),
      okText: textsOf('custom_patient')('iRealKnow', '我知道了！'),
      onOk: () => this.page.toElement(`[data-topic="${scTopicId}"]`, true),
    })
  }

  /** The talk with the doctor goes on, who is told of it there. */
  private finish() {
    const { receiverInfo } = this.opened
    if (!this.isOwn()) return
    if (!this.$isShown || !receiverInfo) return this.showHandedIn()
    this.forgetAnswers()
    this.router.makeBehindCurrent()
    this.router.go('personal_chat', { receiverInfo, isFromQuestionnairePageFlag: true })
  }

  private back() {
    if (!this.isOpen || !this.isOwn()) return leaveScreen()
    this.message.confirm({
      title: textsOf('set_up')('sms', '消息'),
      content: textsOf(STATE)('giveUpQuestion', '您还未完成随访单的提交，确认放弃？'),
      cancelText: textsOf(STATE)('giveUp', '放弃'),
      okText: textsOf(STATE)('goOn', '继续填写'),
      onSelect: (isOk) => {
        if (isOk !== false) return
        this.forgetAnswers()
        leaveScreen()
      },
    })
  }
}

VumoModule()
  .group('vumo.helvaran.patients_group.questionnaire_survey.controller')
  .type('controller')
  .name('QuestionnaireSurveyController')
  .params(['Router', 'VumoMessageService', 'QuestionnaireSurveyService', 'Current'])
  .action((...services) => new QuestionnaireSurveyController(...services))
  .build()
