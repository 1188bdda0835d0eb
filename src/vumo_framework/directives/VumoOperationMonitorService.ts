import { Live } from '@/screen_framework/scope'
import { VumoModule } from '../VumoModule'

/** Which service, by its name on the app-wide scope, hears of taps on marked elements. */
export class VumoOperationMonitorService extends Live {
  monitorServiceName: string | null = null
  monitorMethodName: string | null = null
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    VumoOperationMonitorService: VumoOperationMonitorService
  }
}

VumoModule()
  .group('vumo.framework.directive.operation_monitor.service')
  .type('service')
  .name('VumoOperationMonitorService')
  .action(() => new VumoOperationMonitorService())
  .build()
