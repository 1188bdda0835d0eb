/*
 * Sends the two requests of the rebate account, its record and the check before money is taken
 * out, to one address under different `op` values. Results go back through callbacks; nothing from
 * the replies is kept here.
 */
import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { ServerResult } from '@/app/HttpServiceBusService'
import type { OnReply } from '@/common/LoadedRecord'
import { Sending } from '@/common/Sending'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { BENEFITS } from '../benefits'
import type { RebateAccount } from './rebates'

/** The rebate account of the user. */
export class ApplyCashService extends Live {
  /**
   * Belongs to the service and not to a screen, so everyone given the same service sees the same
   * sending.
   */
  readonly cashingOut = new Sending()

  constructor(private readonly http: HttpServiceBus) {
    super()
  }

  getRecord(onReply: OnReply<RebateAccount>, onError: () => void) {
    // Refused replies reach `onReply` as well, which lets the controller decide whether to keep
    // the old records in sight.
    this.http.connect<RebateAccount | null>({
      url: BENEFITS,
      params: { op: 'queryFreeDetailActionC' },
      showLoading: false,
      onSuccess: onReply,
      onError,
    })
  }

  /** Whether the account may take money out at all. */
  checkBlackList(onOk: () => void, onRefused: (reply: ServerResult) => void) {
    // "NOTHING" leaves telling the user to `onRefused`, since the caller picks the dialog by
    // result code.
    this.http.connect({
      url: BENEFITS,
      params: { op: 'checkBlackListProcess' },
      refusal: 'NOTHING',
      onSuccess: onOk,
      onRefused,
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    ApplyCashService: ApplyCashService
  }
}

VumoModule()
  .group('vumo.helvaran.myWallet.applyCash.service')
  .type('service')
  .name('ApplyCashService')
  .params(['HttpServiceBus'])
  .action((...services) => new ApplyCashService(...services))
  .build()
