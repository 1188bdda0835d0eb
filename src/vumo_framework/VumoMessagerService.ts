import { readJson } from '@/common/json'
import { LeastRecentlyUsed } from '@/common/LeastRecentlyUsed'
import { VumoI18nService } from './VumoI18nService'
import { VumoLogger } from './VumoLogger'
import { VumoMessageService } from './VumoMessageService'
import { VumoModule } from './VumoModule'
import { VumoUtilsService } from './VumoUtilsService'

export type ErrorCode = 'NETWORK_ERROR' | 'RESPONSE_SYNTAX_ERROR'

/** "TIME": for so many seconds; "HIT": for so many uses; "ONCE": until the page reloads. */
export interface CacheRule {
  by: 'TIME' | 'HIT' | 'ONCE'
  value?: number
}

export interface SendConfig<T = unknown> {
  url: string
  type?: 'GET' | 'POST'
  /** A function is asked just before sending. */
  params?: Record<string, unknown>
  timeout?: number
  cache?: CacheRule
  /** Asks the server even when the answer is known. */
  isFresh?: boolean
  showLoading?: boolean
  /** The user has tapped for it and waits, with or without a spinner. */
  isTapped?: boolean
  loadingText?: string
  /** false keeps the spinner after a good reply. */
  autoHideLoading?: boolean
  responseType?: 'json' | 'text'
  responseSyntaxCheck?: boolean
  errorText?: string
  /** May change the request before it leaves. */
  onBefore?: (request: OutgoingRequest) => void
  onBeforeCache?: (data: T) => boolean
  onSuccess?: (data: T) => void
  onError?: (code: ErrorCode) => void
}

export interface OutgoingRequest {
  method: 'GET' | 'POST'
  url: string
  /** Of a GET: the text after the first "?". */
  urlParamsString?: string
  /** Of a POST: encoded when `onBefore` has returned. */
  data?: Record<string, unknown>
  timeout: number
}

interface CachedReply {
  timestamp: number
  hit: number
  data: unknown
}

const DEFAULT_HTTP_CACHE_SIZE = 500
/** "null" says no more than an empty reply does. */
const parse = (text: string) => readJson(text) ?? ''

const copy = <T>(data: T): T => (typeof data === 'object' ? (readJson(JSON.stringify(data)) as T) : data)

/** The one HTTP transport of the app. */
export class VumoMessagerService {
  private readonly replies = new LeastRecentlyUsed<CachedReply>(DEFAULT_HTTP_CACHE_SIZE)

  constructor(
    private readonly message: VumoMessageService,
    private readonly utils: VumoUtilsService,
    private readonly i18n: VumoI18nService,
  ) {}

  send<T>(config: SendConfig<T>) {
    const url = config.url.replace(/\/\//g, '/').replace('http:/', 'http://').replace('https:/', 'https://')
    const isAbsolute = /https?:\/\//.test(url)
    const { type = 'POST', timeout = 30000 } = config
    // The key holds what will be sent, so that nobody gets the answer to another user's or hospital's request.
    const params = Object.fromEntries(
      Object.entries(config.params ?? {}).map(([name, value]) => [
        name,
        typeof value === 'function' ? value() : value,
      ]),
    )
    const key = `${url}?params=${JSON.stringify(params)}`
    const known = config.cache && !config.isFresh && this.fromCache(key, config.cache)
    if (known) return config.onSuccess?.(copy(known.data) as T)

    const hasSpinner = !!config.showLoading && isAbsolute
    if (hasSpinner) this.message.loading({ content: config.loadingText, mask: false, duration: timeout })

    const request: OutgoingRequest =
      type === 'GET'
        ? { method: type, url: this.utils.buildUrl(url, params), timeout }
        : { method: type, url, data: params, timeout }
    if (type === 'GET') request.urlParamsString = request.url.slice(request.url.indexOf('?') + 1)
    config.onBefore?.(request)

    void this.transmit(request).then(
      (text) => this.receive(config, key, text, hasSpinner),
      () => this.fail(config, hasSpinner),
    )
  }

  private fromCache(key: string, { by, value = 0 }: CacheRule) {
    const entry = this.replies.get(key)
    if (!entry) return
    if (by === 'TIME' && Date.now() - entry.timestamp > value * 1000) return
    if (by === 'HIT' && entry.hit >= value) return
    entry.hit++
    return entry
  }

  private async transmit({ method, url, data, timeout }: OutgoingRequest): Promise<string> {
    const stop = new AbortController()
    const timer = setTimeout(() => stop.abort(), timeout)
    try {
      const reply = await fetch(url, {
        method,
        signal: stop.signal,
        // Browsers let a second try wait for the first one, whose answer they could keep.
        cache: 'no-store',
        ...(method === 'POST' && {
          headers: { 'Content-Type': 'application/x-www-form-urlencoded; charset=UTF-8' },
          body: this.utils.buildUrl('', data).slice(1),
        }),
      })
      if (!reply.ok) throw new Error(String(reply.status))
      return await reply.text()
    } finally {
      clearTimeout(timer)
    }
  }

  private receive<T>(config: SendConfig<T>, key: string, text: string, hasSpinner: boolean) {
    const hide = () => {
      if (hasSpinner && config.autoHideLoading !== false) this.message.hideLoading()
    }
    let data = text as T
    try {
      if (text && (config.responseSyntaxCheck || config.responseType === 'json')) {
        const parsed = parse(text) as T
        if (config.responseType === 'json') data = parsed
      }
    } catch (error) {
      if (!config.responseSyntaxCheck) throw error
      VumoLogger.error('[VumoMessagerService]:检测到服务器返回结果语法错误，已回调 onError 方法！')
      hide()
      // Whoever waits is told: the Wi-Fi of a hospital may answer with a login page of its own.
      if (hasSpinner || config.isTapped) this.showError(config)
      return config.onError?.('RESPONSE_SYNTAX_ERROR')
    }
    if (config.cache && (config.onBeforeCache?.(data) ?? true)) {
      this.replies.put(key, { timestamp: Date.now(), hit: 0, data: copy(data) })
    }
    hide()
    config.onSuccess?.(data)
  }

  private fail<T>(config: SendConfig<T>, hasSpinner: boolean) {
    const report = () => {
      this.showError(config)
      config.onError?.('NETWORK_ERROR')
    }
    if (!hasSpinner) return report()
    this.message.hideLoading()
    this.utils.delay({ action: report, time: 500 })
  }

  private showError<T>({ errorText }: SendConfig<T>) {
    const content = errorText ?? this.i18n.get('commonText.httpErrTips', '加载失败，似乎网络出问题了！')
    this.message.broadcast({ content, duration: 2000, isLost: errorText === undefined })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    VumoMessagerService: VumoMessagerService
  }
}

VumoModule()
  .group('vumo.framework.service.messager')
  .require(['vumo.framework.service.message', 'vumo.framework.service.utils'])
  .type('service')
  .name('VumoMessagerService')
  .params(['VumoMessageService', 'VumoUtilsService', 'VumoI18nService'])
  .action((...services) => new VumoMessagerService(...services))
  .build()
