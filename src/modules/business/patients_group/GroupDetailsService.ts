import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** The patient group to show. */
export class GroupDetailsService extends Live {
  groupId = ''
  /** "InitScan": a scanned invitation names the group. */
  isScan = ''
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    GroupDetailsService: GroupDetailsService
  }
}

VumoModule()
  .group('vumo.helvaran.patients_group.group_details.service')
  .type('service')
  .name('GroupDetailsService')
  .action(() => new GroupDetailsService())
  .build()
