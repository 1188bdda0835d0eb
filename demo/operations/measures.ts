/*
 * Keeps the weight, blood pressure, blood sugar and exercise records of each user, with two years
 * of generated ones for the demo account. Every request gets its lists through measuresOf, which
 * checks the user and hands out the kept lists themselves, so a save simply pushes onto them.
 * Readers sort a copy with the newest first and add what is derived, such as the body mass index,
 * a status or weekly averages. Dates have to stay in the form YYYY-MM-DD, because they are
 * compared as text.
 */
import dayjs from 'dayjs'
import { type Call, operation, Refusal, reply, store } from '../core/operations'
import { accountByPhone, accountOf } from '../world/accounts'

const MEASURES = '/healthManagement/action/HealthManagementActionC.jspx'

/** One measure: its kind's numbers by the names under which they are sent. */
type Measure = Record<string, string> & { date: string }
type Kind = 'weight' | 'pressure' | 'sugar' | 'sport'

const days = 730
const dayAgo = (ago: number) => dayjs().subtract(ago, 'day').format('YYYY-MM-DD')
/** Up and down, the same at every start. */
const wave = (day: number, size: number) => size * (Math.sin(day / 9) + Math.sin(day / 2.3) / 2)

/** Two years of somebody who loses weight and gets their blood pressure down. */
function twoYears(): Record<Kind, Measure[]> {
  // Makes as many entries as whole steps fit into 730 days, the oldest first. With a step of 3
  // that is 243 entries, from 728 days ago to 2 days ago; no step puts one on today.
  const every = (step: number, make: (ago: number) => Record<string, string>) =>
    Array.from({ length: Math.floor(days / step) }, (_, at) => {
      const ago = days - (at + 1) * step + 1
      return { date: dayAgo(ago), ...make(ago) }
    })
  const round = (value: number, decimals = 0) => value.toFixed(decimals)
  return {
    weight: every(3, (ago) => ({ HEIGHT: '175', WEIGHT: round(72 + ago / 80 + wave(ago, 0.5), 1) })),
    pressure: every(2, (ago) => ({
      SYSTOLIC_PRESSURE: round(122 + ago / 30 + wave(ago, 4)),
      DIASTOLIC_PRESSURE: round(78 + ago / 45 + wave(ago + 3, 3)),
      HEART_RATE: round(72 + wave(ago, 4)),
    })),
    sugar: every(4, (ago) => {
      // Consecutive entries go through the times 0, 1 and 2 in turn. Time 1 is measured against
      // the higher limits in sugarStatus, hence its higher base of 7.4.
      const time = Math.floor(ago / 4) % 3
      return { MEASURE_TIME: String(time), BLOOD_SUGAR: round((time === 1 ? 7.4 : 5.4) + wave(ago, 0.4), 1) }
    }),
    sport: every(5, (ago) => ({
      EXERCISE_TYPE: ago % 2 ? '0,3' : '1',
      EXERCISE_INTENSITY: String(2 + (ago % 3)),
      EXERCISE_TIME: round(40 + wave(ago, 10)),
    })),
  }
}
const kept = store(() => new Map([[accountByPhone('13800138000')!.record.USER_ID, twoYears()]]))

function measuresOf({ params, userId }: Call) {
  // The USER_ID sent has to be that of the signed-in user, so nobody reads or writes another's
  // records by sending a different one.
  if (!userId || params.USER_ID !== userId) throw new Refusal('请先登录')
  const own = kept.value.get(userId) ?? { weight: [], pressure: [], sugar: [], sport: [] }
  // A new user's empty lists are stored before they are returned; without this a push onto them
  // would be lost.
  kept.value.set(userId, own)
  return own
}
/** The newest first. */
const newest = (all: Measure[]) => [...all].reverse().sort((a, b) => b.date.localeCompare(a.date))

/**
 * The height is in centimetres: 72 kg at 175 cm is 72 / 1.75², which gives 23.5.
 */
const bmiOf = ({ HEIGHT, WEIGHT }: Measure) => (Number(WEIGHT) / (Number(HEIGHT) / 100) ** 2).toFixed(1)

/**
 * Counts the limits that a value has reached, from 0 below them all; a value equal to a limit has
 * reached it.
 */
const within = (value: number, ends: number[]) => ends.filter((end) => value >= end).length
function pressureStatus({ SYSTOLIC_PRESSURE, DIASTOLIC_PRESSURE }: Measure) {
  const [high, low] = [Number(SYSTOLIC_PRESSURE), Number(DIASTOLIC_PRESSURE)]
  // This case has to come before the count: 150 over 85 is '6-2' here, while counting the limits
  // would make it '3-2'.
  if (high >= 140 && low < 90) return '6-2'
  // The worse of the two numbers decides: for 125 over 95 the upper has reached 2 limits and the
  // lower 3, so the status is '3-2'.
  return `${Math.max(within(high, [90, 120, 140, 160, 180]), within(low, [60, 80, 90, 100, 110]))}-2`
}
const sugarStatus = ({ BLOOD_SUGAR, MEASURE_TIME }: Measure) => {
  const isAfter = ['1', '3', '5', '6'].includes(MEASURE_TIME)
  // The time changes the verdict: 7.4 reaches two limits at time 1 but all four at time 0.
  return `${within(Number(BLOOD_SUGAR), isAfter ? [2.8, 3.9, 7.8, 11.1] : [2.8, 3.9, 6.2, 7])}-2`
}

const login = { login: true }

operation(
  MEASURES,
  'getAllFirstActionC',
  (call) => {
    const own = measuresOf(call)
    // An empty list gives undefined here; the filter at the end then drops its entry. The last
    // entry, with the date of birth, is there even for a user without records.
    const [weight, pressure, sugar, sport] = [own.weight, own.pressure, own.sugar, own.sport].map(
      (all) => newest(all)[0],
    )
    const { patients } = accountOf(call.userId)
    return [
      weight && {
        ...{ healthName: '体重管理', healthDate: weight.date },
        ...{ healthKey1: weight.HEIGHT, healthKey2: weight.WEIGHT, healthKey3: bmiOf(weight) },
      },
      pressure && {
        ...{ healthName: '血压管理', healthDate: pressure.date, healthStatus: pressureStatus(pressure) },
        ...{ healthKey1: pressure.SYSTOLIC_PRESSURE, healthKey2: pressure.DIASTOLIC_PRESSURE },
      },
      sugar && {
        ...{ healthName: '血糖管理', healthDate: sugar.date, healthStatus: sugarStatus(sugar) },
        ...{ healthKey1: sugar.BLOOD_SUGAR, healthKey2: sugar.MEASURE_TIME },
      },
      sport && {
        ...{ healthName: '运动管理', healthDate: sport.date, healthKey1: sport.EXERCISE_INTENSITY },
        ...{ healthKey2: sport.EXERCISE_TIME, healthKey3: sport.EXERCISE_TYPE },
      },
      { healthDate: patients[0]?.DATE_OF_BIRTH ?? '' },
    ].filter(Boolean)
  },
  login,
)

/**
 * Each row becomes one saving request. The fields listed are both demanded from the caller and
 * copied into the record, so a field added here becomes compulsory.
 */
const saves: [op: string, kind: Kind, date: string, fields: string[]][] = [
  ['recordWeightActionC', 'weight', 'WEIGHT_DATE', ['HEIGHT', 'WEIGHT']],
  [
    'recordBloodPressureActionC',
    'pressure',
    'PRESSURE_DATE',
    ['SYSTOLIC_PRESSURE', 'DIASTOLIC_PRESSURE', 'HEART_RATE'],
  ],
  ['recordBloodSugarActionC', 'sugar', 'BLOOD_SUGAR_DATE', ['MEASURE_TIME', 'BLOOD_SUGAR']],
  [
    'recordExerciseActionC',
    'sport',
    'EXERCISE_DATE',
    ['EXERCISE_TYPE', 'EXERCISE_INTENSITY', 'EXERCISE_TIME'],
  ],
]
for (const [op, kind, date, fields] of saves)
  operation(
    MEASURES,
    op,
    (call) => {
      const { params } = call
      // Values are text, so '0' counts as filled in, which time 0 of a sugar reading needs; only a
      // missing or empty one is refused.
      if ([date, ...fields].some((name) => !params[name])) throw new Refusal('请填写完整')
      // Slashes become dashes, since a date written with slashes would sort wrongly among the
      // others.
      measuresOf(call)[kind].push({
        date: params[date]!.replace(/\//g, '-'),
        ...Object.fromEntries(fields.map((name) => [name, params[name]!])),
      })
      return reply({ message: '保存成功' })
    },
    login,
  )

/**
 * PAGE_SIZE is counted from the newest entry; there is no further page to ask for.
 */
const page = (all: Measure[], { params }: Call) => newest(all).slice(0, Number(params.PAGE_SIZE))

operation(
  MEASURES,
  'getsWeightActionC',
  (call) => {
    const all = page(measuresOf(call).weight, call)
    const weeks = new Map<string, number[]>()
    for (const { date, WEIGHT } of all) {
      // Goes back to the Monday of the week. day() is 0 on Sunday, so Sunday goes back 6 days,
      // Monday 0 and Wednesday 2.
      const monday = dayjs(date).subtract((dayjs(date).day() + 6) % 7, 'day')
      const name = monday.format('MM.DD')
      // The year keeps equal days of two years apart. It is cut off again below: slice(5) drops
      // its four digits and the space.
      const key = `${monday.year()} ${name}`
      weeks.set(key, [...(weeks.get(key) ?? []), Number(WEIGHT)])
    }
    // Two lists: the single entries, then one average for each week. The map keeps the order of
    // insertion, so the weeks also run from the newest.
    return [
      all.map((one) => ({ WEIGHT_DATE: one.date, WEIGHT: one.WEIGHT, HEIGHT: one.HEIGHT, BMI: bmiOf(one) })),
      [...weeks].map(([key, values]) => ({
        WEIGHT_DATE_WEEK: key.slice(5),
        WEIGHT_WEEK: String(values.reduce((sum, one) => sum + one, 0) / values.length),
      })),
    ]
  },
  login,
)
operation(
  MEASURES,
  'getsBloodPressureActionC',
  (call) =>
    page(measuresOf(call).pressure, call).map((one) => ({
      ...one,
      PRESSURE_DATE: one.date,
      PRESSURE_TYPE: pressureStatus(one),
    })),
  login,
)
operation(
  MEASURES,
  'getsBloodSugarActionC',
  (call) => {
    const all = page(measuresOf(call).sugar, call).map((one): Measure => ({
      ...one,
      BLOOD_SUGAR_DATE: one.date,
    }))
    // Only the newest reading gets a status; without any reading an empty object takes its place.
    const latest = all[0] && { ...all[0], BLOOD_SUGAR_TYPE: sugarStatus(all[0]) }
    // Seven lists, where the position is the MEASURE_TIME from 0 to 6; a time without readings
    // keeps its place as an empty list.
    const byTime = Array.from({ length: 7 }, (_, time) =>
      all.filter(({ MEASURE_TIME }) => Number(MEASURE_TIME) === time),
    )
    return [latest ?? {}, byTime]
  },
  login,
)
operation(
  MEASURES,
  'getsExerciseActionC',
  (call) => page(measuresOf(call).sport, call).map((one) => ({ ...one, EXERCISE_DATE: one.date })),
  login,
)
