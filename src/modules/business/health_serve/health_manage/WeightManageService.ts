/*
 * Fetches the history of one kind of measure for the user who is logged in, and describes the
 * records that come back. The lists are passed on raw, and `pages` makes charts of them. It also
 * carries `sugarItem` from the form of a new measure to the trend, which works only because both
 * controllers are given the same instance.
 */
import { HttpServiceBus } from '@/app/HttpServiceBus'
import { Current } from '@/common/Current'
import type { OnReply } from '@/common/LoadedRecord'
import type { Code } from '@/common/records'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { MEASURES } from './HealthManageService'
import type { MeasureKind } from './measures'

/**
 * A number or its text; a day without a value may have the text "NULL", which `seriesOf` turns
 * into a gap.
 */
type ListedValue = string | number | null

interface WeightDay {
  WEIGHT_DATE?: string
  WEIGHT?: ListedValue
  HEIGHT?: Code
  BMI?: Code
}
interface WeightWeek {
  WEIGHT_DATE_WEEK?: string
  WEIGHT_WEEK?: ListedValue
}
interface PressureDay {
  PRESSURE_DATE?: string
  SYSTOLIC_PRESSURE?: ListedValue
  DIASTOLIC_PRESSURE?: ListedValue
  HEART_RATE?: Code
  PRESSURE_TYPE?: string | null
}
interface SugarValue {
  BLOOD_SUGAR_DATE?: string
  BLOOD_SUGAR?: ListedValue
  MEASURE_TIME?: Code | null
  BLOOD_SUGAR_TYPE?: string | null
}
interface Exercise {
  EXERCISE_DATE?: string
  EXERCISE_TIME?: ListedValue
  EXERCISE_TYPE?: string
  EXERCISE_INTENSITY?: Code | null
}

/** All of a kind, the newest first. */
export interface Measures {
  /**
   * Two lists over different spans, each with its own date field, so they become two separate
   * charts.
   */
  weight: [days: WeightDay[], weeks: WeightWeek[]]
  pressure: PressureDay[]
  /** The latest, and all by the time of measuring. */
  sugar: [latest: SugarValue, byTime: SugarValue[][]]
  sport: Exercise[]
}

/**
 * Typed as a full record, so a new `MeasureKind` does not compile until it has its operation here.
 */
const OPS: Record<MeasureKind, string> = {
  weight: 'getsWeightActionC',
  pressure: 'getsBloodPressureActionC',
  sugar: 'getsBloodSugarActionC',
  sport: 'getsExerciseActionC',
}

/** What the user has measured over time. */
export class WeightManageService {
  /** The trend of blood sugar opens on the time of the last measure: its code and 1. */
  sugarItem = 1

  constructor(
    private readonly http: HttpServiceBus,
    private readonly current: Current,
  ) {}

  queryWeight<K extends MeasureKind>(kind: K, onReply: OnReply<Measures[K]>, onError?: () => void) {
    const { USER_ID } = this.current.user
    // One request asks for page 0 with 500 records, and no further page is fetched. SUGAR_DAYS is
    // 500 for blood sugar and 0 for the other kinds. The data may be null, and the receiver has to
    // handle that.
    this.http.connect<Measures[K] | null>({
      url: MEASURES,
      params: {
        op: OPS[kind],
        ...{ USER_ID, CURRENT_PAGE: 0, PAGE_SIZE: 500, IS_CONTINUE: 'CONTINUE' },
        SUGAR_DAYS: kind === 'sugar' ? 500 : 0,
      },
      onSuccess: onReply,
      onError,
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    WeightManageService: WeightManageService
  }
}

VumoModule()
  .group('vumo.helvaran.health.weightManage.service')
  .type('service')
  .name('WeightManageService')
  .params(['HttpServiceBus', 'Current'])
  .action((...services) => new WeightManageService(...services))
  .build()
