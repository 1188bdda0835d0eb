import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { OnReply } from '@/common/LoadedRecord'
import type { Code } from '@/common/records'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** Where medicine and cards are sent to. */
export interface AddressModel {
  ADDRESS_ID?: string
  /** The receiver's. */
  NAME?: string
  PHONE_NUMBER?: string
  PROVINCE?: string
  PROVINCE_CODE?: string
  CITY?: string
  CITY_CODE?: string
  COUNTY?: string
  COUNTY_CODE?: string
  /** The region, to be read. */
  ADDRESS?: string
  DETIL_ADDRESS?: string
  /** 1: the one that is used. */
  CURRENT_ADDRESS?: Code
}

const ADDRESSES = '/receiveAddress/action/userReceiveAddressActionC.jspx'

/** The account's book of delivery addresses. */
export class AddressmanageService {
  constructor(private readonly http: HttpServiceBus) {}

  /** `router` says who asks. */
  queryAllAddressData(
    USER_ID: string | undefined,
    router: string,
    onReply: OnReply<AddressModel[]>,
    onError: () => void,
  ) {
    this.http.connect<AddressModel[] | null>({
      url: ADDRESSES,
      params: { op: 'queryUserReceiveAddressList', USER_ID, router },
      showLoading: false,
      onSuccess: onReply,
      onError,
    })
  }

  queryAddressInfoById(ADDRESS_ID: string, onAddress: (address: AddressModel) => void) {
    this.http.connect<AddressModel>({
      url: ADDRESSES,
      params: { op: 'queryAddressInfoById', ADDRESS_ID },
      refusal: 'TOAST',
      onSuccess: ({ data }) => onAddress(data),
    })
  }

  delAddressData(ADDRESS_ID: string | undefined, onReply: Done) {
    this.change({ op: 'deleteUserReceiveAddress', ADDRESS_ID }, onReply)
  }
  selAddress(USER_ID: string | undefined, ADDRESS_ID: string | undefined, onReply: Done) {
    this.change({ op: 'changeUserCurrentReceiveAddress', ADDRESS_ID, USER_ID }, onReply)
  }
  saveAddress(USER_ID: string | undefined, ADDRESS_MODEL: AddressModel, onReply: Done) {
    this.change({ op: 'addUserReceiveAddress', USER_ID, ADDRESS_MODEL }, onReply)
  }
  editSaveAddress(ADDRESS_MODEL: AddressModel, onReply: Done) {
    this.change({ op: 'updateUserReceiveAddress', ADDRESS_MODEL }, onReply)
  }

  private change(params: Record<string, unknown>, onReply: Done) {
    this.http.connect({ url: ADDRESSES, params, onSuccess: onReply })
  }
}

type Done = (reply: { success: boolean; message?: string }) => void

declare module '@/screen_framework/injector' {
  interface Injectables {
    AddressmanageService: AddressmanageService
  }
}

VumoModule()
  .group('vumo.helvaran.address_manage.service')
  .type('service')
  .name('AddressmanageService')
  .params(['HttpServiceBus'])
  .action((http) => new AddressmanageService(http))
  .build()
