/*
 * Changes an existing address with the checks and the sending of AddressForm, filled from the
 * record the opener passed. After success it runs the opener's onSaved or, without one, goes to
 * the address book.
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
    edit_address: {
      editAddressModel: AddressModel
      ROUTER?: string
      /** For who does not come from the address book: where to go on. */
      onSaved?: () => void
    }
  }
}

export class EditAddressController extends AddressForm {
  private readonly onSaved: () => void
  private readonly id?: string

  constructor(
    current: Current,
    ranges: SendAddressService,
    message: VumoMessageService,
    private readonly service: AddressmanageService,
    router: Router,
  ) {
    // Read before super(), which needs these values; `this` cannot be used until super() has run.
    const { editAddressModel = {}, ROUTER, onSaved } = router.opened('edit_address')
    super(current, ranges, message, 'edit_address', editAddressModel, ROUTER)
    // Kept here because the form copies just the fields it edits, so the record it builds has no
    // id.
    this.id = editAddressModel.ADDRESS_ID
    this.onSaved = onSaved ?? (() => void router.go('address_manage'))
  }

  protected store(record: AddressModel) {
    // The id is put back so that the server knows which address to update.
    return this.service.editSaveAddress({ ...record, ADDRESS_ID: this.id })
  }
  protected goOn() {
    this.onSaved()
  }
}

VumoModule()
  .group('vumo.helvaran.edit_address.controller')
  .type('controller')
  .name('EditAddressController')
  .params(['Current', 'SendAddressService', 'VumoMessageService', 'AddressmanageService', 'Router'])
  .action((...services) => new EditAddressController(...services))
  .build()
