/*
 * Shows the outpatient visits of one hospital under two tabs, and opens the survey of the visit
 * that is picked. The chosen tab is part of every request for the list, so changing it means
 * loading again. Opening a visit first checks whether rating is possible, then picks the side to
 * show and passes the record to the router.
 */
import { Current } from '@/common/Current'
import { isCode } from '@/common/flags'
import { LoadedList } from '@/common/LoadedRecord'
import { ScrollArea } from '@/common/ScrollArea'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { isRatedTooEarly } from '../appointment/booked_record'
import { SatisfactionMainService } from './SatisfactionMainService'
import type { SurveyRecord } from './visit_survey'

/** Outpatient visits: those still to be rated, and those that are. */
export class SatisfactionClinicController extends Scope {
  /**
   * 0 lists visits still to be rated, 1 those that are; `choose` turns other numbers into 1.
   */
  status: 0 | 1 = 0
  readonly records: LoadedList<SurveyRecord>
  private readonly area = new ScrollArea(this)

  constructor(
    private readonly router: Router,
    current: Current,
    private readonly message: VumoMessageService,
    service: SatisfactionMainService,
  ) {
    super()
    // The tab is read when a request starts, not when the list is made. So `choose` must set
    // `status` before it calls `loadOther`, or the old tab would be fetched again.
    this.records = new LoadedList('person', (...answers) =>
      service.queryItems('', current.hospital.id, this.status, ...answers),
    )
  }

  choose(status: number) {
    this.status = status ? 1 : 0
    this.records.loadOther()
    this.area.toTop()
  }
  get emptyText() {
    const text = textsOf('satisfaction_clinic')
    return this.status
      ? text('emptyTextNoPingJia', '您目前没有已评价记录！')
      : text('emptyText', '您目前没有可评价的预约挂号记录！')
  }

  /** What is still to be rated comes first. */
  open(record: SurveyRecord) {
    const { IS_SUGGEST, IS_SCORE, IS_SATISFIED_OPEN } = record
    const text = textsOf('satisfaction_clinic')
    // Both refusals matter only while a side is unrated; a visit with both ratings can still be
    // opened and read.
    if (isCode(IS_SUGGEST, 0) || isCode(IS_SCORE, 0)) {
      if (isCode(IS_SATISFIED_OPEN, 0))
        return this.refuse(text('weiKaiFangContent', '该医院暂未开放满意度评价功能！'))
      if (isRatedTooEarly(record))
        return this.refuse(text('jiuZhenHouContent', '您就诊之后才可以评价该医生！'))
    }
    // The hospital comes first only when it alone is left: `IS_SUGGEST` 1 with `IS_SCORE` 0. With
    // 0 and 0, 0 and 1, or 1 and 1 the doctor's side opens.
    const side = !isCode(IS_SUGGEST, 0) && isCode(IS_SCORE, 0) ? 'hospital' : 'doctor'
    this.router.go(`satisfaction_menu.satisfaction_${side}`, { data: record })
  }
  private refuse(content: string) {
    this.message.message({ title: textsOf('commonText')('warmTipMsg', '温馨提示'), content })
  }
}

VumoModule()
  .group('vumo.helvaran.satisfaction.satisfactionClinic.controller')
  .type('controller')
  .name('SatisfactionClinicController')
  .params(['Router', 'Current', 'VumoMessageService', 'SatisfactionMainService'])
  .action((...services) => new SatisfactionClinicController(...services))
  .build()
