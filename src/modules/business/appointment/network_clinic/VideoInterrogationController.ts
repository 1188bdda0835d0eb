import type { Router } from '@/screen_framework/router'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { OnlineConfirmation } from './OnlineConfirmation'
import { OnlineVisit } from './OnlineVisit'

const STATE = 'video_interrogation'

/** A visit by video: booked, or followed once it is. */
const screenOf = (router: Router) =>
  router.opened(STATE).REG_ID ? new OnlineVisit(STATE) : new OnlineConfirmation(STATE)

VumoModule()
  .group('vumo.helvaran.appointment.video_interrogation.controller')
  .type('controller')
  .name('VideoInterrogationController')
  .params(['Router'])
  .action(screenOf)
  .build()
