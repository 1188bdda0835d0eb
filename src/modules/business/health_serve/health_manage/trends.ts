/*
 * Turns the raw lists of each kind into what the trend screen shows: the rows of the latest
 * measure, its standing among the levels, and one chart per tab. The lists come newest first, so
 * the first record is the latest, while `seriesOf` reverses them for the charts. A kind without a
 * latest record gives null instead of a page. Levels and standings come from `measures`, axes from
 * `trend_axis`.
 */
import { dayText } from '@/common/dates'
import { rowsIn } from '@/common/text'
import {
  exercisesIn,
  INTENSITIES,
  type Level,
  levelOf,
  MEASURE_TIMES,
  onScale,
  PRESSURE_LEVELS,
  type Standing,
  standingOf,
  standingOfWeight,
  SUGAR_LEVELS,
  WEIGHT_LEVELS,
} from './measures'
import { type Axis, plainAxis, pressureAxis, type Series, seriesOf, sugarAxis } from './trend_axis'
import type { Measures } from './WeightManageService'

/** One chart: lines over the same days. */
export interface Trend extends Series {
  axis: Axis
  unit: string
  /** Of the lines, where there are several. */
  names?: string[]
}

/** What is shown of a kind: the latest measure and how it stands, and the charts to choose from. */
export interface TrendPage {
  latest: [name: string, value: string][]
  levels?: Level[]
  /**
   * Null when the index or status cannot be read; absent for exercise, which has no levels here.
   */
  standing?: Standing | null
  tabs: string[]
  /**
   * In the order of `tabs`, as the screen picks a chart by the index of its tab; with no tabs
   * there is a single chart at 0.
   */
  charts: Trend[]
}

/**
 * Zero is a value and gives "0 kg"; null, undefined and an empty text give an empty text.
 */
const withUnit = (value: unknown, unit: string) => (value || value === 0 ? `${value} ${unit}` : '')

/**
 * Keyed by kind, so each function gets the data of its own kind, and a kind added to `Measures`
 * needs a page here.
 */
export const pages: { [K in keyof Measures]: (data: Measures[K]) => TrendPage | null } = {
  weight([byDay, weeks]) {
    const days = rowsIn(byDay)
    const [newest] = days
    if (!newest) return null
    const chart = (series: Series): Trend => ({
      ...series,
      unit: 'kg',
      axis: plainAxis(series.lines[0], 100),
    })
    // Weekly weights are cut to two decimals, 71.234 to "71.23". A week without a number becomes
    // the text "NaN", which `seriesOf` reads as a gap and not as 0.
    const byWeek = seriesOf(
      rowsIn(weeks).map(({ WEIGHT_DATE_WEEK }) => WEIGHT_DATE_WEEK),
      rowsIn(weeks).map(({ WEIGHT_WEEK }) => parseFloat(String(WEIGHT_WEEK)).toFixed(2)),
    )
    return {
      latest: [
        ['日期', dayText(newest.WEIGHT_DATE)],
        ['体重', newest.WEIGHT === 'NULL' ? '' : withUnit(newest.WEIGHT, 'kg')],
        ['身高', withUnit(newest.HEIGHT, 'cm')],
        ['BMI', String(newest.BMI ?? '')],
      ],
      levels: WEIGHT_LEVELS,
      standing: standingOfWeight(newest.BMI),
      tabs: ['按日', '按周'],
      charts: [
        chart(
          seriesOf(
            days.map(({ WEIGHT_DATE }) => WEIGHT_DATE),
            days.map(({ WEIGHT = null }) => WEIGHT),
          ),
        ),
        chart(byWeek),
      ],
    }
  },

  pressure(days) {
    const [newest] = days
    if (!newest) return null
    // Both pressures go into one call, so they share their days: a day stays when either has a
    // value, and the other line has a gap there.
    const series = seriesOf(
      days.map(({ PRESSURE_DATE }) => PRESSURE_DATE),
      days.map(({ SYSTOLIC_PRESSURE = null }) => SYSTOLIC_PRESSURE),
      days.map(({ DIASTOLIC_PRESSURE = null }) => DIASTOLIC_PRESSURE),
    )
    // The series runs oldest first, so `at(-1)` below is the newest day. Its gaps are null by now,
    // and a missing value is shown as "-".
    const [systolic, diastolic] = series.lines
    return {
      latest: [
        ['日期', dayText(newest.PRESSURE_DATE)],
        ['血压', `${systolic.at(-1) ?? '-'}/${diastolic.at(-1) ?? '-'} mmHg`],
        ['心率', withUnit(newest.HEART_RATE, '次/分')],
      ],
      levels: PRESSURE_LEVELS,
      standing: standingOf(newest.PRESSURE_TYPE),
      tabs: [],
      charts: [
        { ...series, unit: 'mmHg', names: ['收缩压', '舒张压'], axis: pressureAxis(systolic, diastolic) },
      ],
    }
  },

  sugar([newest, byTime]) {
    // The latest value is a single record and not a list, so its date tells whether there is
    // anything to show.
    if (!newest?.BLOOD_SUGAR_DATE) return null
    return {
      latest: [
        ['日期', dayText(newest.BLOOD_SUGAR_DATE)],
        ['血糖', withUnit(newest.BLOOD_SUGAR, 'mmol/L')],
        ['时间', onScale(MEASURE_TIMES, newest.MEASURE_TIME) ?? ''],
      ],
      levels: SUGAR_LEVELS,
      standing: standingOf(newest.BLOOD_SUGAR_TYPE),
      tabs: MEASURE_TIMES,
      charts: MEASURE_TIMES.map((_, time) => {
        // The lists are found by the code of the time, the same index as in `MEASURE_TIMES`. A
        // time without a list still gets its empty chart, with an axis from 0 to 15, so the tabs
        // keep their places.
        const values = rowsIn(rowsIn(byTime)[time])
        const series = seriesOf(
          values.map(({ BLOOD_SUGAR_DATE }) => BLOOD_SUGAR_DATE),
          values.map(({ BLOOD_SUGAR = null }) => BLOOD_SUGAR),
        )
        return { ...series, unit: 'mmol/L', axis: sugarAxis(series.lines[0]) }
      }),
    }
  },

  sport(records) {
    const [newest] = records
    if (!newest) return null
    // A missing time becomes null and so a gap in the line, not an exercise of 0 minutes.
    const series = seriesOf(
      records.map(({ EXERCISE_DATE }) => EXERCISE_DATE),
      records.map(({ EXERCISE_TIME = null }) => EXERCISE_TIME),
    )
    // The intensity is looked up by its code, and one that is not on the scale is shown as it
    // came. Without records that have a time, the axis runs from 0 to 200.
    return {
      latest: [
        ['日期', dayText(newest.EXERCISE_DATE)],
        ['时长', withUnit(newest.EXERCISE_TIME, '分钟')],
        ['强度', levelOf(INTENSITIES, newest.EXERCISE_INTENSITY)?.text ?? ''],
        ['运动', exercisesIn(newest.EXERCISE_TYPE).join('、')],
      ],
      tabs: [],
      charts: [{ ...series, unit: 'min', axis: plainAxis(series.lines[0], 200) }],
    }
  },
}
