/*
 * Loads, checks, saves and looks up what a patient says of one side of an outpatient visit. A
 * subclass supplies the side's address, operations and status field, the name of its comment and
 * the sending itself; the rest is shared here. A record that is not rated yet gets blank
 * questions, a rated one gets what the server keeps. Saving and looking up both mark the record in
 * place, and that mark decides what the next load fetches.
 */
import { HttpServiceBus } from '@/app/HttpServiceBus'
import { Current } from '@/common/Current'
import { isCode } from '@/common/flags'
import type { OnReply } from '@/common/LoadedRecord'
import type { Code } from '@/common/records'
import type { Matter } from '@/common/UnansweredService'
import type { ListedRecord } from '../appointment/AppointmentRegistListService'
import { loadSurveyItems } from './survey_items'
import {
  type Saved,
  type SurveyAnswers,
  type SurveyContent,
  type SurveyItem,
  type SurveySubject,
  today,
} from './Survey'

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

/** What differs between the two sides of a visit. */
interface Side {
  url: string
  /**
   * Also decides under which name the registration number is sent when the saved survey is read.
   */
  itemType: 1 | 2
  /** 0: not rated. */
  status: 'IS_SUGGEST' | 'IS_SCORE'
  /**
   * The operation that reads a saved survey back.
   */
  savedOp: string
  /**
   * The operation that has the server score the answers before they are saved.
   */
  checkOp: string
}

/** What patients say of one side of an outpatient visit. */
export abstract class VisitSurvey implements SurveySubject<SurveyRecord> {
  readonly defaultStars = 5
  abstract readonly texts: SurveySubject<SurveyRecord>['texts']
  protected abstract readonly side: Side

  constructor(
    protected readonly http: HttpServiceBus,
    protected readonly current: Current,
  ) {}

  /**
   * Both 0 and an empty status mean that the side is still open for rating.
   */
  isRated(record: SurveyRecord) {
    return !isCode(record[this.side.status], 0, '')
  }

  load(record: SurveyRecord, onReply: OnReply<SurveyContent>, onError?: () => void) {
    if (this.isRated(record)) this.loadSaved(record, onReply, onError)
    else loadSurveyItems(this.http, record.HOSPITAL_ID, this.side.itemType, onReply, onError)
  }
  private loadSaved(
    { HOSPITAL_ID, REG_ID }: SurveyRecord,
    onReply: OnReply<SurveyContent>,
    onError?: () => void,
  ) {
    const { url, itemType, savedOp } = this.side
    // The doctor's side, type 2, expects the registration number as `TRADE_ORDER_NO`, the
    // hospital's as `REG_ID`.
    const id = itemType === 2 ? { TRADE_ORDER_NO: REG_ID } : { REG_ID }
    this.http.connect<SavedSurvey | null>({
      url,
      params: { op: savedOp, HOSPITAL_ID, ...id, ...FORCED },
      // Missing data stays null, while data without scores gets an empty list. `look` takes both
      // for not rated.
      onSuccess: ({ success, message, data }) =>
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
        }),
      onError,
    })
  }

  /** A score below 3 is poor, if the hospital wants to read why. */
  check(record: SurveyRecord, answers: SurveyAnswers, onDone: (isPoor: boolean) => void) {
    // Saves nothing. The limit is strict: 2.9 is poor and 3 is not, and without `isBadPopup` or
    // without data the answer is false.
    const { url, checkOp } = this.side
    const postdata = this.postdata(record, answers)
    this.http.connect<{ score?: Code; isBadPopup?: Code } | null>({
      url,
      type: 'POST',
      params: { op: checkOp, hospitalId: record.HOSPITAL_ID, postdata, ...FORCED },
      onSuccess: ({ data }) => onDone(!!data && Number(data.score) < 3 && isCode(data.isBadPopup, 1)),
    })
  }

  /**
   * Names the side along with the visit, so that a lost answer about the doctor is not mixed up
   * with one about the hospital.
   */
  matterOf({ HOSPITAL_ID, REG_ID }: SurveyRecord): Matter {
    return [this.side.status, HOSPITAL_ID, REG_ID]
  }
  save(record: SurveyRecord, answers: SurveyAnswers, onAnswer: (answer: Saved | null) => void) {
    this.send(record, this.postdata(record, answers), (reply) => {
      // Marked before the caller hears of it, so that `isRated` already holds in `onAnswer`. A
      // refusal or null leaves the record as it was.
      if (reply?.success) this.mark(record)
      onAnswer(reply)
    })
  }
  /**
   * Three outcomes: true if the server has scores, null if it answered and has none, undefined if
   * that could not be learnt.
   */
  look(record: SurveyRecord, onFound: (isRated: true | null | undefined) => void) {
    const onReply: OnReply<SurveyContent> = ({ success, data }) => {
      if (!success) return onFound(undefined)
      const isRated = !!data?.items.length
      if (isRated) this.mark(record)
      onFound(isRated || null)
    }
    // Goes past `load`, which would fetch blank questions because the record is not marked yet,
    // and those would pass for a rating.
    this.loadSaved(record, onReply, () => onFound(undefined))
  }
  /**
   * Changes the object it was given, so whoever holds the same record sees it as rated.
   */
  private mark(record: SurveyRecord) {
    Object.assign(record, { [this.side.status]: 1, SUGGEST_TIME: today() })
  }

  protected postdata(record: SurveyRecord, answers: SurveyAnswers) {
    // An order number that is there is kept; the registration number steps in when it is null or
    // undefined.
    const TRADE_ORDER_NO = record.TRADE_ORDER_NO ?? record.REG_ID
    // The comment fields come last and so win over fields of the same name that the record brought
    // along.
    return { ...record, TRADE_ORDER_NO, ITEM_SCORES: answers.items, ...this.said(answers) }
  }
  /** The comment, as this side calls it. */
  protected abstract said(answers: SurveyAnswers): object
  /**
   * Must call `onAnswer` for `save` to mark the record and report back.
   */
  protected abstract send(
    record: SurveyRecord,
    postdata: object,
    onAnswer: (answer: Saved | null) => void,
  ): void
}
