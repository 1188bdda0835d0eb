import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** The medication reminder to load. */
export class MedicationPushService extends Live {
  messageId?: string
  isFromOuterPush = false
  isFromWeChat = false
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
  .action(() => new MedicationPushService())
  .build()
