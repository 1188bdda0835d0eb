import { AppConfig } from '@/app/AppConfig'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { HttpServiceBus, isYes } from '@/app/HttpServiceBus'
import type { ServerResult } from '@/app/HttpServiceBusService'
import { DeploymentConfig } from '@/app/DeploymentConfig'
import { Current } from '@/common/Current'
import { isCode } from '@/common/flags'
import { isMessagingBrowser } from '@/common/messaging_browser'
import { isWebAddress } from '@/common/outside'
import type { Code } from '@/common/records'
import { VarnelLoginService } from '@/modules/business/launch/VarnelLoginService'
import { WXPublicCodeService } from '@/modules/business/launch/WXPublicCodeService'
import { plugins, type WXPayment } from '@/screen_framework/plugins'
import { bridge, hasHost } from '@/vumo_framework/bridge'
import { VumoPayService } from '@/vumo_framework/device/VumoPayService'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoLogger } from '@/vumo_framework/VumoLogger'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { InHousePayments } from './InHousePayments'
import type { PartnerAccount } from './PayConfirmService'
import { PAY, PAYMENT, PayOrderService, type PayParams } from './PayOrderService'
import { WebPayService } from './WebPayService'
import { isInBankApp, MBC_PAY, type BankOrder } from './bank_app'
import {
  convertPayType,
  FREE_REGISTRATION,
  HEALTH_CARD,
  ownersOf,
  type PayOrder,
  type PayTypeEntry,
  PREPAID_CARD,
  SMALL_CHANGE,
} from './pay_order'

/**
 * How a try to pay ended. "asked": only the server can tell. "failed": nothing was paid, and the patient knows why.
 * "refused": the same, and the booking does not stand any more.
 */
export type Outcome = 'paid' | 'asked' | 'failed' | 'refused'

/** One try to pay. */
export interface Attempt {
  order: PayOrder
  payTypes: PayTypeEntry[]
  payType: Code
  /** The order's own number and amount, or those of the patient's share beside the insurance. */
  tradeNo: string
  amount: string
  /** What the phone's payment plugins are told. */
  details: unknown[]
  params: PayParams
  /** What the patient typed: the code sent by SMS and the password of the prepaid card. */
  msgCode: string
  cardPwd?: string
  /** Why the hospital has refused it for good. */
  reason?: string
  /** From here on money may move. */
  begin(): void
  /** Whoever has gone elsewhere, or gives the order up, does not want to pay now. */
  isWanted(): Promise<boolean>
  /** Waits for another app or a sheet, which has the patient now, to report whether it is paid. */
  outside(report: Promise<boolean>): Promise<Outcome>
  /** Shows a page to pay on until the patient leaves it, and waits so long before it does. */
  showPage(address: string, delay?: number): Promise<Outcome>
  /** Lets the user of the partner bank pay there. */
  showPartnerBank(account: PartnerAccount): Promise<Outcome>
  /** For a page that pays in place of the choice of pay types. */
  frame?: (address: string, delay: number) => Promise<Outcome>
}

const PLUGINS: Record<string, string> = {
  1: 'uppay',
  4: 'umspay',
  5: 'bocom',
  8: 'hvpay',
  13: 'allinpay',
  14: 'quickpay',
  30: 'hvpay',
  32: 'wxpay',
  38: 'alipay',
  39: 'alipay',
}
/** The plugin of this one exists on Android only: elsewhere a page takes its place. */
const BOCOM = 5
const QUICK_PAY = 14
const UMS = 4
/** The server opens their trades before the phone's app takes over. */
const TRADED_ALIPAY = [38, 39]
const HOST_ALIPAY = [0, 28, 36]
const HOST_WECHAT = [2, 15, 26, 34]
const MESSAGING = [7, 19, 27, 33, 35, 45, 48]
const MESSAGING_WITH_ID = [7, 33, 35]
/** Their plugins and pages are told the platform of the health card too. */
const CONVERTED = [1, 8, 30, 32, 38, 39]
// Pages of the server, by what it answers: a list of parameters, an address to sign, one to open as it is.
const LISTED_PAGES = [10, 12, 29]
const OWN_WINDOW = 54
const SIGNED_PAGES = [21, 31, 40, 49, 50, 51, 52, OWN_WINDOW]
const PAY_INDEX = 22
const PLAIN_PAGE = 24
const BANK_APP = 53
const PARTNER_BANK = 16
const IN_HOUSE = [PREPAID_CARD, FREE_REGISTRATION, SMALL_CHANGE, HEALTH_CARD]

type PageReply = ServerResult<{ PAY_URL?: string; DELAY_TIME?: Code } | null> & {
  html?: string
  DELAY_TIME?: Code
  waitTime?: Code
}

/** Of those that have the patient and never report. */
const never = new Promise<never>(() => {})
const isAndroid = () => /Android|Linux/.test(navigator.userAgent)
const wait = (milliseconds: number) => new Promise((resolve) => setTimeout(resolve, milliseconds))

/** The way of each pay type: an app of the phone, a page, another app around this one, or the hospital itself. */
export class PaymentChannels {
  constructor(
    private readonly http: HttpServiceBus,
    private readonly caches: CacheServiceBus,
    private readonly current: Current,
    private readonly message: VumoMessageService,
    private readonly i18n: VumoI18nService,
    private readonly phone: VumoPayService,
    private readonly service: PayOrderService,
    private readonly pages: WebPayService,
    private readonly inHouse: InHousePayments,
    private readonly wechat: WXPublicCodeService,
    private readonly partner: VarnelLoginService,
  ) {}

  /** Why a pay type cannot be used where the patient is. */
  whyNot(payType: Code): string | undefined {
    const platform = plugins().device?.platform
    const channel = PLUGINS[payType]
    if (isCode(payType, QUICK_PAY) && platform !== 'Android')
      return this.i18n.get('payOrder.platformAndroidTip', '此支付方式目前仅支持安卓系统！')
    if (channel && !platform)
      return this.i18n.get('payOrder.platformTip', '网页暂不支持此支付方式，请下载岚禾诊客户端！')
    if (isCode(payType, UMS) && platform === 'iOS')
      return this.i18n.get('payOrder.platformIosTip', 'IOS暂不支持此支付方式！')
    if (channel && !this.phone.has(channel) && !this.isFormPage(payType))
      return this.i18n.get('payOrder.pluginTip', '当前版本暂不支持此支付方式，请更新客户端')
    if (isCode(payType, ...HOST_ALIPAY, ...HOST_WECHAT) && !hasHost())
      return this.i18n.get('payOrder.hostTip', '此支付方式仅支持在合作应用内使用')
    if (isCode(payType, ...MESSAGING) && !plugins().messagingPage)
      return this.i18n.get('payOrder.messagingTip', '此支付方式仅支持在微信中使用')
    if (isCode(payType, BANK_APP) && !isInBankApp())
      return this.i18n.get('payOrder.bankTip', '此支付方式仅支持在银行客户端内使用')
    if (isCode(payType, PARTNER_BANK) && this.current.userSource !== '3')
      return this.i18n.get('payOrder.errorType', '错误的支付方式')
  }

  async paymentSubmit(attempt: Attempt): Promise<Outcome> {
    const { payType } = attempt
    if (this.isFormPage(payType)) return this.openForm(attempt, 'webPayment')
    if (PLUGINS[payType]) return this.payByPlugin(attempt, PLUGINS[payType])
    if (isCode(payType, ...HOST_ALIPAY, ...HOST_WECHAT)) return this.payByHost(attempt)
    if (isCode(payType, ...MESSAGING)) return this.payByMessagingApp(attempt)
    if (isCode(payType, ...LISTED_PAGES)) return this.openListedPage(attempt)
    if (isCode(payType, ...SIGNED_PAGES)) return this.openSignedPage(attempt)
    if (isCode(payType, PAY_INDEX)) return this.openPayIndex(attempt)
    if (isCode(payType, PLAIN_PAGE)) return this.openPlainPage(attempt)
    if (isCode(payType, BANK_APP)) return this.payByBankApp(attempt)
    if (isCode(payType, PARTNER_BANK)) return this.payByPartnerBank(attempt)
    if (isCode(payType, ...IN_HOUSE)) return this.inHouse.pay(attempt)
    return this.openForm(attempt, 'webPaymentNew')
  }

  private isFormPage(payType: Code) {
    return isCode(payType, BOCOM) && plugins().device?.platform === 'iOS'
  }

  /** Asks for what a way to pay begins with; null when the server refuses, or answers too late. */
  private async ask<T, R extends object = object>(attempt: Attempt, url: string, params: object) {
    const reply = await this.http.request<T, R>({
      url,
      refusal: 'TOAST',
      params: { ...ownersOf(attempt.order), AMOUNT: attempt.amount, ...params },
    })
    return isYes(reply) && (await attempt.isWanted()) ? reply : null
  }

  private openTrade(attempt: Attempt, PAY_TYPE = attempt.payType) {
    const trade = { op: 'payHandle', TRANS_CODE: '01', TRADE_NO: attempt.tradeNo, PAY_TYPE }
    return this.ask<PageReply['data'], PageReply>(attempt, PAY, trade)
  }

  private converted({ order, payTypes, payType }: Attempt) {
    return convertPayType(order, payTypes, payType)
  }

  /** An answer without what was asked for. */
  private refuse(reply: Pick<ServerResult, 'message'>): Outcome {
    this.message.refused(reply)
    return 'failed'
  }

  private async payByPlugin(attempt: Attempt, channel: string): Promise<Outcome> {
    const details = [...attempt.details]
    if (isCode(attempt.payType, ...CONVERTED)) details[4] = this.converted(attempt)
    const isSlow = isCode(attempt.payType, ...TRADED_ALIPAY)
    const trade = isSlow ? await this.openTrade(attempt) : null
    if (isSlow && !trade) return 'failed'
    const outcome = await attempt.outside(
      new Promise((resolve) =>
        this.phone.pay(
          channel,
          () => resolve(true),
          (error) => {
            VumoLogger.error(`thr error is: ${error}`)
            resolve(false)
          },
          details,
        ),
      ),
    )
    if (!trade) return outcome
    await wait(Number(trade.DELAY_TIME ?? trade.data?.DELAY_TIME) || 0)
    // The question has the server look after the trade; the plugin's word stands.
    if (outcome === 'paid') await this.service.tradeStatus(attempt.order, attempt)
    return outcome
  }

  private async payByHost(attempt: Attempt): Promise<Outcome> {
    const { payType, tradeNo } = attempt
    const isAlipay = isCode(payType, ...HOST_ALIPAY)
    type Info = { ANDROID_PAY_INFO?: string } | null
    const reply = await this.ask<Info, { content?: unknown }>(attempt, PAYMENT, {
      op: isAlipay ? 'alipayPayment' : 'wxPayment',
      out_trade_no: tradeNo,
      [isAlipay ? 'payment_type' : 'paymentType']: payType,
    })
    if (!reply) return 'failed'
    const orderInfo = isAlipay ? reply.data?.ANDROID_PAY_INFO : reply.content
    if (!orderInfo) return this.refuse(reply)
    const report = bridge.payHandler({ payType: isAlipay ? 1 : 2, orderNo: tradeNo, orderInfo })
    return attempt.outside(report.then(({ status }) => isCode(status, 0)))
  }

  private async payByMessagingApp(attempt: Attempt): Promise<Outcome> {
    const openId = this.caches.getMemoryCache().get<string>(CACHE_CONSTANTS.MEMORY_CACHE.WX_OPEN_ID)
    if (!openId && isCode(attempt.payType, ...MESSAGING_WITH_ID))
      return this.refuse({ message: this.wechat.openIdNullTip })
    const reply = await this.ask<unknown, WXPayment & { appId: string }>(attempt, PAY, {
      op: 'wxWebPay',
      out_trade_no: attempt.tradeNo,
      paymentType: this.converted(attempt),
      openId,
    })
    if (!reply) return 'failed'
    const page = plugins().messagingPage!
    const {
      appId,
      timeStamp,
      nonceStr,
      package: order,
      signType,
      paySign,
    } = { ...(reply.data as object), ...reply }
    const jsApiList = ['chooseWXPay']
    page.config({ debug: false, appId, timestamp: timeStamp, nonceStr, signature: paySign, jsApiList })
    const report = new Promise<boolean>((resolve) =>
      page.ready(() =>
        page.chooseWXPay({
          timeStamp,
          nonceStr,
          package: order,
          signType,
          paySign,
          complete: ({ errMsg }) => resolve(errMsg === 'chooseWXPay:ok'),
        }),
      ),
    )
    return attempt.outside(report)
  }

  private openForm(attempt: Attempt, form: 'webPayment' | 'webPaymentNew') {
    const { tradeNo, amount, payType } = attempt
    const server = AppConfig.SERVER_URL_REGISTRY.default
    return attempt.showPage(
      `${server}${form}/submitForm.jsp?TRADE_NO=${tradeNo}&AMOUNT=${amount}&TRANS_CODE=01&PAY_TYPE=${payType}`,
    )
  }

  /** The page's address comes as a list of its parameters. */
  private async openListedPage(attempt: Attempt): Promise<Outcome> {
    const trade = await this.openTrade(attempt)
    if (!trade) return 'failed'
    const list = (Array.isArray(trade.data) ? trade.data : []) as { name: string; value: string }[]
    const address = list.find(({ name }) => name === 'PAYMENT_URL')?.value
    const query = list
      .filter(({ name }) => name !== 'PAYMENT_URL')
      .map(({ name, value }) => `${name}=${value}`)
    if (!isWebAddress(address)) return this.refuse(trade)
    return attempt.showPage(query.length ? `${address}?${query.join('&')}` : address)
  }

  private async openSignedPage(attempt: Attempt): Promise<Outcome> {
    const trade = await this.openTrade(attempt, this.converted(attempt))
    if (!trade) return 'failed'
    const { html } = trade
    if (!isWebAddress(html)) return this.refuse(trade)
    const hasOwnWindow = isCode(attempt.payType, OWN_WINDOW) && isAndroid() && isMessagingBrowser()
    if (hasOwnWindow && window.open(html)) return attempt.outside(never)
    return attempt.showPage(this.pages.setUrl(html, ownersOf(attempt.order)))
  }

  /** Outside the phone's shell the page that pays takes the place of the app. */
  private async openPayIndex(attempt: Attempt): Promise<Outcome> {
    const trade = await this.openTrade(attempt)
    if (!trade) return 'failed'
    const address = trade.data?.PAY_URL
    if (!isWebAddress(address)) return this.refuse(trade)
    const delay = Number(trade.data?.DELAY_TIME ?? trade.DELAY_TIME) || 0
    this.caches.getStorageCache().set(CACHE_CONSTANTS.STORAGE_CACHE.PAY_TRADE_NO, attempt.tradeNo)
    const { DEVELOPMENT_ADDRESS } = DeploymentConfig
    if (location.protocol === 'file:' || (DEVELOPMENT_ADDRESS && location.href.includes(DEVELOPMENT_ADDRESS)))
      return attempt.showPage(address, delay)
    const outcome = attempt.outside(never)
    location.replace(`${location.origin}/helvaran/payIndex.html?url=${address}`)
    return outcome
  }

  private async openPlainPage(attempt: Attempt): Promise<Outcome> {
    const trade = await this.openTrade(attempt)
    if (!trade) return 'failed'
    if (!isWebAddress(trade.html)) return this.refuse(trade)
    const delay = Number(trade.waitTime) || 0
    return attempt.frame ? attempt.frame(trade.html, delay) : attempt.showPage(trade.html, delay)
  }

  private async payByBankApp(attempt: Attempt): Promise<Outcome> {
    const trade = await this.openTrade(attempt, this.converted(attempt))
    if (!trade) return 'failed'
    if (!trade.data) return this.refuse(trade)
    this.caches.getMemoryCache().set(CACHE_CONSTANTS.MEMORY_CACHE.BBC_PAY_PARAMS, trade.data)
    const outcome = attempt.outside(never)
    MBC_PAY(trade.data as BankOrder)
    return outcome
  }

  private async payByPartnerBank(attempt: Attempt): Promise<Outcome> {
    const account = { op: 'queryCards', userNo: this.partner.objectid, out_trade_no: attempt.tradeNo }
    const reply = await this.ask<PartnerAccount | null>(attempt, `/${PAY}`, account)
    if (!reply) return 'failed'
    return reply.data ? attempt.showPartnerBank(reply.data) : this.refuse(reply)
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    PaymentChannels: PaymentChannels
  }
}

VumoModule()
  .group('vumo.helvaran.payOrder.channels')
  .type('service')
  .name('PaymentChannels')
  .params([
    'HttpServiceBus',
    'CacheServiceBus',
    'Current',
    'VumoMessageService',
    'VumoI18nService',
    'VumoPayService',
    'PayOrderService',
    'WebPayService',
    'InHousePayments',
    'WXPublicCodeService',
    'VarnelLoginService',
  ])
  .action((...services) => new PaymentChannels(...services))
  .build()
