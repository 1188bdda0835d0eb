import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { ServerResult } from '@/app/HttpServiceBusService'
import type { Code } from '@/common/records'
import { VumoModule } from '@/vumo_framework/VumoModule'

export interface RoleRow {
  ROLE_CODE: Code
}

/** The roles that an account can act in. */
export class RoleViewService {
  constructor(private readonly http: HttpServiceBus) {}

  queryDevList(onReply: (reply: ServerResult<{ rows?: RoleRow[] } | null>) => void, onFail?: () => void) {
    this.http.connect<{ rows?: RoleRow[] } | null>({
      url: '/UserRoleManagementBackground/action/UserRoleManagementBackgroundActionC.jspx',
      params: { op: 'queryAll' },
      onSuccess: onReply,
      onError: () => onFail?.(),
    })
  }

  updateUserRole(
    onReply: (reply: ServerResult) => void,
    role: { ROLE_CODE: Code; USER_ID?: string },
    onFail?: () => void,
  ) {
    this.http.connect({
      url: 'user/action/LoginAction.jspx',
      params: { op: 'updateUserView', postdata: JSON.stringify(role) },
      onSuccess: onReply,
      onError: () => onFail?.(),
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    RoleViewService: RoleViewService
  }
}

VumoModule()
  .group('vumo.helvaran.center.role_view.service')
  .type('service')
  .name('RoleViewService')
  .params(['HttpServiceBus'])
  .action((...services) => new RoleViewService(...services))
  .build()
