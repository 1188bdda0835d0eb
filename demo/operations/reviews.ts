/*
 * Makes up a doctor's reviews from the last character of the doctor code, so the same code gets
 * the same number of them each time, and returns one page.
 */
import dayjs from 'dayjs'
import { operation } from '../core/operations'

const words = [
  ['讲解很耐心，把检查结果一项项说清楚了。', ''],
  ['等候时间比预计的长一些，看诊很仔细。', '复诊时顺利多了。'],
  // Some only gave stars.
  ['', ''],
  ['开药少而准，吃了一周明显好转。', ''],
]

/** Every third doctor has none. */
operation('satisfaction/action/DoctorSurveyActionC.jspx', 'queryDoctorSatisfactionRecord', ({ params }) => {
  const serial = Number(params.doctorCode?.slice(-1)) || 0
  // A code ending in 4 gives 32 reviews; endings 0, 3, 6, 9 or a letter give none.
  const count = serial % 3 ? 8 * serial : 0
  const limit = Number(params.limit)
  const first = (Number(params.page) - 1) * limit
  // Dates go back three days per review, starting yesterday, and scores run 5, 4.5, 4 in turn.
  const rows = Array.from({ length: count }, (_, index) => ({
    PATIENT_NAME: `${'王刘张赵孙'[index % 5]}**`,
    PATIENT_SEX: 1 + (index % 2),
    PATIENT_AGE: 28 + index * 4,
    SUGGEST_DATE: dayjs()
      .subtract(index * 3 + 1, 'day')
      .format('YYYY-MM-DD HH:mm:ss'),
    SUGGEST_VALUE: words[index % words.length][0],
    SUGGEST_APPEND: words[index % words.length][1],
    SUGGEST_SCORE: 5 - (index % 3) / 2,
    SUGGEST_AVERAGE_SCORE: 4.6,
    SUGGEST_COUNT: count,
  }))
  return { rows: rows.slice(first, first + limit) }
})
