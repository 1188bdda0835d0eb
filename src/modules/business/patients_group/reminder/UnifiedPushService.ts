/*
 * Holds the id of a pushed page's notice and whether a push from outside led to it; it is plain
 * state and loads nothing itself.
 */
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** The pushed web page to load. */
export class UnifiedPushService extends Live {
  messageId?: string
  isFromOuterPush = false
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    UnifiedPushService: UnifiedPushService
  }
}

VumoModule()
  .group('vumo.helvaran.patients_group.unified_push.service')
  .type('service')
  .name('UnifiedPushService')
  .action(() => new UnifiedPushService())
  .build()
