/*
 * Tells the rest of the app what it runs on and how large the window is, with sizes measured by
 * the utils service. The platform is read once at construction; the device flag and root scope are
 * filled in later from outside.
 */
import { Live } from '@/screen_framework/scope'
import type { AppScope } from './AppScope'
import { VumoModule } from './VumoModule'
import { VumoUtilsService } from './VumoUtilsService'

/**
 * Anything but iOS and Android gets the browser's own name in lower case, so 'Win32' becomes
 * 'win32'.
 */
const platformOf = (agent: string) =>
  /iPad|iPhone|iPod/.test(agent)
    ? 'ios'
    : /Android/.test(agent)
      ? 'android'
      : navigator.platform.toLowerCase()

/** Where the app runs; the last two are known once the platform is ready. */
export class VumoEnv extends Live {
  readonly PLATFORM = platformOf(navigator.userAgent)
  IS_IN_DEVICE: boolean | null = null
  ROOT_SCOPE: AppScope | null = null

  constructor(private readonly utils: VumoUtilsService) {
    super()
  }

  /** Of the window now. */
  get innerSize() {
    return this.utils.getInnerSizeForDevice()
  }

  /**
   * The sizes put on the scope are those at this call and do not follow a resize, unlike the
   * getter above.
   */
  initScopeEnv(scope: AppScope) {
    this.ROOT_SCOPE = scope
    scope.VumoEnv = {
      innerSize: this.utils.getInnerSizeForDevice(),
      innerSizeSource: this.utils.getInnerSize(),
    }
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    VumoEnv: VumoEnv
  }
}

VumoModule()
  .group('vumo.framework.base.env')
  .type('service')
  .name('VumoEnv')
  .params(['VumoUtilsService'])
  .action((utils) => new VumoEnv(utils))
  .build()
