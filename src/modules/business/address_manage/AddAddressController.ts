/*
 * Lets the user write a new delivery address and leads to the address book once it is saved.
 * AddressForm does the checking, sending and messages; this class supplies where the record goes
 * and what comes next. The form starts empty, and the opener's ROUTER goes along when the delivery
 * range is asked for.
 */
import { Current } from '@/common/Current'
import type { Router } from '@/screen_framework/router'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { SendAddressService } from '../appoint/SendAddressService'
import { AddressForm } from './AddressForm'
import { AddressmanageService, type AddressModel } from './AddressmanageService'

declare module '@/screen_framework/states' {
  interface Opened {
    add_address: { ROUTER?: string }
  }
}

export class AddAddressController extends AddressForm {
  /** The new address is used from now on. */
  isCurrent = false

  constructor(
    current: Current,
    ranges: SendAddressService,
    message: VumoMessageService,
    private readonly service: AddressmanageService,
    private readonly router: Router,
  ) {
    super(current, ranges, message, 'add_address', {}, router.opened('add_address').ROUTER)
  }

  protected store(record: AddressModel) {
    // The form's record carries no such flag, so it is set here: 1 when isCurrent is on, otherwise
    // 0.
    const address = { ...record, CURRENT_ADDRESS: this.isCurrent ? 1 : 0 }
    // This call looks in the book when no answer came, so a lost reply need not end in a second
    // copy.
    return this.service.saveAddress(this.current.user.USER_ID, address)
  }
  protected goOn() {
    this.router.go('address_manage')
  }
}

VumoModule()
  .group('vumo.helvaran.add_address.controller')
  .type('controller')
  .name('AddAddressController')
  .params(['Current', 'SendAddressService', 'VumoMessageService', 'AddressmanageService', 'Router'])
  .action((...services) => new AddAddressController(...services))
  .build()
