import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { OnReply } from '@/common/LoadedRecord'
import type { Code } from '@/common/records'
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
  objectAnswer?: string | null
  /** Words. */
  subjectAnswer?: string | null
}
export interface QuestionnaireTemplate {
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
export const idsIn = ({ objectAnswer }: Topic) => (objectAnswer ? objectAnswer.split(',') : [])

const answerOf = (topic: Topic) => {
  const { scTopicId, zenthTopicId, objectAnswer, subjectAnswer, itemList } = topic
  const ticked = (itemList ?? []).filter(({ isChecked }) => isChecked).map(({ scItemId }) => scItemId)
  return {
    scTopicId,
    zenthTopicId,
    objectAnswer: objectAnswer || ticked.join(),
    subjectAnswer: subjectAnswer?.trim() ?? '',
  }
}
export const isMissing = (topic: Topic) => {
  const { objectAnswer, subjectAnswer } = answerOf(topic)
  return !!topic.isFacing && !objectAnswer && !subjectAnswer
}

/** Questionnaires after a visit. */
export class QuestionnaireSurveyService extends Live {
  constructor(private readonly http: HttpServiceBus) {
    super()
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

  /** `onLost`: nobody can say whether it has arrived. */
  submitAnswer(
    { hospitalId, scRecordId, zenthRecordId, templateList }: BackVisitForm,
    onDone: () => void,
    onLost: () => void,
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
      onError: onLost,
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
  .params(['HttpServiceBus'])
  .action((...services) => new QuestionnaireSurveyService(...services))
  .build()
