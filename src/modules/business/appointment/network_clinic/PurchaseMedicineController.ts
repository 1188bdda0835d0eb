import type { Router } from '@/screen_framework/router'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { OnlineConfirmation } from './OnlineConfirmation'
import { OnlineVisit } from './OnlineVisit'

const STATE = 'purchase_medince'

/** Medicine or examinations from afar: applied for, or followed once that is done. */
const screenOf = (router: Router) =>
  router.opened(STATE).REG_ID ? new OnlineVisit(STATE) : new OnlineConfirmation(STATE)

VumoModule()
  .group('vumo.helvaran.appointment.purchase_medince.controller')
  .type('controller')
  .name('PurchaseMedicineController')
  .params(['Router'])
  .action(screenOf)
  .build()
