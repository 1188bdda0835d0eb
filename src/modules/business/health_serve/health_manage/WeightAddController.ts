/*
 * Holds the form for one new measure, whose kind comes with the opening of the screen and picks
 * fields, parameter names and messages from `FORMS`. `submit` checks the login first and the form
 * next, and sends what was entered through `WeightAddService`. Only when that is saved does the
 * screen give way to the trend, so a refused form keeps its values.
 */
import { now } from '@/common/dates'
import { Current } from '@/common/Current'
import type { FieldName } from '@/common/field_names'
import { Sending } from '@/common/Sending'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { complaintOf, FORMS, limit, type MeasureField } from './measure_forms'
import type { MeasureKind } from './measures'
import { WeightAddService } from './WeightAddService'
import { WeightManageService } from './WeightManageService'

/** One new measure of a kind. */
export class WeightAddController extends Scope {
  readonly kind: MeasureKind
  /**
   * Typed texts by the name of their field, which is also the parameter they are sent as.
   */
  readonly values: Record<string, string> = {}
  /** Of the day when the form was opened. */
  readonly today = now().format('YYYY/MM/DD')
  /**
   * Kept as YYYY/MM/DD like `today`, because `findProblem` compares the two as plain strings.
   */
  date = this.today
  /** When blood sugar was measured, or how hard the exercise was; and what it consisted of. */
  choice: number | null = null
  exercises: number[] = []
  readonly sending = new Sending()

  constructor(
    private readonly router: Router,
    private readonly current: Current,
    private readonly message: VumoMessageService,
    private readonly service: WeightAddService,
    private readonly trends: WeightManageService,
  ) {
    super()
    this.kind = router.opened('weight_add').kind ?? 'weight'
  }

  get form() {
    return FORMS[this.kind]
  }

  /** What stays of a text that is being typed: too large a number gives way to the one before. */
  type(field: MeasureField, text: string) {
    // Weight "72.56" comes back as "72.5", while "250" is over the cap of 200 and brings back the
    // text held before. The result is only returned; putting it into `values` is up to the caller.
    const good = limit(field, text)
    if (good !== null) return good
    this.message.broadcast({ content: field.tooMuch, field: field.name })
    return this.values[field.name] ?? ''
  }

  submit() {
    const { USER_ID } = this.current.user
    if (!USER_ID) return this.message.broadcast({ content: textsOf('commonText')('loginFirst', '请先登录') })
    const problem = this.findProblem()
    if (problem) return this.message.broadcast(problem)
    const { op, date } = this.form
    // The day goes under the parameter of the kind, such as WEIGHT_DATE; where keys coincide, the
    // later part wins.
    const params = { op, USER_ID, ...this.values, [date]: this.date, ...this.chosen }
    // A second tap while the first is still being sent saves nothing more, and the trend waits for
    // the save.
    this.sending.start(() => this.service.addHealthInfo(params, () => this.showTrend()))
  }

  private get chosen() {
    if (this.kind === 'sugar') return { MEASURE_TIME: this.choice }
    if (this.kind !== 'sport') return {}
    // Exercises 0 and 2 are sent as "0,2", the form that `exercisesIn` splits again for the trend.
    return { EXERCISE_INTENSITY: this.choice, EXERCISE_TYPE: this.exercises.join(',') }
  }

  private findProblem(): { content: string; field?: FieldName } | null {
    const { kind, form, date, choice } = this
    // An empty date is not greater than today, so it falls through to the next check.
    if (date > this.today) return { content: '请选择今天或之前的日期', field: 'date' }
    if (!date) return { content: form.noDate, field: 'date' }
    if (kind === 'sugar' && choice === null) return { content: '请选择类型' }
    if (kind === 'sport' && choice === null) return { content: '请选择运动强度' }
    for (const field of form.fields) {
      // The first field with a complaint ends the search, so one message is shown at a time, in
      // the order of the form.
      const content = complaintOf(field, this.values[field.name])
      if (content) return { content, field: field.name }
    }
    return kind === 'sport' && !this.exercises.length ? { content: '请选择运动类型' } : null
  }

  /** The form is done with: back from the trend leads to where all measures are. */
  private showTrend() {
    // `findProblem` has refused a null choice by now. Choice 3 gives item 4, which the trend turns
    // back into tab 3; it has to be set before the trend loads.
    if (this.kind === 'sugar') this.trends.sugarItem = this.choice! + 1
    this.router.makeBehindCurrent()
    this.router.returnTo('weight_manage', { showType: this.kind })
  }
}

declare module '@/screen_framework/states' {
  interface Opened {
    weight_add: { kind?: MeasureKind }
  }
}

VumoModule()
  .group('vumo.helvaran.health.weight.add.controller')
  .type('controller')
  .name('WeightAddController')
  .params(['Router', 'Current', 'VumoMessageService', 'WeightAddService', 'WeightManageService'])
  .action((...services) => new WeightAddController(...services))
  .build()
