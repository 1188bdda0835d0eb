/*
 * Loads the cashback rules, a single string, through CashbackService as soon as its LoadedRecord
 * asks for them.
 */
import { LoadedRecord } from '@/common/LoadedRecord'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { CashbackService } from './CashbackService'

/** The rules of what patients get back of what they pay. */
export class CashbackController extends Scope {
  readonly rules: LoadedRecord<string>

  constructor(service: CashbackService) {
    super()
    // The arrow function keeps loadData bound to the service; passed on bare, it would lose
    // this.http.
    this.rules = new LoadedRecord('hospital', (...answer) => service.loadData(...answer))
  }
}

VumoModule()
  .group('vumo.helvaran.myWallet.cashback.controller')
  .type('controller')
  .name('CashbackController')
  .params(['CashbackService'])
  .action((...services) => new CashbackController(...services))
  .build()
