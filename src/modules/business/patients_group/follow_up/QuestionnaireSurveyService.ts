import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { HttpServiceBus } from '@/app/HttpServiceBus'
import { Current } from '@/common/Current'
import { isSameId } from '@/common/flags'
import type { OnReply } from '@/common/LoadedRecord'
import type { Code } from '@/common/records'
import { attempt } from '@/screen_framework/exception'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { tellRefusal } from '../refusal'

/** Whose questions by which doctor. */
export interface QuestionnaireQuery {
  hospitalId?: string
  deptCode?: string
  doctorCode?: string
  scUserId?: string
  scUserVsId?: string
  scRecordId?: Code
}

export interface TopicItem {
  scItemId: Code
  itemName?: string
  /** Ticked here. */
  isChecked?: boolean
}
export interface Topic {
  scTopicId: Code
  zenthTopicId?: Code
  topicName?: string
  /** "01700010" and "01700040": one item, "01700020" and "01700050": several; any other: words. */
  topicType?: string
  /** It has to be answered. */
  isFacing?: boolean
  itemList?: TopicItem[] | null
  /** Ids of items, joined by ",". */
  objectAnswer?: Code | null
  /** Words. */
  subjectAnswer?: Code | null
}
interface QuestionnaireTemplate {
  scTemplateId: Code
  zenthTemplateId?: Code
  templateName?: string
  topicList?: Topic[] | null
}
/** What a hospital asks a patient after a visit. */
export interface BackVisitForm {
  visitName?: string
  sex?: Code
  age?: Code
  /** 1: to be filled in, 2: handed in. */
  visitStatus?: Code
  hospitalId?: string
  scRecordId?: Code
  zenthRecordId?: Code
  templateList?: QuestionnaireTemplate[] | null
}

const [ONE, SEVERAL] = [
  ['01700010', '01700040'],
  ['01700020', '01700050'],
]
export const isOneOf = ({ topicType = '' }: Topic) => ONE.includes(topicType)
export const isChoice = (topic: Topic) => isOneOf(topic) || SEVERAL.includes(topic.topicType ?? '')
export const idsIn = ({ objectAnswer }: Topic) => (objectAnswer ? String(objectAnswer).split(',') : [])

const answerOf = (topic: Topic) => {
  const { scTopicId, zenthTopicId, objectAnswer, subjectAnswer, itemList } = topic
  const ticked = (itemList ?? []).filter(({ isChecked }) => isChecked).map(({ scItemId }) => scItemId)
  return {
    scTopicId,
    zenthTopicId,
    objectAnswer: objectAnswer || ticked.join(),
    subjectAnswer: String(subjectAnswer ?? '').trim(),
  }
}
export const isMissing = (topic: Topic) => {
  const { objectAnswer, subjectAnswer } = answerOf(topic)
  return !!topic.isFacing && !objectAnswer && !subjectAnswer
}

export const topicsIn = (form?: BackVisitForm | null) =>
  (form?.templateList ?? []).flatMap(({ topicList }) => topicList ?? [])

/** Answers that were not handed in yet, by whose they are and to which questionnaire. */
type Drafts = Record<string, ReturnType<typeof answerOf>[] | undefined>
const { QUESTIONNAIRE_ANSWERS } = CACHE_CONSTANTS.STORAGE_CACHE

/** Questionnaires after a visit. */
export class QuestionnaireSurveyService extends Live {
  constructor(
    private readonly http: HttpServiceBus,
    private readonly caches: CacheServiceBus,
    private readonly current: Current,
  ) {
    super()
  }

  // Phones end apps that lie behind others: the device keeps what was answered so far.

  private get storage() {
    return this.caches.getStorageCache()
  }
  private ownerOf({ hospitalId, scRecordId, visitName }: BackVisitForm) {
    return scRecordId ? JSON.stringify([this.current.user.USER_ID, hospitalId, scRecordId, visitName]) : ''
  }
  private get drafts() {
    return this.storage.get<Drafts>(QUESTIONNAIRE_ANSWERS) ?? {}
  }
  private keep(form: BackVisitForm, answers?: Drafts[string]) {
    const owner = this.ownerOf(form)
    // A full store must not keep anybody from answering.
    if (owner) attempt(() => this.storage.set(QUESTIONNAIRE_ANSWERS, { ...this.drafts, [owner]: answers }))
  }
  keepAnswers(form: BackVisitForm) {
    this.keep(form, topicsIn(form).map(answerOf))
  }
  restoreAnswers(form: BackVisitForm) {
    const draft = this.drafts[this.ownerOf(form)]
    if (!draft) return
    topicsIn(form).forEach((topic, place) => {
      const { scTopicId, objectAnswer, subjectAnswer } = draft[place] ?? {}
      // The hospital may have changed its questions.
      if (isSameId(scTopicId, topic.scTopicId)) Object.assign(topic, { objectAnswer, subjectAnswer })
    })
  }
  forgetAnswers(form: BackVisitForm) {
    this.keep(form)
  }

  queryQuestionInfo(query: QuestionnaireQuery, onSuccess: OnReply<BackVisitForm>, onError: () => void) {
    const { hospitalId, deptCode, doctorCode, scUserId, scUserVsId, scRecordId } = query
    this.http.connect<BackVisitForm | null>({
      url: 'third:backVisitFormForApp/get/BackVisitForm',
      params: { hospitalId, deptCode, doctorCode, scUserId, scUserVsId, scRecordId },
      showLoading: false,
      onSuccess,
      onError,
    })
  }

  /** `onFail` learns whether the answer was lost: nobody can say then whether it has arrived. */
  submitAnswer(
    { hospitalId, scRecordId, zenthRecordId, templateList }: BackVisitForm,
    onDone: () => void,
    onFail: (isLost: boolean) => void,
  ) {
    const answer = {
      ...{ hospitalId, scRecordId, zenthRecordId },
      templateList: (templateList ?? []).map(({ scTemplateId, zenthTemplateId, topicList }) => ({
        ...{ scTemplateId, zenthTemplateId },
        topicList: (topicList ?? []).map(answerOf),
      })),
    }
    this.http.connect({
      url: 'third:backVisitFormForApp/save/saveBackVisitFormInfo',
      type: 'POST',
      params: { postData: JSON.stringify(answer) },
      ...tellRefusal(),
      onSuccess: onDone,
      onRefused: () => onFail(false),
      onError: () => onFail(true),
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    QuestionnaireSurveyService: QuestionnaireSurveyService
  }
}

VumoModule()
  .group('vumo.helvaran.patients_group.questionnaire_survey.service')
  .type('service')
  .name('QuestionnaireSurveyService')
  .params(['HttpServiceBus', 'CacheServiceBus', 'Current'])
  .action((...services) => new QuestionnaireSurveyService(...services))
  .build()
