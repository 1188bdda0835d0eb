import { Current } from '@/common/Current'
import { LoadedList } from '@/common/LoadedRecord'
import { sexText } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { CenterUtilService } from '../../center/CenterUtilService'
import { HealthManageService, type LatestMeasure } from './HealthManageService'
import {
  exercisesIn,
  INTENSITIES,
  type Level,
  levelOf,
  MEASURE_TIMES,
  type MeasureKind,
  onScale,
  PRESSURE_LEVELS,
  standingOfWeight,
  SUGAR_LEVELS,
  WEIGHT_LEVELS,
} from './measures'

/** The latest measure of a kind as the home shows it. */
interface MeasureCard {
  kind: MeasureKind
  name: string
  date?: string
  value?: string
  unit?: string
  note?: string
  level?: Partial<Level>
}

const NAMES: Record<MeasureKind, string> = {
  weight: '体重管理',
  pressure: '血压管理',
  sugar: '血糖管理',
  sport: '运动管理',
}

const TIMES = ['早餐前(空腹)', ...MEASURE_TIMES.slice(1)]

const fill: Record<MeasureKind, (latest: LatestMeasure) => Partial<MeasureCard>> = {
  weight({ healthKey1, healthKey2, healthKey3 }) {
    const standing = standingOfWeight(healthKey3)
    return {
      value: String(healthKey2 ?? ''),
      unit: 'kg',
      note: [healthKey1 && `身高 ${healthKey1} cm`, healthKey3 && `BMI ${healthKey3}`]
        .filter(Boolean)
        .join(' · '),
      level: standing ? WEIGHT_LEVELS[standing.at] : undefined,
    }
  },
  pressure: ({ healthKey1, healthKey2, healthStatus }) => ({
    value: `${healthKey1 ?? ''}/${healthKey2 ?? ''}`,
    unit: 'mmHg',
    level: levelOf(PRESSURE_LEVELS, healthStatus),
  }),
  sugar: ({ healthKey1, healthKey2, healthStatus }) => ({
    value: String(healthKey1 ?? ''),
    unit: 'mmol/L',
    note: onScale(TIMES, healthKey2),
    level: levelOf(SUGAR_LEVELS, healthStatus),
  }),
  sport: ({ healthKey1, healthKey2, healthKey3 }) => ({
    value: String(healthKey2 ?? ''),
    unit: '分钟',
    note: exercisesIn(String(healthKey3 ?? '')).join('、'),
    level: levelOf(INTENSITIES, healthKey1),
  }),
}

/** What the user has measured last, and the ways to the next measure and to the trends. */
export class HealthManageHomeController extends Scope {
  readonly latest: LoadedList<LatestMeasure>

  constructor(
    private readonly router: Router,
    private readonly current: Current,
    private readonly util: CenterUtilService,
    service: HealthManageService,
    listeners: VumoListenerRegister,
  ) {
    super()
    const latest = new LoadedList<LatestMeasure>('account', (...answers) => service.getAll(...answers))
    this.latest = latest
    listeners.regist({ when: 'BEFORE_ENTER', direction: 'back', action: () => latest.load() })
  }

  get person() {
    const { NAME, SEX } = this.current.user
    const birth = this.latest.data?.at(-1)?.healthDate
    return [NAME, sexText(SEX), birth ? this.util.ageBydateOfBirth(birth) : '未知']
  }

  get cards(): MeasureCard[] {
    return (Object.keys(NAMES) as MeasureKind[]).map((kind) => {
      const found = this.latest.data?.slice(0, -1).find(({ healthName }) => healthName === NAMES[kind])
      const card = { kind, name: NAMES[kind].slice(0, 2) }
      return found ? { ...card, date: found.healthDate, ...fill[kind](found) } : card
    })
  }

  add(kind: MeasureKind) {
    this.router.go('weight_add', { kind })
  }
  showTrend(showType: MeasureKind) {
    this.router.go('weight_manage', { showType })
  }
}

VumoModule()
  .group('vumo.helvaran.health.healthManageHome.controller')
  .type('controller')
  .name('HealthManageHomeController')
  .params(['Router', 'Current', 'CenterUtilService', 'HealthManageService', 'VumoListenerRegister'])
  .action((...services) => new HealthManageHomeController(...services))
  .build()
