/*
 * Answers a simple symptom check from a fixed table: a part of the body leads to symptoms, and a
 * symptom to possible diseases with their departments. A symptom's id is its position in the
 * flattened table, which partsOf and diseasesFor both rely on. Inserting or moving a symptom
 * therefore shifts the ids that follow.
 */
import { allKinds } from './departments'
import { diseases } from './diseases'

/** For each part of the body its symptoms, each with what it may be: the demo advises nobody. */
const symptoms: Record<string, Record<string, string[]>> = {
  头部: {
    头痛: ['偏头痛', '高血压', '颈椎病'],
    头晕: ['高血压', '颈椎病', '贫血'],
    失眠: ['失眠症', '焦虑状态'],
  },
  眼部: {
    视物模糊: ['近视', '白内障', '糖尿病视网膜病变'],
    眼睛干涩: ['干眼症', '近视'],
    眼睛红痒: ['结膜炎', '干眼症'],
  },
  耳部: { 耳鸣: ['中耳炎', '高血压'], 耳朵疼: ['中耳炎'] },
  鼻部: { 流鼻涕: ['过敏性鼻炎', '上呼吸道感染'], 鼻塞: ['过敏性鼻炎', '上呼吸道感染'] },
  口部: { 牙痛: ['龋齿', '牙周炎'], 牙龈出血: ['牙周炎'], 嗓子疼: ['上呼吸道感染'] },
  面部: { 起痘: ['痤疮', '湿疹'], 面部发红: ['湿疹'] },
  颈部: { 脖子酸痛: ['颈椎病'], 脖子变粗: ['甲状腺结节'] },
  乳房: { 乳房胀痛: ['乳腺增生'], 摸到肿块: ['乳腺增生'] },
  胸部: {
    胸闷: ['冠心病', '焦虑状态', '支气管哮喘'],
    咳嗽: ['上呼吸道感染', '支气管哮喘'],
    心慌: ['心律失常', '焦虑状态'],
  },
  腹部: { 胃痛: ['慢性胃炎', '胆囊结石'], 腹泻: ['急性肠炎'], 反酸: ['慢性胃炎'] },
  肘部: { 肘部疼痛: ['肌腱炎', '骨折'] },
  手部: { 手麻: ['颈椎病', '2型糖尿病'], 手上起皮: ['湿疹'] },
  腕部: { 手腕疼痛: ['肌腱炎', '骨折'] },
  上臂: { 抬不起胳膊: ['肩周炎', '颈椎病'] },
  髋部: { 髋部疼痛: ['骨关节炎', '骨折'] },
  阴部: { 小便疼痛: ['尿路感染'], 尿频: ['尿路感染', '2型糖尿病'] },
  大腿: { 大腿麻木: ['腰椎间盘突出'], 大腿拉伤: ['肌腱炎'] },
  膝部: { 膝盖疼: ['骨关节炎', '肌腱炎'], 膝盖肿: ['骨关节炎', '痛风'] },
  小腿: { 小腿抽筋: ['骨质疏松'], 小腿浮肿: ['慢性肾炎', '冠心病'] },
  脚踝: { 扭伤: ['肌腱炎', '骨折'] },
  脚部: { 脚趾红肿: ['痛风'], 脚麻: ['2型糖尿病', '腰椎间盘突出'], 伤口不愈合: ['糖尿病足'] },
  腰背部: { 腰痛: ['腰椎间盘突出', '尿路感染'], 背痛: ['颈椎病', '冠心病'] },
  臀部: { 坐久了疼: ['腰椎间盘突出'], 便血: ['痔疮'] },
  下臂: { 前臂酸痛: ['肌腱炎', '颈椎病'] },
  其他: { 发热: ['上呼吸道感染', '急性肠炎'], 乏力: ['贫血', '2型糖尿病'], 皮肤瘙痒: ['湿疹'] },
}
/** Only one figure has breasts. */
const isOf = (role: string | undefined, part: string) => part !== '乳房' || role === 'w'

/**
 * Flattened before any filtering by role, so a symptom has the same id for every role.
 */
const all = Object.entries(symptoms).flatMap(([bodyName, list]) =>
  Object.entries(list).map(([name, found]) => ({ bodyName, name, found })),
)
/**
 * Positions start at 0 and ids at 1: position 0 becomes S001, position 11 becomes S012.
 */
const idOf = (at: number) => `S${String(at + 1).padStart(3, '0')}`

export const partsOf = (role?: string) =>
  Object.keys(symptoms)
    .filter((part) => isOf(role, part))
    .map((bodyName) => ({
      bodyName,
      symptoms: all.flatMap((one, at) =>
        one.bodyName === bodyName ? [{ id: idOf(at), name: one.name }] : [],
      ),
    }))

export const origins = ['突然出现', '慢慢加重', '反复发作', '受伤以后'].map((name, at) => ({
  id: `O${at + 1}`,
  name,
}))

export const accompanying = ['发热', '疼痛加重', '肿胀', '麻木', '恶心', '乏力', '没有其他不适'].map(
  (name, at) => ({ symptomCode: `A${at + 1}`, name }),
)

/** The likeliest first; the more is named, the surer. */
export function diseasesFor(mainId = '', secondaryIds: string[]) {
  // An unknown or empty id ends in an empty list, not an error.
  const found = all.find((_, at) => idOf(at) === mainId)?.found ?? []
  // With two secondary symptoms the causes score 87.6, 70.6 and 53.6, in table order. Just the
  // number of secondary ids matters, and it stops adding after four, so 92.6 is the most.
  return found.map((name, at) => {
    // A name in the table must match an entry in diseases exactly, or this destructuring throws.
    const { id, departments } = diseases.find((disease) => disease.name === name)!
    return {
      diseaseName: name,
      diseaseCode: id,
      correlation: (82.6 - at * 17 + Math.min(secondaryIds.length, 4) * 2.5).toFixed(1),
      senior: departments.map((juniorName) => {
        // The same holds here: each department of a disease needs a namesake in allKinds.
        const { DEPT_CODE, SENIOR_CODE } = allKinds.find(({ DEPT_NAME }) => DEPT_NAME === juniorName)!
        return { juniorId: DEPT_CODE, juniorName, seniorId: SENIOR_CODE }
      }),
    }
  })
}
