/*
 * Lists the doctors the patient can write to and opens the board for the one chosen. The list
 * loads through the service, which adds hospital, user and patient itself. The board gets a copy
 * of the row and a callback that reports the unread count back to this list.
 */
import { OperationMonitor } from '@/app/services/OperationMonitor'
import { Current } from '@/common/Current'
import { LoadedList } from '@/common/LoadedRecord'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { DoctorSelectService, type SeenDoctor } from './DoctorSelectService'

/** The doctors whom the patient has seen at the current hospital. */
export class DoctorSelectController extends Scope {
  readonly doctors: LoadedList<SeenDoctor>

  constructor(
    readonly current: Current,
    private readonly router: Router,
    private readonly monitor: OperationMonitor,
    service: DoctorSelectService,
  ) {
    super()
    // `answers` are the list's own reply and error callbacks, in the order the service expects.
    // The text is what an empty list shows.
    this.doctors = new LoadedList('person', (...answers) => service.queryDoctorList(...answers), {
      empty: textsOf('interaction')('empty', '您在本院还没有挂过号的医生，就诊后可在这里给医生留言'),
    })
  }

  changePatient() {
    this.router.go('custom_patient')
  }

  open(doctor: SeenDoctor) {
    this.monitor.record('itemClick', 'interaction')
    // The rows carry no hospital, so the current one is added; standing after the spread, it would
    // also win over one in the row.
    const { id, name } = this.current.hospital
    this.router.go('doctorMessageBoard', {
      paramData: { ...doctor, HOSPITAL_ID: id, HOSPITAL_NAME: name },
      // Writes into the row itself, not the copy handed over: a `READ_NUM` of 2 becomes 0 once
      // everything is read, without loading the list again.
      onRead: (unread) => (doctor.READ_NUM = unread),
    })
  }
}

VumoModule()
  .group('vumo.helvaran.interaction.doctors.controller')
  .type('controller')
  .name('DoctorSelectController')
  .params(['Current', 'Router', 'OperationMonitor', 'DoctorSelectService'])
  .action((...services) => new DoctorSelectController(...services))
  .build()
