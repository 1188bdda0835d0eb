/*
 * Tells the server that a reminder to take medicines was read, naming the reminder by its medicine
 * list.
 */
import { HttpServiceBus } from '@/app/HttpServiceBus'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** The server side of a reminder to take medicines. */
export class MedicationPushService {
  constructor(private readonly http: HttpServiceBus) {}

  /** The patient has seen what to take. */
  updateReadFlag(medicineList?: string) {
    // Without a list, or with an empty one, there is nothing to mark, so no request goes out.
    if (!medicineList) return
    // It runs behind the page: no loading sign shows, and the caller gets no word of the outcome.
    this.http.connect({
      url: 'messageCenter/action/MessageCenterActionC.jspx',
      params: { op: 'updateMedicineRemindReadFlag', medicineList },
      showLoading: false,
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    MedicationPushService: MedicationPushService
  }
}

VumoModule()
  .group('vumo.helvaran.patients_group.medication_push.service')
  .type('service')
  .name('MedicationPushService')
  .params(['HttpServiceBus'])
  .action((...services) => new MedicationPushService(...services))
  .build()
