import { routes } from './entry'

export const ADDRESS_MANAGE_TABLE = routes('address_manage', {
  address_manage: { controller: 'AddressManageController', file: 'index', cache: false },
  add_address: 'AddAddressController',
  edit_address: 'EditAddressController',
})
