/*
 * Gives the page that explains the weight standards a scope of its own, without state or actions.
 */
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** Nothing changes on this page. */
export class WeightStandardController extends Scope {}

VumoModule()
  .group('vumo.helvaran.center.controller.weight_standard')
  .type('controller')
  .name('WeightStandardController')
  .params([])
  .action(() => new WeightStandardController())
  .build()
