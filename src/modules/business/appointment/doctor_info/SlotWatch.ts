/*
 * Takes the patient from the doctor's page to a watch for numbers. `goToAddClinic` first runs the
 * filter chain for login and patient; when that has finished, it returns to the doctor's page and
 * hands a copy of its data to `watchOneMore`.
 */
import { Current } from '@/common/Current'
import { isOn } from '@/common/flags'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { FilterChainInvoker } from '@/vumo_framework/FilterChainInvoker'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { AppointmentDoctorInfoController } from '../AppointmentDoctorInfoController'
import { watchOneMore } from '../grabbing/one_more_watch'
import type { WatchKind } from '../grabbing/rush_record'

/** The way to a reminder, or an automatic grab, of numbers that are given out later. */
export class SlotWatch extends Scope {
  constructor(
    private readonly router: Router,
    private readonly current: Current,
    private readonly filters: FilterChainInvoker,
  ) {
    super()
  }

  get canGrab() {
    return isOn(this.current.hospital.showRush)
  }

  goToAddClinic(ADD_CLINIC_TYPE: WatchKind) {
    // Only kind 1 depends on the hospital's switch; other kinds go on without it.
    if (ADD_CLINIC_TYPE === 1 && !this.canGrab) return
    this.filters.invokeChain({
      id: 'USER_LOGIN_AND_SELECT_CUSTOM_PATIENT_FILTER',
      token: 'appointment_doctor_detail',
      onFinash: () => {
        this.router.goTo('doctor_info')
        const page = this.$parent as AppointmentDoctorInfoController
        // Read after the chain has finished, not at the tap. In the object below these fields
        // stand after the spread, so they win over fields of the same name in `pageData`.
        const { id: HOSPITAL_ID, name: HOSPITAL_NAME } = this.current.hospital
        // The page may have come by a watch that is over.
        const doctor = { ...page.pageData, RUSH_ID: undefined, ADD_CLINIC_TYPE, HOSPITAL_ID, HOSPITAL_NAME }
        watchOneMore(page, doctor, { isNew: true })
      },
    })
  }
}

VumoModule()
  .group('vumo.helvaran.appointment.doctor_info.slot_watch')
  .type('controller')
  .name('SlotWatch')
  .params(['Router', 'Current', 'FilterChainInvoker'])
  .action((...services) => new SlotWatch(...services))
  .build()
