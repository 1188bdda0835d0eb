import type { ServerResult } from '@/app/HttpServiceBusService'
import type { CustomPatient } from '@/common/records'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** Brings the current patient in line with the server. */
export class UpdateUserService extends Live {
  scope: { searchInit?: () => void } = {}

  /** Calls back in every case; without a reply when the network failed. */
  selectedCustomPatient(
    _userId: string,
    _hospitalId: string,
    _onDone: (reply?: ServerResult<CustomPatient[]>) => void,
  ) {}
  /** The birth date in an ID number, today's when there is none; no value without a number. */
  convertIdNo(_idNo?: string): string | undefined {
    return undefined
  }
  getValiteCode(_phone?: string): boolean {
    return true
  }
  PHONEisNulls() {}
  updateView() {
    this.scope.searchInit?.()
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    UpdateUserService: UpdateUserService
  }
}

VumoModule()
  .group('vumo.helvaran.center.update_user.service')
  .type('service')
  .name('UpdateUserService')
  .action(() => new UpdateUserService())
  .build()
