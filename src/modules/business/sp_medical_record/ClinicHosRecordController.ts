/*
 * Lists the doctors of the visit that the screen was opened with and leads on to the rating of one
 * of them. The visit is handed on to the service, which loads the doctors, and later to the rating
 * screen. Coming back from there loads the list again.
 */
import { LoadedList } from '@/common/LoadedRecord'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { type MedicalContent, type MedicalRecordItem, MedicalRecordService } from './MedicalRecordService'

/** The doctors of one visit. */
export class ClinicHosRecordController extends Scope {
  readonly visit?: MedicalRecordItem
  /**
   * Null if the screen was opened without a visit; then nothing is loaded either.
   */
  readonly doctors: LoadedList<MedicalContent> | null = null

  constructor(
    private readonly router: Router,
    service: MedicalRecordService,
    listeners: VumoListenerRegister,
  ) {
    super()
    const { medicalRecordItem: visit } = router.opened('sp_clinic_hos_record')
    this.visit = visit
    // Has to come before the listener is registered, as there would be no list to reload.
    if (!visit) return
    // The service's own text replaces the message of the reply. It stands after the spread, or the
    // server's would win.
    const doctors = new LoadedList<MedicalContent>(
      'opened',
      (onReply, onError) =>
        service.loadClinicHosRecord(
          visit,
          (reply) => onReply({ ...reply, message: service.failed }),
          onError,
        ),
      { empty: textsOf('sp_clinic_hos_record')('empty', '没有可评价的医生') },
    )
    this.doctors = doctors
    // A doctor may have been rated on the screen that is being left, which changes the entry here.
    listeners.regist({ when: 'BEFORE_ENTER', direction: 'back', action: () => doctors.load() })
  }

  /**
   * Called for a doctor of the list, which exists only with a visit, hence the assertion.
   */
  open(medicalContent: MedicalContent) {
    const medicalRecordItem = this.visit!
    this.router.go('sp_evaluate', { medicalRecordItem, medicalContent, queryType: medicalRecordItem.type })
  }
}

declare module '@/screen_framework/states' {
  interface Opened {
    sp_clinic_hos_record: { medicalRecordItem?: MedicalRecordItem }
  }
}

VumoModule()
  .group('vumo.helvaran.medicalRecordController.clinic_hos_record.controller')
  .type('controller')
  .name('ClinicHosRecordController')
  .params(['Router', 'MedicalRecordService', 'VumoListenerRegister'])
  .action((...services) => new ClinicHosRecordController(...services))
  .build()
