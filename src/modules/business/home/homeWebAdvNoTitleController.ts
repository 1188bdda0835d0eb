import { VumoModule } from '@/vumo_framework/VumoModule'
import { HomeWebNoTitleController } from './homeWebNoTitleController'

// The same for everybody: this state asks for no login.
VumoModule()
  .group('vumo.helvaran.home.homeWebAdvNoTitle.controller')
  .type('controller')
  .name('homeWebAdvNoTitleController')
  .params(['Router'])
  .action((router) => {
    const opened = router.opened('homeWebAdvNoTitle')
    return new HomeWebNoTitleController(opened, 'hideLoadByHomeWebAdvNoTitle')
  })
  .build()
