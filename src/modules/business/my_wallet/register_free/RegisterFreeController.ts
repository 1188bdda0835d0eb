import { LoadedRecord } from '@/common/LoadedRecord'
import { Sending } from '@/common/Sending'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { askVisitStatus } from '../visit_status'
import { type FreeRegistrations, RegisterFreeService } from './RegisterFreeService'

/** What the fund for free registrations has paid for the account. */
export class RegisterFreeController extends Scope {
  readonly records: LoadedRecord<FreeRegistrations>
  readonly sending = new Sending()

  constructor(service: RegisterFreeService) {
    super()
    this.records = new LoadedRecord('account', (...answer) => service.getRegisterFreeRecords(...answer))
  }

  onGetNjRecordBtn() {
    askVisitStatus(this.sending, { needsCard: true })
  }
}

VumoModule()
  .group('vumo.helvaran.myWallet.registerFree.controller')
  .type('controller')
  .name('RegisterFreeController')
  .params(['RegisterFreeService'])
  .action((...services) => new RegisterFreeController(...services))
  .build()
