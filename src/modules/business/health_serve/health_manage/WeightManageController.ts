/*
 * Shows the trend of one kind of measure, weight unless the screen was opened for another. `load`
 * asks `WeightManageService` for the raw lists and has `pages` turn them into a `TrendPage`; the
 * chart on show is then the one at `tab`. Coming back to the screen loads again, so a measure just
 * added appears.
 */
import { LoadedRecord, type OnReply } from '@/common/LoadedRecord'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { MeasureKind } from './measures'
import { pages, type TrendPage } from './trends'
import { WeightManageService } from './WeightManageService'

/** Where the standards of a kind are explained. */
const STANDARDS = {
  weight: 'weight_standard',
  pressure: 'blood_pressure_standard',
  sugar: 'blood_sugar_standard',
  sport: null,
} as const

/** How the measures of a kind went over time. */
export class WeightManageController extends Scope {
  private readonly opened
  readonly page: LoadedRecord<TrendPage>
  tab = 0

  constructor(
    private readonly router: Router,
    private readonly service: WeightManageService,
    listeners: VumoListenerRegister,
  ) {
    super()
    this.opened = router.opened('weight_manage')
    // The kind is read at each load, not when the record is made.
    const page = new LoadedRecord<TrendPage>(
      'account',
      (onReply, onError) => this.load(this.kind, onReply, onError),
      { empty: textsOf('weight_manage')('empty', '还没有记录') },
    )
    this.page = page
    listeners.regist({ when: 'BEFORE_ENTER', direction: 'back', action: () => page.load() })
  }

  get kind(): MeasureKind {
    return this.opened.showType ?? 'weight'
  }
  get chart() {
    // Undefined until a page has been loaded, and when there is nothing to show.
    return this.page.data?.charts[this.tab]
  }
  get standards() {
    return STANDARDS[this.kind]
  }

  private load<K extends MeasureKind>(kind: K, onReply: OnReply<TrendPage>, onError: () => void) {
    this.service.queryWeight(
      kind,
      (reply) => {
        // Set before the page is handed on, so that tab and charts fit together; item 4 opens tab
        // 3. A reload thus also drops the tab chosen by hand.
        this.tab = kind === 'sugar' ? this.service.sugarItem - 1 : 0
        // Missing data stays null, and `pages` gives null too when there is no latest measure.
        onReply({ ...reply, data: reply.data && pages[kind](reply.data) })
      },
      onError,
    )
  }

  add() {
    this.router.go('weight_add', { kind: this.kind })
  }
  showStandards() {
    // Exercise has no standards, so nothing is opened for it.
    if (this.standards) this.router.go(this.standards)
  }
}

declare module '@/screen_framework/states' {
  interface Opened {
    weight_manage: { showType?: MeasureKind }
  }
}

VumoModule()
  .group('vumo.helvaran.health.weightManage.controller')
  .type('controller')
  .name('WeightManageController')
  .params(['Router', 'WeightManageService', 'VumoListenerRegister'])
  .action((...services) => new WeightManageController(...services))
  .build()
