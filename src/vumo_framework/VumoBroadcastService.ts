import type { Scope } from '@/screen_framework/scope'
import type { AppScope } from './AppScope'
import { VumoModule } from './VumoModule'

/** What events carry. Features add theirs; the others carry what their listeners say. */
// eslint-disable-next-line @typescript-eslint/no-empty-object-type
export interface Broadcasts {}
type Carried<N extends string, Else> = N extends keyof Broadcasts ? Broadcasts[N] : Else

/** Named events for the whole app, delivered at once to every scope that subscribed. */
export class VumoBroadcastService {
  constructor(private readonly root: AppScope) {}

  doSend<N extends string>(name: N, data?: Carried<N, unknown>) {
    this.root.$broadcast(name, data)
  }
  /** The subscription ends with the scope. */
  doRegister<T = unknown, N extends string = string>(
    scope: Scope,
    name: N,
    callback: (data: Carried<N, T>) => void,
  ) {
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
