/*
 * Adds nothing to HouseholdPage, so the page works with the household that the main controller has
 * loaded.
 */
import { VumoModule } from '@/vumo_framework/VumoModule'
import { HouseholdPage } from './HouseholdPage'

export class MyFamilyController extends HouseholdPage {}

VumoModule()
  .group('vumo.helvaran.ncms.my_family.controller')
  .type('controller')
  .name('MyFamilyController')
  .params([])
  .action(() => new MyFamilyController())
  .build()
