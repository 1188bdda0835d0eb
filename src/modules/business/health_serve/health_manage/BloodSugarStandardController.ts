import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** Nothing changes on this page. */
export class BloodSugarStandardController extends Scope {}

VumoModule()
  .group('vumo.helvaran.center.controller.blood_sugar_standard')
  .type('controller')
  .name('BloodSugarStandardController')
  .params([])
  .action(() => new BloodSugarStandardController())
  .build()
