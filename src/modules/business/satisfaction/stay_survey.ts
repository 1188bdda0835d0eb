/*
 * Loads, saves and looks up the ratings of a hospital stay, for the doctor's and the hospital's
 * side alike. A subclass gives only its texts and a `Side`, which names the fields of the record
 * that this side reads and writes. The record of the stay is shared state: `save` and `look` write
 * the score into it, and `isRated` and `load` go by that score. So the record has to be updated
 * before a callback reports success, or the next `load` would fetch blank questions.
 */
import type { HttpServiceBus } from '@/app/HttpServiceBus'
import { isCode, isSameId } from '@/common/flags'
import type { OnReply } from '@/common/LoadedRecord'
import type { Code } from '@/common/records'
import type { Matter } from '@/common/UnansweredService'
import { injector } from '@/screen_framework/injector'
import '@/common/Current'
import './HospitalListService'
import { loadSurveyItems } from './survey_items'
import {
  type Saved,
  type SurveyAnswers,
  type SurveyContent,
  type SurveyItem,
  type SurveySubject,
  today,
} from './Survey'

/** A stay to rate. */
export interface InpatientSurveyRecord {
  HOSPITAL_ID?: Code
  INHOSPITAL_RECORD_ID?: Code
  INHOSPITAL_NO?: Code
  VISIT_ID?: Code
  /** "0": not rated. */
  DOCTOR_SUGGEST_SCORE?: Code
  HOSPITAL_SUGGEST_SCORE?: Code
  DOCTOR_SUGGEST_TEXT?: string | null
  HOSPITAL_SUGGEST_TEXT?: string | null
  SUGGEST_TIME?: string
  /** On the first one, 1: others can be found by their number. */
  inHospitalNoPwd?: Code
  HOSPITAL_NAME?: string
  DEPT_NAME?: string
  ADMISSION_DATE?: string
  DISCHARGE_DATE?: string
}

const STAYS = '/satisfaction/action/InHospitalRecordSurveyActionC.jspx'

/** Refusals about stays: the text for the user, "|", and whether others can be found by their number. */
export function readRefusal(message = '') {
  const [text, flag] = message.split('|')
  return { text, canSearch: isCode(flag, 1) }
}

/** What differs between the two sides of a stay. */
interface Side {
  itemType: 3 | 4
  SUGGEST_TYPE: 1 | 2
  /**
   * `score` and `comment` hold field names, not values, so the same code serves both sides through
   * `stay[score]`.
   */
  score: 'DOCTOR_SUGGEST_SCORE' | 'HOSPITAL_SUGGEST_SCORE'
  comment: 'DOCTOR_SUGGEST_TEXT' | 'HOSPITAL_SUGGEST_TEXT'
}

/** What patients say of one side of their stay. */
export abstract class StaySurvey implements SurveySubject<InpatientSurveyRecord> {
  /**
   * Given to items without an answer when the rating is sent. Being below 5, it also sets the
   * second argument of `Rating` in `Survey`.
   */
  readonly defaultStars = 3
  /**
   * Makes `Survey.leave` show the `done` text before it goes to the other side.
   */
  readonly confirmsAlways = true
  abstract readonly texts: SurveySubject<InpatientSurveyRecord>['texts']
  protected abstract readonly side: Side

  constructor(private readonly http: HttpServiceBus) {}

  isRated(stay: InpatientSurveyRecord) {
    // A score of 0 or an empty one means not rated; a score such as 80 means rated.
    return !isCode(stay[this.side.score], 0, '')
  }

  load(stay: InpatientSurveyRecord, onReply: OnReply<SurveyContent>, onError?: () => void) {
    const { HOSPITAL_ID, INHOSPITAL_RECORD_ID, INHOSPITAL_NO, VISIT_ID } = stay
    const { itemType, SUGGEST_TYPE, score, comment } = this.side
    // An unrated side gets the hospital's questions; the request below is for answers already
    // saved.
    if (!this.isRated(stay)) return loadSurveyItems(this.http, HOSPITAL_ID, itemType, onReply, onError)
    this.http.connect<SurveyItem[] | null>({
      url: STAYS,
      params: {
        op: 'queryHasBeenSuggestedItemRecord',
        ...{ INHOSPITAL_RECORD_ID, INHOSPITAL_NO, VISIT_ID, RECORD_HOSPITAL_ID: HOSPITAL_ID, SUGGEST_TYPE },
      },
      onSuccess: ({ success, message, data }) => {
        const items = data ?? []
        // The first ten characters are the day in "YYYY/MM/DD", without the time. With no items it
        // is undefined.
        const day = items[0]?.CREATE_DATE?.slice(0, 10)
        // Score and comment come from the stay, not from this reply, which brings the items only.
        onReply({ success, message, data: { items, day, score: stay[score], comment: stay[comment] } })
      },
      onError,
    })
  }

  matterOf({ HOSPITAL_ID, INHOSPITAL_NO, VISIT_ID }: InpatientSurveyRecord): Matter {
    // The name of the score field comes first to keep the two sides of the same stay apart.
    return [this.side.score, HOSPITAL_ID, INHOSPITAL_NO, VISIT_ID]
  }
  /** The list of stays knows the score. */
  look(stay: InpatientSurveyRecord, onFound: (isRated: true | null | undefined) => void) {
    const { score, comment } = this.side
    const isStay = (other: InpatientSurveyRecord) =>
      isSameId(other.INHOSPITAL_NO, stay.INHOSPITAL_NO) && isSameId(other.VISIT_ID, stay.VISIT_ID)
    injector.get('HospitalListService').queryItems(
      String(stay.INHOSPITAL_NO ?? ''),
      stay.HOSPITAL_ID ?? '',
      ({ success, data }) => {
        const now = success ? data?.find(isStay) : undefined
        // A failed request or a stay that is not listed proves nothing, so the answer is
        // undefined. Null would tell the patient that the rating did not arrive.
        if (!now) return onFound(undefined)
        // Copied before `onFound`, because `Survey` then reloads its content and `load` must
        // already see the stay as rated.
        if (this.isRated(now))
          Object.assign(stay, {
            [score]: now[score],
            [comment]: now[comment],
            SUGGEST_TIME: now.SUGGEST_TIME,
          })
        // Turns false into null: a listed score of 0 gives null, one of 80 gives true.
        onFound(this.isRated(now) || null)
      },
      () => onFound(undefined),
    )
  }

  save(stay: InpatientSurveyRecord, answers: SurveyAnswers, onAnswer: (answer: Saved | null) => void) {
    const { score, comment, SUGGEST_TYPE } = this.side
    const { USER_ID } = injector.get('Current').user
    const { items: ITEM_SCORES, comment: SUGGEST_TEXT } = answers
    this.http.connect<Code | null>({
      url: STAYS,
      type: 'POST',
      params: {
        op: 'saveInHospitalSuggest',
        postdata: { ...stay, ITEM_SCORES, SUGGEST_TYPE, SUGGEST_TEXT, USER_ID },
      },
      onSuccess: ({ data, message }) => {
        // Success is judged by whether a score came back, not by the reply's own flag.
        const success = data !== null && data !== undefined && data !== ''
        // Marks the shared record before `onAnswer`, so that `isRated` is true by the time the
        // survey goes on.
        if (success) Object.assign(stay, { [score]: data, [comment]: SUGGEST_TEXT, SUGGEST_TIME: today() })
        // The search flag is cut off the message, as this text may be shown to the user.
        onAnswer({ success, data, message: readRefusal(message).text })
      },
      // Null says that no answer came, which leaves open whether the rating was taken; `look` can
      // settle that.
      onError: () => onAnswer(null),
    })
  }
}
