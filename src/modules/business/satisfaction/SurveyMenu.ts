import { Scope } from '@/screen_framework/scope'
import { Survey, type SurveyItem, type SurveySubject } from './Survey'

export type Side = 'doctor' | 'hospital'

/** What the survey of a visit is opened with. */
export interface OpenedSurvey<Visit> {
  data?: Visit
  /** What is asked on the side that is shown first, if that is known already. */
  items?: SurveyItem[]
}

/** A visit has two sides to rate, its doctor and the hospital; what was begun on one stays while the other is shown. */
export abstract class SurveyMenu<Visit extends object> extends Scope {
  side: Side = 'doctor'
  readonly visit?: Visit
  private readonly surveys: Partial<Record<Side, Survey<Visit>>> = {}
  private items?: SurveyItem[]

  constructor(
    { data, items }: OpenedSurvey<Visit>,
    protected readonly subjects: Record<Side, SurveySubject<Visit>>,
  ) {
    super()
    this.visit = data
    this.items = items
  }

  /** For the page of a side; nothing when nobody has chosen a visit. */
  show(side: Side): Survey<Visit> | null {
    this.side = side
    if (!this.visit) return null
    const { items } = this
    this.items = undefined
    return (this.surveys[side] ??= new Survey(this, this.subjects[side], this.visit, items))
  }

  choose(side: Side) {
    if (side === this.side) return
    const survey = this.surveys[this.side]
    const go = () => {
      if (this.surveys[side]) this.open(side)
      else this.begin(side)
    }
    if (survey) survey.leave(go)
    else go()
  }
  /** A side that has not been shown yet. */
  protected begin(side: Side, items?: SurveyItem[]) {
    this.items = items
    this.open(side)
  }
  protected abstract open(side: Side): void
}

/** One side of a visit. */
export class SurveyPage<Visit extends object = object> extends Scope {
  readonly survey: Survey<Visit> | null

  constructor(side: Side) {
    super()
    this.survey = (this.$parent as SurveyMenu<Visit>).show(side)
  }
}
