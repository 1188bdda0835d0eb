import { isOn } from '@/common/flags'
import { loginsSoFar } from '@/common/person'
import { BackgroundRequests, NoList, openRequest } from '@/common/requests'
import { answerNow, dealWith, TooLate } from '@/screen_framework/answers'
import { attempt } from '@/screen_framework/exception'
import type { Router } from '@/screen_framework/router'
import {
  type CacheRule,
  type ErrorCode,
  type OutgoingRequest,
  VumoMessagerService,
} from '@/vumo_framework/VumoMessagerService'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { CacheServiceBus } from './CacheServiceBus'
import { CACHE_CONSTANTS } from './CACHE_CONSTANTS'
import { HttpServiceBusService, type ServerResult } from './HttpServiceBusService'

export interface ConnectOptions<T = unknown, R extends object = object> {
  /** A path under the application server, or "third:" and a path under the patient-circle server. */
  url: string
  /** The operation's own parameters; a function is asked just before sending. */
  params?: Record<string, unknown>
  type?: 'GET' | 'POST' | null
  showLoading?: boolean
  autoHideLoading?: boolean
  cache?: CacheRule
  /** Parameters, default ones included, that are not to be sent. */
  paramsWiper?: string[]
  timeout?: number
  /** What is said when no answer comes, in place of the usual words; "": nothing. */
  errorText?: string
  onBefore?: (request: OutgoingRequest) => void
  onBeforeCache?: (reply: ServerResult<T> & R) => boolean
  /**
   * What is said when the server refuses: its message or `refusalText`; "ALERT" only a message that it marked so; or
   * "NOTHING". With it, `onSuccess` gets successful replies only; without, every reply that the result filter lets
   * through.
   */
  refusal?: 'TOAST' | 'ALERT' | 'NOTHING'
  refusalText?: string
  /** For how long it is said, in ms. */
  refusalTime?: number
  /** What a refusal needs besides. */
  onRefused?: (reply: ServerResult<T> & R) => void
  onSuccess?: (reply: ServerResult<T> & R) => void
  /**
   * A network failure, a reply that is no JSON or has no list (`listOf`), or the reply of a closed hospital; with
   * `refusal` also one that says neither yes nor no.
   */
  onError?: (reason: ErrorCode | (ServerResult<T> & R)) => void
  /** The server has said why and wants nothing more done (`next: false`): for what has to go on all the same. */
  onStopped?: () => void
  /** Runs once in any case, also when the result filter keeps the reply: release buttons here. */
  onSettled?: () => void
  /**
   * For what books, pays or sends: leads to where its result can be seen, when an answer has come that `onSuccess`
   * failed on. Nobody knows then that it was refused, and trying again could do it twice.
   */
  seeResult?: () => void
}

/** The server has agreed: no refusal, and not silence. */
export const isYes = <R extends Pick<ServerResult, 'success'>>(
  reply: R | null,
): reply is R & { success: true } => !!reply && isOn(reply.success)

/** Neither yes nor no: nobody knows what has become of what was asked for. */
export const isSilent = (reply: unknown) => {
  const { success, message } = Object(reply) as Partial<ServerResult>
  return (success ?? message ?? '') === ''
}

/** The one door to the servers. */
export class HttpServiceBus {
  SHOW_LOADING_MODE: 'NORMAL' | 'NONE' | 'ALWAYS' = 'NORMAL'
  private readonly background = new BackgroundRequests()

  constructor(
    private readonly messager: VumoMessagerService,
    private readonly service: HttpServiceBusService,
    private readonly caches: CacheServiceBus,
    private readonly router: Router,
    private readonly message: VumoMessageService,
    private readonly i18n: VumoI18nService,
  ) {}

  setShowLoadingMode(mode: 'NORMAL' | 'NONE' | 'ALWAYS') {
    this.SHOW_LOADING_MODE = mode
  }

  /**
   * For what nobody waits for: what `ask` requests leaves once nothing else of this kind is on its way, and its answers
   * lead nowhere.
   */
  inBackground(ask: () => void) {
    this.background.add(() => dealWith({ ...answerNow(), hasLeft: true }, ask))
  }

  /** For one step after another: null when no answer came, or one that the result filter kept. */
  request<T = unknown, R extends object = object>(
    options: Omit<ConnectOptions<T, R>, 'onSuccess' | 'onRefused' | 'onError' | 'onSettled'>,
  ): Promise<(ServerResult<T> & R) | null> {
    return new Promise((resolve) =>
      this.connect<T, R>({
        ...options,
        onSuccess: resolve,
        onRefused: resolve,
        onSettled: () => resolve(null),
      }),
    )
  }

  connect<T = unknown, R extends object = object>(options: ConnectOptions<T, R>) {
    type Reply = ServerResult<T> & R
    const mode = this.SHOW_LOADING_MODE
    const request = openRequest(this.router.owner)
    const asker = this.asker()
    const asked = this.service.hospitalsAsked(options.params)
    let isFresh = false
    let outcome: 'kept' | 'broken' | 'taken' = 'kept'
    const tell = (callback?: () => void) => {
      outcome = 'broken'
      try {
        callback?.()
      } catch (error) {
        if (error instanceof NoList) options.onError?.('RESPONSE_SYNTAX_ERROR')
        if (!(error instanceof TooLate)) throw error
      }
      outcome = 'taken'
    }
    /** Whatever becomes of the answer, nobody waits any longer. */
    const settle = (deal: () => void) => {
      const answer = asker()
      const run = (step: () => void) => request.run(() => dealWith(answer, step))
      // What was asked for somebody is nobody else's.
      if (!answer.isOfNobody) run(deal)
      if (outcome !== 'taken' && options.autoHideLoading === false) this.message.hideLoading()
      run(() => options.onSettled?.())
      if (outcome === 'broken') request.run(() => this.explain(options, request.isAwaited))
      request.close(outcome !== 'taken')
    }
    this.messager.send<Reply>({
      type: options.type ?? 'GET',
      url: this.service.parseUrl(options.url),
      params: this.service.prepareParams(options),
      cache: options.cache,
      isFresh: request.isFresh,
      isTapped: request.isMute,
      showLoading: mode === 'NORMAL' ? (options.showLoading ?? true) : mode === 'ALWAYS',
      autoHideLoading: options.autoHideLoading ?? true,
      timeout: options.timeout,
      // Whoever waits for it says itself that nothing has come; what a button sent is explained only on its screen.
      get errorText() {
        return request.isAwaited || (request.isExplained && !asker().hasLeft) ? '' : options.errorText
      },
      responseType: 'json',
      responseSyntaxCheck: true,
      onBeforeCache: (reply) =>
        (options.onBeforeCache?.(reply) ?? true) && this.service.doDefaultBeforeCacheAction(reply),
      onBefore: (request) => {
        isFresh = true
        if (request.method === 'GET') {
          request.url += `&HV_CHECK_SUFFIX=${this.service.generateFullCheckCode4GET(request)}`
        } else {
          const code = this.service.generateFullCheckCode4POST(request)
          request.data = { ...request.data, HV_CHECK_SUFFIX: code }
        }
        options.onBefore?.(request)
      },
      onSuccess: (reply) => {
        // Many servers write the field also where they have nothing to say.
        if (reply?.message === null) delete reply.message
        // A stored reply says nothing of the time now; a full store must not keep the answer back.
        if (isFresh && reply?.time)
          attempt(() =>
            this.caches.getStorageCache().set(CACHE_CONSTANTS.STORAGE_CACHE.SERVER_TIME, reply.time),
          )
        settle(() =>
          this.service.filter(
            reply,
            () => {
              if (!options.refusal || isOn(reply.success)) return tell(() => options.onSuccess?.(reply))
              this.service.tellRefusal(reply, options)
              if (isSilent(reply)) return tell(() => options.onError?.('RESPONSE_SYNTAX_ERROR'))
              tell(() => options.onRefused?.(reply))
            },
            () => tell(() => options.onError?.(reply)),
            asked,
            () => options.onStopped && tell(options.onStopped),
          ),
        )
      },
      onError: (code) => settle(() => tell(() => options.onError?.(code))),
    })
  }

  /** Tells, once the answer is there, whether it still matters to who has asked and to where they are. */
  private asker() {
    const { hasLeft, isOfOtherLogin } = answerNow()
    const isHere = this.router.place()
    const isSomebody = !!this.caches.getMemoryCache().get(CACHE_CONSTANTS.MEMORY_CACHE.CURRENT_USER_RECORD)
    const logins = loginsSoFar()
    return () => {
      const isOther = logins !== loginsSoFar()
      return {
        hasLeft: hasLeft || !isHere(),
        isOfOtherLogin: isOfOtherLogin || isOther,
        isOfNobody: isSomebody && isOther,
      }
    }
  }

  /** An answer has come that the screen could not deal with: that is no failure of what was asked for. */
  private explain(
    { seeResult, showLoading }: Pick<ConnectOptions, 'seeResult' | 'showLoading'>,
    isAwaited: boolean,
  ) {
    if (!seeResult && (isAwaited || showLoading === false)) return
    seeResult?.()
    this.message.broadcast({
      content: seeResult
        ? this.i18n.get('commonText.seeResultTips', '请在此查看办理结果')
        : this.i18n.get('commonText.noResultTips', '暂时无法显示结果，请稍后再查看'),
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    HttpServiceBus: HttpServiceBus
  }
}

VumoModule()
  .group('vumo.helvaran.service_bus.http')
  .require(['vumo.framework.service.messager', 'vumo.helvaran.service_bus.http.service'])
  .type('service')
  .name('HttpServiceBus')
  .params([
    'VumoMessagerService',
    'HttpServiceBusService',
    'CacheServiceBus',
    'Router',
    'VumoMessageService',
    'VumoI18nService',
  ])
  .action((...services) => new HttpServiceBus(...services))
  .build()
