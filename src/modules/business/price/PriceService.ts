/*
 * Sends the price requests to one server endpoint, where the op parameter selects the operation.
 * The four queries go through a shared helper and hand the server's reply to the caller unchanged,
 * so callers must check success and cope with absent data. Reporting interest goes out on its own
 * and hands nothing back.
 */
import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { ServerResult } from '@/app/HttpServiceBusService'
import type { Code } from '@/common/records'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** 0 drugs, 1 service items. */
export type PriceKind = 0 | 1

export interface PriceEntry {
  ITEM_SPEC?: string
  ITEM_MEASURE_UNIT?: string | null
  ITEM_PRICE?: string | number
  PRODUCER?: string
}
export interface PricedItem {
  ITEM_NAME: string
  NAME_LIST?: PriceEntry[]
  /** Its interest has been reported. */
  flag?: boolean
}
/**
 * Carries its price fields directly, while a PricedItem keeps them in the entries of NAME_LIST.
 */
export interface HotItem extends PriceEntry {
  ITEM_NAME: string
}

type OnReply<T> = (reply: ServerResult<T | undefined>) => void

const PRICES = 'priceBoard/action/PriceBoardActionC.jspx'
/**
 * Goes to the server as COUNT and sizes the controller's paged lists, so both must keep using this
 * one value. A list of 24 arrives as 20 rows, then 4.
 */
export const PAGE_SIZE = 20

/** What the current hospital charges. */
export class PriceService extends Live {
  constructor(private readonly http: HttpServiceBus) {
    super()
  }

  queryPrice(
    kind: PriceKind,
    words: string,
    page: number,
    onReply: OnReply<PricedItem[]>,
    onError: () => void,
  ) {
    const params = { PAGE: page, COUNT: PAGE_SIZE, QUERY_TYPE: kind, KEY_WARDS: words }
    this.ask('queryPriceBoardInfo', params, onReply, onError)
  }
  queryPriceFront(kind: PriceKind, page: number, onReply: OnReply<HotItem[]>, onError: () => void) {
    this.ask('queryHotInfoDetails', { PAGE: page, COUNT: PAGE_SIZE, QUERY_TYPE: kind }, onReply, onError)
  }
  /**
   * Takes no error callback: suggestions are an extra, and a caller is not told when no answer
   * comes.
   */
  queryHotspot(kind: PriceKind, onReply: OnReply<{ rows?: { INFO_NAME: string }[] }>) {
    this.ask('queryHotInfo', { QUERY_TYPE: kind }, onReply)
  }
  queryPriceBoardParams(onReply: OnReply<{ IS_QUERY_LIST?: Code }>) {
    this.ask('queryPriceBoardParams', {}, onReply)
  }
  saveHotpot(kind: PriceKind, name: string) {
    this.http.connect({
      url: PRICES,
      params: { op: 'saveSearchHotInfo', QUERY_TYPE: kind, KEY_WARDS: name },
      showLoading: false,
    })
  }

  /**
   * The params are spread after op, so a key named op among them would replace the operation.
   */
  private ask<T>(op: string, params: object, onSuccess: OnReply<T>, onError?: () => void) {
    this.http.connect<T | undefined>({
      url: `${PRICES}?`,
      params: { op, ...params },
      showLoading: false,
      onSuccess,
      onError,
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    PriceService: PriceService
  }
}

VumoModule()
  .group('vumo.helvaran.price.service')
  .type('service')
  .name('PriceService')
  .params(['HttpServiceBus'])
  .action((...services) => new PriceService(...services))
  .build()
