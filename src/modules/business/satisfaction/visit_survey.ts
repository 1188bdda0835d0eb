import type { ServerResult } from '@/app/HttpServiceBusService'
import { isCode } from '@/common/flags'
import type { OnReply } from '@/common/LoadedRecord'
import type { Code } from '@/common/records'
import type { ListedRecord } from '../appointment/AppointmentRegistListService'
import type { SurveyAnswers, SurveyContent, SurveyItem } from './Survey'

/** An outpatient visit to rate. */
export interface SurveyRecord extends ListedRecord {
  TRADE_ORDER_NO?: Code
  /** 0: the hospital does not ask. */
  IS_SATISFIED_OPEN?: Code
  SUGGEST_TIME?: string
}

/** What was said after a visit, as the server keeps it. */
interface SavedSurvey {
  ITEM_SCORES?: SurveyItem[] | null
  SUGGEST_SCORE?: Code
  SUGGEST_TIME?: string
  SUGGEST_VALUE?: string | null
  SUGGEST_APPEND?: string | null
  APPEND_SUGGEST_TIME?: string | null
}

/** Survey requests reach hospitals that are closed for everything else. */
export const FORCED = { forceSatification: 'YES' } as const

export const readSaved =
  (onReply: OnReply<SurveyContent>) =>
  ({ success, message, data }: ServerResult<SavedSurvey | null>) =>
    onReply({
      success,
      message,
      data: data && {
        items: data.ITEM_SCORES ?? [],
        score: data.SUGGEST_SCORE,
        day: data.SUGGEST_TIME,
        comment: data.SUGGEST_VALUE,
        appended: data.SUGGEST_APPEND,
        appendedAt: data.APPEND_SUGGEST_TIME,
      },
    })

/** A score below 3 is poor, if the hospital wants to read why. */
export const readCheck =
  (onDone: (isPoor: boolean) => void) =>
  ({ data }: ServerResult<{ score?: Code; isBadPopup?: Code } | null>) =>
    onDone(!!data && Number(data.score) < 3 && isCode(data.isBadPopup, 1))

export const postdataOf = (record: SurveyRecord, { items }: SurveyAnswers, more: object) => ({
  ...record,
  TRADE_ORDER_NO: record.TRADE_ORDER_NO ?? record.REG_ID,
  ITEM_SCORES: items,
  ...more,
})
