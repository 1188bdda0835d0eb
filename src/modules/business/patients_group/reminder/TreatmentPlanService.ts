/*
 * Holds the id of a treatment plan's notice and whether a status-bar push led to it. It is plain
 * state for others to set and read, and loads nothing itself.
 */
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** The treatment plan to load. */
export class TreatmentPlanService extends Live {
  messageId?: string
  /** Opened from a status-bar push. */
  isFromBar = false
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    TreatmentPlanService: TreatmentPlanService
  }
}

VumoModule()
  .group('vumo.helvaran.patients_group.treatment_plan.service')
  .type('service')
  .name('TreatmentPlanService')
  .action(() => new TreatmentPlanService())
  .build()
