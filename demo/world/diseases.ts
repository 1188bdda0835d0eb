/** What the disease guide knows. The texts are made up for the demo and advise nobody. */
interface Disease {
  id: string
  name: string
  /** The kinds of department that treat it. */
  departments: string[]
  /**
   * The first entry is the summary, and the chapters follow in the order of their keys. Each
   * liInfo is an HTML fragment, not plain text.
   */
  texts: { liName: string; liInfo: string }[]
}

/**
 * Summary and chapter lines go into the HTML as they are, so they may hold markup such as bold
 * tags, and a literal angle bracket in them would be read as markup. Without chapters the texts
 * consist of the summary alone, as with D003.
 */
const disease = (
  id: string,
  name: string,
  departments: string[],
  summary: string,
  chapters: Record<string, string[]> = {},
): Disease => ({
  id,
  name,
  departments,
  texts: [
    { liName: '概述', liInfo: `<p>${summary}</p>` },
    ...Object.entries(chapters).map(([liName, lines]) => ({
      liName,
      liInfo: `<ul>${lines.map((line) => `<li>${line}</li>`).join('')}</ul>`,
    })),
  ],
})

/**
 * The keys become chapter titles. D001 takes the whole object and D002 only the daily advice, so
 * an edit to that list shows in both.
 */
const diabetes = {
  常见表现: ['口渴、喝水多、小便多', '吃得多却体重下降', '伤口愈合慢、视物模糊'],
  就诊准备: ['抽血当天空腹 8 小时以上', '带上近期血糖记录和正在吃的药'],
  日常注意: [
    '<b>规律进餐</b>，主食粗细搭配',
    '每周至少运动 5 天，每次 30 分钟',
    '按医生安排复查，不自行停药',
  ],
}

export const diseases: Disease[] = [
  disease(
    'D001',
    '2型糖尿病',
    ['内分泌科'],
    '2型糖尿病是一种以血糖长期偏高为特点的<b>慢性病</b>，与体重、饮食和家族史有关。早期往往没有感觉，多在体检时发现；控制好血糖，可以像普通人一样生活。',
    diabetes,
  ),
  disease(
    'D002',
    '妊娠期糖尿病',
    ['产科', '内分泌科'],
    '妊娠期糖尿病是怀孕后才出现的血糖升高，一般在孕 24 至 28 周通过糖耐量检查发现。多数人靠饮食和运动就能控制，产后恢复正常。',
    { 日常注意: diabetes['日常注意'] },
  ),
  disease(
    'D003',
    '糖尿病视网膜病变',
    ['眼科', '内分泌科'],
    '血糖长期偏高会损伤眼底的小血管。糖尿病患者应每年检查一次眼底。',
  ),
  disease('D004', '糖尿病足', ['内分泌科', '骨科'], '足部麻木、破溃后难以愈合，需要尽早就诊。'),
  disease(
    'D005',
    '高血压',
    ['心血管内科'],
    '在安静状态下多次测量，血压达到或超过 140/90 毫米汞柱时，应到医院进一步检查。',
    {
      日常注意: ['每天食盐不超过 5 克', '早晚各测一次血压并记录', '戒烟限酒，保持充足睡眠'],
    },
  ),
  disease(
    'D006',
    '冠心病',
    ['心血管内科'],
    '供应心脏的血管变窄，活动后可能胸闷、胸痛。突发持续胸痛请立即拨打 120。',
  ),
  disease('D007', '近视', ['眼科'], '看远处不清楚，看近处清楚。青少年应每半年检查一次视力。'),
  disease(
    'D008',
    '颈椎病',
    ['骨科', '针灸推拿科', '康复医学科'],
    '长期低头、久坐会使颈部肌肉和椎间盘劳损，出现颈肩酸痛、手麻。',
  ),
  disease('D009', '湿疹', ['皮肤科'], '皮肤反复出现红斑、丘疹并伴有瘙痒，不会传染。'),
  disease('D010', '慢性胃炎', ['消化内科', '中医科'], '上腹不适、饱胀、反酸是常见的表现，确诊需要做胃镜。'),
]

/**
 * Gives undefined for a missing or unknown id, which the caller has to handle.
 */
export const diseaseOf = (id?: string) => diseases.find((known) => known.id === id)
