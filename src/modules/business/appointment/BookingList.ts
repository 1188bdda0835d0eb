import { Countdowns } from '@/common/Countdown'
import { PagedRows } from '@/common/PagedRows'
import { injector } from '@/screen_framework/injector'
import { Live, type Scope } from '@/screen_framework/scope'
import '@/common/Current'
import '@/vumo_framework/VumoListenerRegister'
import type { ListedRecord } from './AppointmentRegistListService'
import './AppointmentRegistListService'
import { BookingDeeds } from './BookingDeeds'

/** All that the current patient has booked, for a screen that shows it: `enter` loads it, also once more. */
export class BookingList extends Live {
  readonly records: PagedRows<ListedRecord>
  readonly deeds: BookingDeeds
  readonly times = new Countdowns()
  /** The hospital's doctors can be written to. */
  DoctorPatientNotHidden = false

  constructor(
    private readonly screen: Scope,
    /** Also where a booking's record returns to. */
    readonly page: 'appointment_regist_list' | 'careDoctors',
  ) {
    super()
    this.records = this.begin()
    this.deeds = new BookingDeeds(screen, page, () => this.records.load())
    const listeners = injector.get('VumoListenerRegister')
    listeners.regist({ when: 'BEFORE_LEAVE', action: () => this.times.stop() })
  }

  private get service() {
    return injector.get('AppointmentRegistListService')
  }

  enter() {
    this.records.load()
  }

  private begin() {
    const onClear = () => {
      this.DoctorPatientNotHidden = false
      this.times.stop()
    }
    const records: PagedRows<ListedRecord> = new PagedRows(
      'person',
      (page, answer) => {
        if (page === 1) this.askForBoard()
        this.service.getAppointList(page, {
          ...answer,
          rows: (rows, isLast) => {
            const shown = (rows ?? []).filter((record) => this.isWanted(record))
            answer.rows(shown, isLast)
            this.countDown()
            if (!shown.length && !isLast) records.more()
          },
        })
      },
      { onClear },
    )
    return records
  }

  private askForBoard() {
    const show = () => (this.DoctorPatientNotHidden = true)
    this.service.addParameter(injector.get('Current').whileSame(show, 'hospital'))
  }

  /** Who opened the app for one hospital sees that one's bookings. */
  private isWanted({ HOSPITAL_ID }: ListedRecord) {
    const { hospitalID, businessType } = injector.get('Current').launch
    if (!hospitalID || businessType) return true
    return String(HOSPITAL_ID ?? '')
      .toLowerCase()
      .includes(String(hospitalID).toLowerCase())
  }

  private countDown() {
    if (!this.screen.$isShown) return
    const left = this.records.rows.map(({ deadline = 0 }) => (deadline - Date.now()) / 1000)
    this.times.start(left, () => this.records.load())
  }
}
