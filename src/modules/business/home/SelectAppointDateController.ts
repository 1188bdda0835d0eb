/*
 * Runs the page where a booking starts with a day. Creating the controller reports the opening to
 * the server, and the view hands over its calendar through `bind`, so that one call can move both
 * the month label and the widget. A tapped day is checked against today; after that a server
 * setting decides between the appointment page and the doctor search, which goes through the city
 * list when no city is stored.
 */
import { isCode } from '@/common/flags'
import dayjs from 'dayjs'
import { now } from '@/common/dates'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { CalendarDay } from '@/vumo_framework/widgets/calendar/VumoCalendarBuilder'
import type { Calendar } from '@/vumo_framework/widgets/calendar/VumoCalendarDirective.vue'
import { HomeService } from './HomeService'
import { SelectAppointDateService } from './SelectAppointDateService'

const DAY = 'YYYY/MM/DD'
const DOCTORS = 'find_doctor_dept_info'

/** Begins a booking with the day of the visit. */
export class SelectAppointDateController extends Scope {
  /** Months from the present one. */
  curCursor = 0
  private calendar?: Calendar

  constructor(
    private readonly caches: CacheServiceBus,
    private readonly router: Router,
    private readonly message: VumoMessageService,
    private readonly i18n: VumoI18nService,
    private readonly home: HomeService,
    private readonly dates: SelectAppointDateService,
  ) {
    super()
    dates.enterSelectDate()
  }

  get DateMoth() {
    // Follows from the cursor alone: with 2 in November 2024 it reads 2025年01月.
    return now().startOf('month').add(this.curCursor, 'month').format('YYYY年MM月')
  }

  bind(calendar: Calendar) {
    this.calendar = calendar
  }

  changeDateMonth(step: -1 | 1) {
    // The cursor moves even when no calendar is bound yet. It has no limit here, so past months
    // can be shown; `itemClick` turns their days down.
    this.curCursor += step
    if (step < 0) this.calendar?.prevMonth()
    else this.calendar?.nextMonth()
  }

  itemClick({ year, month, day }: CalendarDay) {
    // `Date` counts months from 0, the calendar from 1: month 3 is passed as 2 and means March.
    const date = dayjs(new Date(year, month - 1, day)).format(DAY)
    // Plain text comparison works because the year comes first and every part is padded:
    // '2025/03/09' < '2025/03/10'. Today itself is let through.
    if (date < now().format(DAY)) {
      const content = this.i18n.get('seletAppointDate.selectDateTips', '只支持今天及以后的日期')
      return this.message.broadcast({ content })
    }
    this.dates.querySystemParam((value) => {
      if (isCode(value, 0)) this.home.goToAppointment(date)
      else this.findDoctors(date)
    })
  }

  private findDoctors(selDateStr: string) {
    const { LAST_PROVINCE_CITY_INFO } = CACHE_CONSTANTS.STORAGE_CACHE
    if (this.caches.getStorageCache().get(LAST_PROVINCE_CITY_INFO))
      return this.router.go(DOCTORS, { selDateStr })
    const { router } = this
    // The chosen day waits in this closure while the user picks a city.
    const onChosen = () => {
      router.makeBehindCurrent()
      router.go(DOCTORS, { selDateStr })
    }
    router.go('multiple_city_list', { onChosen })
  }
}

VumoModule()
  .group('vumo.helvaran.home.selectDate.controller')
  .type('controller')
  .name('SelectAppointDateController')
  .params([
    'CacheServiceBus',
    'Router',
    'VumoMessageService',
    'VumoI18nService',
    'HomeService',
    'SelectAppointDateService',
  ])
  .action((...services) => new SelectAppointDateController(...services))
  .build()
