import { Current } from '@/common/Current'
import { LoadedList } from '@/common/LoadedRecord'
import { textsOf } from '@/common/text'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { type DeliveryProvince, SendAddressService } from './SendAddressService'

/** Where the current hospital sends medicine to; opened over the page of a booking. */
export class SendAddressController extends Scope {
  readonly addressData: LoadedList<DeliveryProvince>

  constructor(service: SendAddressService, current: Current) {
    super()
    this.addressData = new LoadedList(
      'hospital',
      (onReply, onError) =>
        service.queryAddress(current.hospital.id, '', (data) => onReply({ success: true, data }), onError),
      { empty: textsOf('send_address')('notEmptyaddress', '暂无配送范围！') },
    )
  }
}

VumoModule()
  .group('vumo.helvaran.appoint.send_address.controller')
  .type('controller')
  .name('SendAddressController')
  .params(['SendAddressService', 'Current'])
  .action((...services) => new SendAddressController(...services))
  .build()
