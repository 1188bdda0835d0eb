import { isWebAddress } from '@/common/outside'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

declare module '@/screen_framework/states' {
  interface Opened {
    homeWebNoTitle: { openUrl?: string }
    homeWebAdvNoTitle: { openUrl?: string }
  }
}

/** A page that brings its own title and way back. */
export class HomeWebNoTitleController extends Scope {
  /** Empty when there is none to show. */
  readonly openUrl: string

  constructor(
    { openUrl }: { openUrl?: string },
    /** The global function that the page calls when it is ready. */
    readonly loadedCall: string,
  ) {
    super()
    this.openUrl = isWebAddress(openUrl) ? openUrl : ''
  }
}

VumoModule()
  .group('vumo.helvaran.home.homeWebNoTitle.controller')
  .type('controller')
  .name('homeWebNoTitleController')
  .params(['Router'])
  .action(
    (router) => new HomeWebNoTitleController(router.opened('homeWebNoTitle'), 'hideLoadByHomeWebNoTitle'),
  )
  .build()
