import type { FieldName } from '@/common/field_names'
import type { MeasureKind } from './measures'

/** A number to type. */
export interface MeasureField {
  /** The parameter that it is sent as, and its name in the form. */
  name: FieldName
  label: string
  /** What people call it. */
  hint?: string
  unit: string
  /** More than this cannot be typed. */
  cap: number
  decimals: 0 | 1
  /** Said when somebody tries. */
  tooMuch?: string
  missing: string
  wrong: string
  isWhole?: boolean
  /** From, to, and what is said beyond. */
  range?: [from: number, to: number, text: string]
  /** Beyond the range comes before the form of the number. */
  rangeFirst?: boolean
}

interface MeasureForm {
  op: string
  date: string
  noDate: string
  fields: MeasureField[]
}

const pressureRange: MeasureField['range'] = [30, 300, '血压输入范围为：30～300mmHg']

export const FORMS: Record<MeasureKind, MeasureForm> = {
  weight: {
    op: 'recordWeightActionC',
    date: 'WEIGHT_DATE',
    noDate: '请选择测量日期',
    fields: [
      {
        ...{ name: 'HEIGHT', label: '身高', unit: 'cm', cap: 300, decimals: 1 },
        tooMuch: '身高输入范围为：20.0cm～300.0cm',
        missing: '请输入身高',
        wrong: '身高输入有误，请重新输入',
        range: [20, 300, '身高输入范围为：20.0cm～300.0cm'],
        rangeFirst: true,
      },
      {
        ...{ name: 'WEIGHT', label: '体重', unit: 'kg', cap: 200, decimals: 1 },
        tooMuch: '体重输入范围为：2.0kg～200.0kg',
        missing: '请输入体重值',
        wrong: '体重输入有误，请重新输入',
        range: [2, 300, '体重输入范围为：2.0kg～300.0kg'],
      },
    ],
  },
  pressure: {
    op: 'recordBloodPressureActionC',
    date: 'PRESSURE_DATE',
    noDate: '请选择测量日期',
    fields: [
      {
        ...{ name: 'SYSTOLIC_PRESSURE', label: '收缩压', hint: '高压', unit: 'mmHg', cap: 300, decimals: 0 },
        tooMuch: '收缩压输入范围为：30mmHg～300mmHg',
        missing: '请输入收缩压',
        wrong: '收缩压输入有误，请重新输入',
        isWhole: true,
        range: pressureRange,
      },
      {
        ...{ name: 'DIASTOLIC_PRESSURE', label: '舒张压', hint: '低压', unit: 'mmHg', cap: 300, decimals: 0 },
        tooMuch: '舒张压输入范围为：30mmHg～300mmHg',
        missing: '请输入舒张压',
        wrong: '舒张压输入有误，请重新输入',
        isWhole: true,
        range: pressureRange,
      },
      {
        ...{ name: 'HEART_RATE', label: '心率', unit: '次/分', cap: 200, decimals: 0 },
        tooMuch: '心率输入范围为：30bpm～200bpm',
        missing: '请输入心率',
        wrong: '心率输入有误，请重新输入',
      },
    ],
  },
  sugar: {
    op: 'recordBloodSugarActionC',
    date: 'BLOOD_SUGAR_DATE',
    noDate: '请选择测量日期',
    fields: [
      {
        ...{ name: 'BLOOD_SUGAR', label: '血糖', unit: 'mmol/L', cap: 33.8, decimals: 1 },
        tooMuch: '血糖输入范围为：0.6mmol/L～33.8mmol/L',
        missing: '请输入血糖值',
        wrong: '血糖值输入有误，请重新输入',
        range: [0.6, 33.8, '血糖输入范围为：0.6～33.8mmol/L'],
      },
    ],
  },
  sport: {
    op: 'recordExerciseActionC',
    date: 'EXERCISE_DATE',
    noDate: '请选择运动日期',
    fields: [
      {
        ...{ name: 'EXERCISE_TIME', label: '运动时长', unit: '分钟', cap: 300, decimals: 1 },
        missing: '请输入运动时长',
        wrong: '运动时长输入有误，请重新输入',
        isWhole: true,
      },
    ],
  },
}

/** What is wrong with a typed number, if anything. */
export function complaintOf(field: MeasureField, text = '') {
  if (!text) return field.missing
  const isNumber = (field.isWhole ? /^\d+$/ : /^\d+(\.\d+)?$/).test(text) && /[1-9]/.test(text)
  const [from, to, beyond] = field.range ?? [-Infinity, Infinity, '']
  const isBeyond = Number(text) < from || Number(text) > to
  if (field.rangeFirst && isBeyond) return beyond
  if (!isNumber) return field.wrong
  return isBeyond ? beyond : ''
}

/** What stays of a number being typed: the decimals that count; null when it is too much. */
export function limit({ cap, decimals }: MeasureField, text: string) {
  if (Number(text) > cap) return null
  const at = text.indexOf('.')
  return at < 0 || isNaN(Number(text)) ? text : text.slice(0, decimals ? at + 1 + decimals : at)
}
