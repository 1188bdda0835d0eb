/*
 * Shows which medicines are due, with the diagnosis and the doctor who can be written to. The
 * record comes from the data given or by the id of its notice, and its medicine list also goes
 * back to the server to mark the reminder as read. The getters read the record afresh, so they
 * follow it when it loads later.
 */
import type { LoadedRecord } from '@/common/LoadedRecord'
import { rowsIn } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { NoticeRecordService } from '../../messagecenter/NoticeRecordService'
import { PurchaseMedinceService } from '../../appointment/network_clinic/PurchaseMedinceService'
import { MedicationPushService } from './MedicationPushService'

interface Medicine {
  drugName?: string
  /** How much, how often. */
  usage?: string
  time?: string
}
interface Medication {
  doctorName?: string
  diagnosis?: string
  medicineList?: Medicine[] | string
}

declare module '@/screen_framework/states' {
  interface Opened {
    medication_push: { medicationData?: object; messageId?: string }
  }
}

/** It is time to take medicines. */
export class MedicationPushController extends Scope {
  readonly record: LoadedRecord<Medication>

  constructor(
    notices: NoticeRecordService,
    service: MedicationPushService,
    private readonly doctors: PurchaseMedinceService,
    router: Router,
  ) {
    super()
    const { medicationData, messageId } = router.opened('medication_push')
    // The server takes the list as text: a list that came as text goes on unchanged, and rows
    // become JSON. A missing list stays undefined, for which the service sends nothing.
    this.record = notices.recordOf<Medication>(medicationData, messageId, ({ medicineList }) =>
      service.updateReadFlag(typeof medicineList === 'string' ? medicineList : JSON.stringify(medicineList)),
    )
  }

  get medicines() {
    return rowsIn(this.record.data?.medicineList)
  }
  get diagnosis() {
    const { diagnosis } = this.record.data ?? {}
    // The diagnosis can arrive as the word "null", which must not show as if it were one.
    return diagnosis === 'null' ? '' : (diagnosis ?? '')
  }
  /** How many characters of it have room beside its name. */
  get room() {
    // Takes 150 pixels for what stands beside it and 14 for each character: a window 375 wide
    // gives 225 / 14, so 16 characters.
    return Math.floor((innerWidth - 150) / 14)
  }

  chatWithDoctor(doctorName: string) {
    this.doctors.chatWithDoctor({ doctorName, type: 3 })
  }
}

VumoModule()
  .group('vumo.helvaran.patients_group.medication_push.controller')
  .type('controller')
  .name('MedicationPushController')
  .params(['NoticeRecordService', 'MedicationPushService', 'PurchaseMedinceService', 'Router'])
  .action((...services) => new MedicationPushController(...services))
  .build()
