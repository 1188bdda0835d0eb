import { Current } from '@/common/Current'
import { Countdowns } from '@/common/Countdown'
import { onBack } from '@/common/navigation'
import { PagedRows } from '@/common/PagedRows'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { bridge, hasHost } from '@/vumo_framework/bridge'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { AppointmentRegistListService, type ListedRecord } from './AppointmentRegistListService'
import { BookingDeeds } from './BookingDeeds'

const STATE = 'appointment_regist_list'
const VISITS = 'zerede->MAIN_TAB.medicalGuide'

/** All that the current patient has booked, and what can be done about it. */
export class AppointmentRegistListController extends Scope {
  records!: PagedRows<ListedRecord>
  readonly deeds = new BookingDeeds(this, STATE, () => this.records.refresh())
  readonly times = new Countdowns()
  /** The hospital's doctors can be written to. */
  DoctorPatientNotHidden = false
  private isSame = () => false

  constructor(
    private readonly router: Router,
    private readonly current: Current,
    private readonly service: AppointmentRegistListService,
    listeners: VumoListenerRegister,
  ) {
    super()
    this.enter()
    listeners.regist({ when: 'BEFORE_ENTER', direction: 'back', action: () => this.enter() })
    listeners.regist({ when: 'BEFORE_LEAVE', action: () => this.times.stop() })
    onBack(() => this.back())
  }

  /** Another patient's or hospital's list begins afresh. */
  private enter() {
    if (!this.isSame()) {
      this.isSame = this.current.mark('user', 'patient', 'hospital')
      this.DoctorPatientNotHidden = false
      this.records = new PagedRows((page, answer) => {
        const { records } = this
        this.service.getAppointList(page, {
          ...answer,
          rows: (rows, isLast) => {
            const shown = (rows ?? []).filter((record) => this.isWanted(record))
            answer.rows(shown, isLast)
            // A late answer is for a list that is gone.
            if (records !== this.records) return
            this.countDown()
            if (!shown.length && !isLast) records.more()
          },
        })
      })
    }
    this.records.refresh()
    const { isSame } = this
    this.service.addParameter(() => isSame === this.isSame && (this.DoctorPatientNotHidden = true))
  }

  /** Who opened the app for one hospital sees that one's bookings. */
  private isWanted({ HOSPITAL_ID }: ListedRecord) {
    const { hospitalID, businessType } = this.current.launch
    if (!hospitalID || businessType) return true
    return String(HOSPITAL_ID ?? '')
      .toLowerCase()
      .includes(String(hospitalID).toLowerCase())
  }

  private countDown() {
    if (!this.$isShown) return
    const left = this.records.rows.map(({ deadline = 0 }) => (deadline - Date.now()) / 1000)
    this.times.start(left, () => this.records.refresh())
  }

  back() {
    if (this.router.wayBack) this.router.wayBack()
    else if (hasHost()) bridge.closeWebview({})
    else if (this.router.behind) this.router.back()
    else this.router.go(VISITS)
  }
}

VumoModule()
  .group('vumo.helvaran.appointment.appointment_regist_list.controller')
  .type('controller')
  .name('AppointmentRegistListController')
  .params(['Router', 'Current', 'AppointmentRegistListService', 'VumoListenerRegister'])
  .action((...services) => new AppointmentRegistListController(...services))
  .build()
