/*
 * Shows a patient's bookings and decides where leaving the screen leads. The list is loaded
 * through `bookings.enter()`, once on construction and again when the state is re-entered by going
 * back. `back()` handles every way out and asks the detail service whether the result screen
 * behind belongs to a deleted booking.
 */
import { onBack } from '@/common/navigation'
import { injector } from '@/screen_framework/injector'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { bridge, hasHost } from '@/vumo_framework/bridge'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoModule } from '@/vumo_framework/VumoModule'
import './AppointmentRegistDetilService'
import type { RecordRef } from './booked_record'
import { BookingList } from './BookingList'

const STATE = 'appointment_regist_list'
const VISITS = 'zerede->MAIN_TAB.medicalGuide'

/** The bookings of the current patient. */
export class AppointmentRegistListController extends Scope {
  readonly bookings = new BookingList(this, STATE)

  constructor(
    private readonly router: Router,
    listeners: VumoListenerRegister,
  ) {
    super()
    this.bookings.enter()
    listeners.regist({ when: 'BEFORE_ENTER', direction: 'back', action: () => this.bookings.enter() })
    onBack(() => this.back())
  }

  /** The result of a booking that was deleted here. */
  private get isBehindGone() {
    // The state's name is checked first, because the cast to `RECORD` fits only that entry.
    const { behind, entries, index } = this.router
    if (behind !== 'appointment_result') return false
    const { RECORD } = entries[index - 1].record as { RECORD?: RecordRef }
    return !!RECORD && injector.get('AppointmentRegistDetilService').isDeleted(RECORD)
  }

  /**
   * The order decides: a way back set on the router wins, then a host closes the webview. With the
   * result of a deleted booking behind, the patient lands on `VISITS`.
   */
  back() {
    if (this.router.wayBack) this.router.wayBack()
    else if (hasHost()) bridge.closeWebview({})
    else if (this.router.behind && !this.isBehindGone) this.router.back()
    else this.router.go(VISITS)
  }
}

VumoModule()
  .group('vumo.helvaran.appointment.appointment_regist_list.controller')
  .type('controller')
  .name('AppointmentRegistListController')
  .params(['Router', 'VumoListenerRegister'])
  .action((...services) => new AppointmentRegistListController(...services))
  .build()
