import type { Scope } from '@/screen_framework/scope'
import type { AppScope } from './AppScope'
import { VumoModule } from './VumoModule'

/** Named events for the whole app, delivered at once to every scope that subscribed. */
export class VumoBroadcastService {
  constructor(private readonly root: AppScope) {}

  doSend(name: string, data?: unknown) {
    this.root.$broadcast(name, data)
  }
  /** The subscription ends with the scope. */
  doRegister<T = unknown>(scope: Scope, name: string, callback: (data: T) => void) {
    return scope.$on(name, callback)
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    VumoBroadcastService: VumoBroadcastService
  }
}

VumoModule()
  .group('vumo.framework.service.broadcast3')
  .type('service')
  .name('VumoBroadcastService')
  .params(['AppScope'])
  .action((root) => new VumoBroadcastService(root))
  .build()
