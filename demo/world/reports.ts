/*
 * Builds the examination reports of the demo patients and keeps them in a store. Result lines are
 * written as compact text and parsed by line; report wraps them with an id, a date and default
 * fields, and first puts the starting set together. Reading goes through reportsOf for one
 * patient, then reportRow for the list form and picturesOf for the images. Three further stores
 * hold what patients have added, proved or switched on, and findOldReport adds one more report on
 * demand.
 */
import dayjs from 'dayjs'
import type { LabLine } from '../../src/modules/business/report_multiple/lab_lines'
import type { ReportRecord } from '../../src/modules/business/report_multiple/reports'
import { store } from '../core/operations'
import { page } from '../core/pages'
import { accountByPhone, type DemoPatient } from './accounts'
import { font, picture } from './pictures'
import { scan } from './scans'
import { serverTime } from './time'

/**
 * The fields declared here, apart from the two ids, are internal to the demo: reportRow strips
 * them. A new internal field has to be added to its list as well.
 */
export interface DemoReport extends ReportRecord {
  EXAM_ID: string
  HOSPITAL_ID: string
  USER_VS_ID: string
  /** 0 clinic, 1 inpatient. */
  source: 0 | 1
  /** Absent: the laboratory is still at work. */
  lines?: LabLine[]
  /** Pictures as base64, or where the picture is. */
  scans?: number
  address?: string
}

/** "名称|结果|单位|参考范围|H": the last part only for what the laboratory has marked. */
const line = (text: string): LabLine => {
  // Empty parts stay as empty strings, so "颜色|淡黄色||" has neither unit nor range. The default only
  // steps in when the fifth part is absent.
  const [REPORT_ITEM_NAME, RESULT, UNITS, NORMAL_RANGE, ABNORMAL_INDICATOR = ''] = text.split('|')
  return { REPORT_ITEM_NAME, RESULT, UNITS, NORMAL_RANGE, ABNORMAL_INDICATOR }
}

/**
 * The order matters: first cuts rows 3 to 9 out for the report before discharge, which are exactly
 * the ones without a mark.
 */
const bloodCount = [
  '白细胞计数|11.8|10^9/L|3.5-9.5|H',
  '中性粒细胞百分比|78.2|%|40-75|H',
  '淋巴细胞百分比|16.4|%|20-50|L',
  '单核细胞百分比|4.6|%|3-10',
  '嗜酸性粒细胞百分比|0.6|%|0.4-8.0',
  '红细胞计数|4.92|10^12/L|4.3-5.8',
  '血红蛋白|148|g/L|130-175',
  '红细胞压积|0.44|L/L|0.40-0.50',
  '平均红细胞体积|89.4|fL|82-100',
  '血小板计数|236|10^9/L|125-350',
  'C反应蛋白|18.6|mg/L|<10|H',
].map(line)

/**
 * The last row must stay a blood lipid, because findOldReport takes it alone for the old card.
 */
const liver = [
  '丙氨酸氨基转移酶|23|U/L|9-50',
  '天门冬氨酸氨基转移酶|21|U/L|15-40',
  '总胆红素|12.4|μmol/L|≤26',
  '白蛋白|44.1|g/L|40-55',
  '肌酐|71|μmol/L|57-97',
  '尿酸|338|μmol/L|208-428',
  '空腹血糖|5.2|mmol/L|3.9-6.1',
  '高密度脂蛋白胆固醇|1.32|mmol/L|>1.04',
].map(line)

/** Words in place of numbers, and nothing to compare some of them with. */
const urine = [
  '尿蛋白|阴性||阴性',
  '尿葡萄糖|阴性||阴性',
  '尿酮体|弱阳性||阴性|H',
  '颜色|淡黄色||',
  '透明度|清||',
  '比重|1.018||1.003-1.030',
].map(line)

const foods =
  '牛奶 鸡蛋清 鸡蛋黄 小麦 大豆 花生 虾 蟹 鳕鱼 三文鱼 牛肉 羊肉 猪肉 鸡肉 大米 玉米 番茄 蘑菇 芝麻 腰果'.split(
    ' ',
  )
const antibodies = [
  '特异性免疫球蛋白E抗体测定（酶联免疫捕获法）',
  '特异性IgG1抗体',
  '特异性IgG2抗体',
  '特异性IgG3抗体',
  '特异性IgG4抗体',
  '总IgG抗体',
  '激发试验指数',
  '交叉反应指数',
  '复查比值',
  '稳定性比值',
]
/** Two hundred lines with long names. */
const allergies = foods.flatMap((food, at) =>
  antibodies.map((antibody, number): LabLine => {
    // Scatters six high values over the 200 lines, at positions 5, 42, 79, 116, 153 and 190. They
    // run from 62.0 to 81.0, while the others end at 44.5 at most and so stay under the limit of
    // 50.
    const isHigh = (at * 10 + number) % 37 === 5
    return {
      REPORT_ITEM_NAME: `${food}${antibody}`,
      RESULT: isHigh ? (62 + at).toFixed(1) : (((at * 7 + number * 3) % 45) + 0.5).toFixed(1),
      UNITS: 'U/mL',
      NORMAL_RANGE: number === 6 ? '' : '<50',
      ABNORMAL_INDICATOR: isHigh ? 'H' : '',
    }
  }),
)

/**
 * The mark depends on the value: 6.0 gets none, 6.3 gets H. The series in first climbs from 5.1 in
 * steps of 0.3, so its last two reports are marked.
 */
const sugar = (value: number) => [
  line(`空腹血糖|${value.toFixed(1)}|mmol/L|3.9-6.1${value > 6.1 ? '|H' : ''}`),
]

/**
 * Each repeated heartbeat moves 190 to the right and returns to its starting height, so two of
 * them join without a jump. With the closing 100 the curve ends at x 520, inside the width of 600.
 */
const sheet = picture(
  600,
  840,
  `<rect width="600" height="840" fill="#fff"/><g ${font} fill="#1d2b36" font-size="26">
<text x="300" y="70" text-anchor="middle" font-size="34">心电图报告单</text>
<path d="M40 260${' h60 l8 -12 l8 12 h14 l6 20 l10 -110 l10 130 l6 -40 h20 l14 -24 l14 24 h20'.repeat(2)}h100" fill="none" stroke="#c62f2f" stroke-width="3"/>
<text x="40" y="420">心率：72次/分</text><text x="40" y="470">结论：窦性心律，正常心电图</text></g>`,
)

/**
 * Shared by report and first: the number goes into both EXAM_ID and LAB_TEST_NO.
 */
let lastId = 0
/**
 * The extra fields are spread last, so they replace any default, such as the source or the picture
 * status.
 */
const report = (
  person: DemoPatient,
  HOSPITAL_ID: string,
  hoursAgo: number,
  name: string,
  more: Partial<DemoReport> = {},
): DemoReport => {
  // Counted up before use, so the first report is B1 with the laboratory number 2101000001. Ids
  // follow the order of the calls: a report inserted into first shifts all later ones.
  const EXAM_ID = `B${++lastId}`
  return {
    EXAM_ID,
    HOSPITAL_ID,
    USER_VS_ID: person.USER_VS_ID,
    source: 0,
    REPORT_FLAG: 'LAB',
    EXAM_CLASS: '检验',
    EXAM_SUB_CLASS: name,
    LAB_TEST_NO: `${HOSPITAL_ID}${String(lastId).padStart(6, '0')}`,
    REPORT_DATE: serverTime(dayjs().subtract(hoursAgo, 'hour')),
    PATIENT_ID: `P${person.USER_VS_ID}`,
    EXAM_SOURCE: 1,
    PICTURE_STATUS: 0,
    PICTURE_SOURCE: '',
    PHOTO_URL: '',
    ...more,
  }
}
/**
 * Turns the laboratory defaults of report into those of an examination; its result is meant to be
 * passed as the extra fields.
 */
const exam = (EXAM_CLASS: string, more: Partial<DemoReport>): Partial<DemoReport> => ({
  REPORT_FLAG: 'EXAM',
  EXAM_CLASS,
  ...more,
})
/**
 * In hours, because report counts age in hours: 3 * DAY is 72.
 */
const DAY = 24

/**
 * Dates are relative to the moment this runs, so the reports keep their ages whenever the store is
 * filled.
 */
function first() {
  // Without this a second run would go on counting and give the same reports other ids.
  lastId = 0
  // Relies on the order and number of patients in both accounts; a missing one would make report
  // throw when it reads USER_VS_ID.
  const [self, mother, child] = accountByPhone('13800138000')!.patients
  const [daughter, father] = accountByPhone('13800138020')!.patients
  return [
    report(daughter, '2101', 2, '血常规（五分类）', { lines: bloodCount }),
    report(father, '2101', 30, '糖化血红蛋白', { lines: [line('糖化血红蛋白|6.8|%|4.0-6.0|H')] }),
    report(self, '2101', 0, '血培养及鉴定'),
    report(self, '2101', 1, '血常规（五分类）', { lines: bloodCount }),
    report(
      self,
      '2101',
      3 * DAY,
      '胸部平扫',
      exam('CT', {
        IMPRESSION: '双肺纹理清晰，右肺下叶可见直径约4mm的小结节，边界清楚。',
        RECOMMENDATION: '建议12个月后复查。',
        PICTURE_STATUS: 1,
        PICTURE_SOURCE: 0,
        scans: 3,
      }),
    ),
    report(self, '2101', 12 * DAY, '肝肾功能、血糖、血脂', { lines: liver }),
    report(self, '2201', 20 * DAY, '尿常规', { lines: urine }),
    report(self, '2201', 45 * DAY, '食物过敏原二百项定量检测', { lines: allergies }),
    report(self, '2101', 60 * DAY, '十二导联心电图', {
      PICTURE_STATUS: 1,
      PICTURE_SOURCE: 1,
      address: sheet,
    }),
    report(
      self,
      '2101',
      130 * DAY,
      '肝胆胰脾',
      exam('彩超', { IMPRESSION: '肝、胆、胰、脾未见明显异常。', RECOMMENDATION: '' }),
    ),
    report(self, '2101', 416 * DAY, '膝关节正侧位', {
      ...exam('X线', { IMPRESSION: '右膝关节术后改变，内固定位置良好。' }),
      source: 1,
    }),
    ...[150, 180, 210, 240, 270, 300].map((days, at) =>
      report(self, '2101', days * DAY, '空腹血糖', { lines: sugar(5.1 + at * 0.3) }),
    ),
    report(self, '2201', 798 * DAY, '血常规（出院前）', { lines: bloodCount.slice(3, 10), source: 1 }),
    report(self, '2202', 200 * DAY, '糖化血红蛋白', { lines: [line('糖化血红蛋白|5.4|%|4.0-6.0')] }),
    report(mother, '2101', 2, '心肌酶谱', {
      lines: [
        '肌酸激酶|412|U/L|40-200|H',
        '乳酸脱氢酶|268|U/L|120-250|H',
        '肌钙蛋白I|2.4|ng/mL|<0.04|危急',
      ].map(line),
      source: 1,
    }),
    report(mother, '2101', 26, '凝血四项', {
      lines: [
        '凝血酶原时间|12.1|s|9.4-12.5|N',
        '纤维蛋白原|1.6|g/L|2-4|L',
        '活化部分凝血活酶时间|41.2↑|s|25.1-36.5',
      ].map(line),
    }),
    report(child, '2203', 5 * DAY, '微量元素', {
      lines: ['锌|68|μmol/L|76.5-170|L', '铁|7.9|mmol/L|7.52-11.82'].map(line),
    }),
  ]
}
/**
 * The starting set takes B1 to B22, so a report added afterwards begins at B23.
 */
export const reports = store(first)

/** A card of former times, under which a report still lies. */
export const OLD_CARD = '0010019999'
/**
 * Can be called repeatedly: the name serves as the key, so a patient who already has this report
 * gets no second one. It is dated 40 days back.
 */
export function findOldReport(person: DemoPatient) {
  const name = '血脂四项（旧卡）'
  if (!reportsOf(person).some(({ EXAM_SUB_CLASS }) => EXAM_SUB_CLASS === name))
    reports.value.push(report(person, '2101', 24 * 40, name, { lines: liver.slice(-1) }))
}

/**
 * Newest first, by comparing the dates as text, which needs a format that sorts that way. The
 * filter makes a new array, so sorting leaves the order in the store alone.
 */
export const reportsOf = (person: Pick<DemoPatient, 'USER_VS_ID'>) =>
  reports.value
    .filter(({ USER_VS_ID }) => USER_VS_ID === person.USER_VS_ID)
    .sort((a, b) => (b.REPORT_DATE! > a.REPORT_DATE! ? 1 : -1))

/** As lists bring it. */
export function reportRow(one: DemoReport): ReportRecord {
  // A shallow copy, so that the deletions below do not reach the stored report.
  const row: Partial<DemoReport> = { ...one }
  for (const own of ['USER_VS_ID', 'source', 'lines', 'scans', 'address'] as const) delete row[own]
  return row
}

/**
 * An address wins over scans: the electrocardiogram gives one PHOTO_URL, the CT with 3 scans gives
 * slices 0, 1 and 2 as base64, and a report with neither gives an empty list.
 */
export const picturesOf = ({ scans = 0, address }: DemoReport) =>
  address
    ? [{ PHOTO_URL: address }]
    : Array.from({ length: scans }, (_, slice) => ({ EXAM_PICTURE: scan(slice) }))

/** Inpatient numbers that patients have added, by hospital and patient. */
export const addedNumbers = store(() => new Map<string, string[]>())
/** Who has proved by a code that their reports may be shown. */
export const provedPatients = store(() => new Set<string>())
/** Whose reports the hospital looks for by itself. */
export const dailyQueries = store(() => new Set<string>())

page(
  '/demo/reports',
  () => `<p>账号 13800138000 的三位就诊者有报告。</p>
    <ul><li>陈思远：血常规有偏高和偏低的项目；尿常规没有数值范围；食物过敏原有200项；CT有三张图片；心电图整份是图片；血培养还没有结果</li>
      <li>李桂兰：门诊和住院各一份</li><li>陈一诺：杭州云麓儿童医院的微量元素</li></ul>
    <p>杭州云麓医院（湖滨院区）按住院号查住院报告（6位以上数字）；城北院区按手机号查询，并先要验证码；乌鲁木齐雪岭医院按身份证查询。周建平没有完成实名认证。</p>
    <p>按就诊卡号 ${OLD_CARD} 查询，可以找回一份旧报告。陈思远和李桂兰还有体检报告和处方。</p>`,
  '检查检验报告：谁有哪种报告',
)
