import type { Topic } from '../../src/modules/business/patients_group/follow_up/QuestionnaireSurveyService'
import { Refusal, store } from '../core/operations'
import { accountByPhone } from './accounts'
import { doctorsOf } from './departments'
import { doctorAccount } from './people'

/** A patient who has asked a doctor to be taken on. */
interface Relation {
  userId: string
  userVsId: string
  visitName: string
  yxUser: string
  /** Absent: taken on long ago. */
  askedAt?: number
}
/** So long a doctor takes to answer. */
const THINKING = 20_000
/** 1: the doctor has not answered yet, 2: they have taken the patient on. */
export const statusOf = ({ askedAt = 0 }: Relation) => (Date.now() - askedAt < THINKING ? 1 : 2)

/** The doctors of the patients of the account that the README names. */
const firstRelations = (): Relation[] => {
  const { record, patients } = accountByPhone('13800138000')!
  const of = (place: number, doctorCode: string): Relation => ({
    userId: record.USER_ID,
    userVsId: patients[place].USER_VS_ID,
    visitName: patients[place].OFTEN_NAME!,
    yxUser: doctorAccount(doctorCode),
  })
  return [
    of(0, doctorsOf('2101', '210101')[0].DOCTOR_CODE),
    of(2, doctorsOf('2101', '210112')[0].DOCTOR_CODE),
    // The family doctor of the mother.
    of(1, doctorsOf('2101', '210101')[2].DOCTOR_CODE),
  ]
}
export const relations = store(firstRelations)

export const relationOf = (userId: string, yxUser: string) =>
  relations.value.find((one) => one.userId === userId && one.yxUser === yxUser)

// What doctors ask after a visit

type Question = [name: string, kind: 'one' | 'several' | 'words', isNeeded: boolean, items?: string[]]
const questions: Record<string, Question[]> = {
  近一周的情况: [
    ['您感觉恢复得怎么样？', 'one', true, ['明显好转', '略有好转', '没有变化', '加重了']],
    ['有没有以下不适？（可多选）', 'several', false, ['头晕', '乏力', '食欲不好', '睡眠不好']],
  ],
  用药: [
    ['有没有按医嘱服药？', 'one', true, ['每天按时服用', '偶尔忘记', '已自行停药']],
    ['还有什么想告诉医生的？', 'words', false],
  ],
}
const KINDS = { one: '01700010', several: '01700020', words: '01700030' }

interface Answered {
  templateList: { topicList: Pick<Topic, 'scTopicId' | 'objectAnswer' | 'subjectAnswer'>[] }[]
}
/** Answers by the patient and the doctor. */
const answers = store(() => new Map<string, Answered>())

export function formOf({ userVsId, visitName, yxUser }: Relation) {
  const id = `${userVsId}-${yxUser}`
  const answered = answers.value.get(id)
  const given = new Map(
    answered?.templateList.flatMap(({ topicList }) => topicList).map((topic) => [topic.scTopicId, topic]),
  )
  return {
    visitName,
    visitStatus: answered ? 2 : 1,
    scRecordId: id,
    zenthRecordId: id,
    templateList: Object.entries(questions).map(([templateName, topics], template) => ({
      scTemplateId: template + 1,
      zenthTemplateId: template + 1,
      templateName,
      topicList: topics.map(([topicName, kind, isFacing, items = []], topic) => {
        const scTopicId = (template + 1) * 10 + topic
        return {
          scTopicId,
          zenthTopicId: scTopicId,
          topicName,
          topicType: KINDS[kind],
          isFacing,
          itemList: items.map((itemName, item) => ({ scItemId: scTopicId * 10 + item, itemName })),
          objectAnswer: given.get(scTopicId)?.objectAnswer ?? '',
          subjectAnswer: given.get(scTopicId)?.subjectAnswer ?? '',
        }
      }),
    })),
  }
}

export function handIn(id: string, answer: Answered) {
  if (answers.value.has(id)) throw new Refusal('该问卷已提交')
  answers.value.set(id, answer)
}
