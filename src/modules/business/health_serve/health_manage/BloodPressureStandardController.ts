import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** Nothing changes on this page. */
export class BloodPressureStandardController extends Scope {}

VumoModule()
  .group('vumo.helvaran.center.controller.blood_pressure_standard')
  .type('controller')
  .name('BloodPressureStandardController')
  .params([])
  .action(() => new BloodPressureStandardController())
  .build()
