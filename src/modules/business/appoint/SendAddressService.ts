import { HttpServiceBus } from '@/app/HttpServiceBus'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

interface DeliveryCity {
  CITY?: string
  COUNTY_LIST?: { COUNTY?: string }[]
  /** Their names. */
  COUNTIES?: string
}

/** Where a hospital sends medicine to. */
export interface DeliveryProvince {
  PROVINCE?: string
  CITY_LIST?: DeliveryCity[]
  /** Number of cities. */
  COUNT?: number
}

/** The same for a picker of regions: their codes; a missing list allows all. */
export interface DeliveryRange {
  PROVINCE?: string[]
  CITY?: string[]
  COUNTY?: string[]
}

export class SendAddressService extends Live {
  constructor(private readonly http: HttpServiceBus) {
    super()
  }

  /** A refusal is shown here. */
  queryAddress(
    HOSPITAL_ID: string,
    ROUTER: string,
    onList: (list: DeliveryProvince[]) => void,
    onFail?: () => void,
  ) {
    this.ask<DeliveryProvince[]>(
      { HOSPITAL_ID, ROUTER },
      (list) => onList((list ?? []).map(summarize)),
      onFail,
    )
  }

  /** `ROUTER`, who asks, must not be empty. */
  queryRange(HOSPITAL_ID: string, ROUTER: string, onRange: (range: DeliveryRange) => void) {
    this.ask<DeliveryRange>({ HOSPITAL_ID, ROUTER }, (range) => onRange(range ?? {}))
  }

  private ask<T>(
    params: { HOSPITAL_ID: string; ROUTER: string },
    onData: (data: T | null) => void,
    onFail?: () => void,
  ) {
    this.http.connect<T | null>({
      url: '/receiveAddress/action/userReceiveAddressActionC.jspx',
      params: { op: 'getDistributionRange', ...params },
      showLoading: !params.ROUTER,
      refusal: 'TOAST',
      onSuccess: ({ data }) => onData(data),
      onRefused: onFail,
      onError: onFail,
    })
  }
}

function summarize(province: DeliveryProvince): DeliveryProvince {
  const CITY_LIST = (province.CITY_LIST ?? []).map((city) => ({
    ...city,
    COUNTIES: (city.COUNTY_LIST ?? []).map(({ COUNTY }) => COUNTY).join('、'),
  }))
  return { ...province, CITY_LIST, COUNT: CITY_LIST.length }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    SendAddressService: SendAddressService
  }
}

VumoModule()
  .group('vumo.helvaran.send_address.service')
  .type('service')
  .name('SendAddressService')
  .params(['HttpServiceBus'])
  .action((...services) => new SendAddressService(...services))
  .build()
