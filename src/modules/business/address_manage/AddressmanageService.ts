/*
 * Reads and changes the account's delivery addresses through a single endpoint, where `op` picks
 * the operation. Reading reports through callbacks, while changes return a promise of an Outcome.
 * Adding is the special case: a lost answer leaves open whether the address exists, so
 * saveAddress() hands UnansweredService a way to look it up in the book.
 */
import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { OnReply } from '@/common/LoadedRecord'
import type { Code } from '@/common/records'
import { UnansweredService } from '@/common/UnansweredService'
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
  constructor(
    private readonly http: HttpServiceBus,
    private readonly unanswered: UnansweredService,
  ) {}

  /** `router` says who asks. */
  queryAllAddressData(
    USER_ID: string | undefined,
    router: string,
    onReply: OnReply<AddressModel[]>,
    onError: () => void,
  ) {
    // The data may be null; find() takes that for an empty book.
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

  /** These end with null when no answer came. */
  delAddressData(ADDRESS_ID: string | undefined) {
    return this.change({ op: 'deleteUserReceiveAddress', ADDRESS_ID })
  }
  selAddress(USER_ID: string | undefined, ADDRESS_ID: string | undefined) {
    return this.change({ op: 'changeUserCurrentReceiveAddress', ADDRESS_ID, USER_ID })
  }
  /**
   * ADDRESS_MODEL has to carry its ADDRESS_ID, as nothing else in the request names the address to
   * change.
   */
  editSaveAddress(ADDRESS_MODEL: AddressModel) {
    return this.change({ op: 'updateUserReceiveAddress', ADDRESS_MODEL })
  }

  /** Saves a new address once: where no answer came, the book tells whether it has arrived. */
  async saveAddress(USER_ID: string | undefined, ADDRESS_MODEL: AddressModel): Promise<Outcome> {
    // `reply` is the server's own answer, `found` is what the look into the book gave.
    const { reply, found } = await this.unanswered.send(['address', USER_ID], null, {
      send: () => this.change({ op: 'addUserReceiveAddress', USER_ID, ADDRESS_MODEL }),
      look: () => this.find(USER_ID, ADDRESS_MODEL),
    })
    // The server's answer comes first. Without one, a found address gives success true, null gives
    // success false, and undefined gives null: still unknown.
    return reply ?? (found === undefined ? null : { success: !!found })
  }

  /**
   * Resolves to the matching address, to null when the book was read and lacks it, and to
   * undefined when it could not be read. Keep the last two apart: saveAddress() reports the one as
   * a failure and the other as unknown.
   */
  private find(USER_ID: string | undefined, address: AddressModel) {
    return new Promise<AddressModel | null | undefined>((resolve) =>
      this.queryAllAddressData(
        USER_ID,
        'center',
        ({ success, data }) =>
          resolve(success ? ((data ?? []).find((one) => isSame(one, address)) ?? null) : undefined),
        () => resolve(undefined),
      ),
    )
  }

  private change(params: Record<string, unknown>): Promise<Outcome> {
    return this.http.request({ url: ADDRESSES, params })
  }
}

/**
 * null stands for no answer. Callers must not treat it like success false, because the change may
 * have gone through.
 */
export type Outcome = { success: boolean; message?: string } | null

/**
 * A new address has no ADDRESS_ID yet, so these four fields decide. Values are compared as trimmed
 * strings, and missing equals blank: a two-level region has no COUNTY_CODE and still matches a
 * stored ''.
 */
const isSame = (one: AddressModel, other: AddressModel) =>
  (['NAME', 'PHONE_NUMBER', 'COUNTY_CODE', 'DETIL_ADDRESS'] as const).every(
    (field) => String(one[field] ?? '').trim() === String(other[field] ?? '').trim(),
  )

declare module '@/screen_framework/injector' {
  interface Injectables {
    AddressmanageService: AddressmanageService
  }
}

VumoModule()
  .group('vumo.helvaran.address_manage.service')
  .type('service')
  .name('AddressmanageService')
  .params(['HttpServiceBus', 'UnansweredService'])
  .action((...services) => new AddressmanageService(...services))
  .build()
