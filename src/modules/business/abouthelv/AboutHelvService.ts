/*
 * Exchanges feedback, contact details and the record of shares with the server, all through
 * `HttpServiceBus`. The draft and the customer service's details are kept in fields; other answers
 * go straight to the caller's callback. Sending feedback takes the longest path: when it is
 * unclear whether a suggestion arrived, the user's own list, read with `querySuggest`, can settle
 * it. `UnansweredService` is given both steps and reports a reply or a finding.
 */
import { now } from '@/common/dates'
import { DeploymentConfig } from '@/app/DeploymentConfig'
import { HttpServiceBus } from '@/app/HttpServiceBus'
import { Current } from '@/common/Current'
import { isCode } from '@/common/flags'
import type { OnReply } from '@/common/LoadedRecord'
import type { KeepsPerson } from '@/common/person'
import type { Code } from '@/common/records'
import { textsOf } from '@/common/text'
import { UnansweredService } from '@/common/UnansweredService'
import { Live } from '@/screen_framework/scope'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'

interface ShareData {
  platform?: string
  infoUrl?: string
  infoTitle?: string
  infoDescription?: string
}

/**
 * From the channel's name to the server's code, so "weibo" is sent as "2". A channel that is not
 * listed gives undefined.
 */
const SHARE_TYPES: Record<string, string | undefined> = { wxpyq: '1', weibo: '2', QQZone: '3', wxhy: '4' }

/** What a user has written to the makers of the app. */
export interface Suggestion {
  /**
   * Compared with the text just sent to recognise a suggestion that arrived without an answer.
   */
  INFO?: string
  /**
   * Compared as text with "YYYY-MM-DD HH:mm:ss", so `submitSuggest` relies on that form.
   */
  CREATE_TIME?: string
  /** "1": answered. */
  STATUS?: Code
  /** "1": somebody is at it. */
  LOCK_STATUS?: Code
  REPLY_INFO?: string
}

const SUGGESTIONS = '/suggest/action/SuggestActionC.jspx'
const SERVICE_TIME = '8:00~23:00'

/** Help, feedback and the record of what users share. */
export class AboutHelvService extends Live implements KeepsPerson {
  /** The customer service's number and hours. */
  customerNumbers = ''
  /**
   * Empty until `getNetParams` has ended; then the server's hours, or the constant of the same
   * name.
   */
  SERVICE_TIME = ''
  /** What is being written. */
  suggest = { EditText: '' }

  constructor(
    private readonly current: Current,
    private readonly http: HttpServiceBus,
    private readonly message: VumoMessageService,
    private readonly unanswered: UnansweredService,
  ) {
    super()
  }

  /**
   * Only the draft belongs to a person; the customer service's details stay.
   */
  forgetPerson() {
    this.suggest = { EditText: '' }
  }

  /** Ends with whether it has arrived; who hears no says so here. */
  async submitSuggest() {
    // Taken before the first wait, so that sending and looking use the same text even if the user
    // goes on typing.
    const { EditText: INFO } = this.suggest
    const { OFTEN_NAME: NAME, ID_NO, PHONE: PHONE_NUMBER } = this.current.patient
    const matter = ['feedback', this.current.user.USER_ID] as const
    const send = () =>
      new Promise<{ success: boolean } | null>((resolve) =>
        this.http.connect({
          url: SUGGESTIONS,
          params: { op: 'suggestC', INFO, NAME, ID_NO, PHONE_NUMBER },
          onSuccess: resolve,
          // Null stands for no answer, unlike a reply whose `success` is false.
          onError: () => resolve(null),
        }),
      )
    // Three results: true when the suggestion is in the list, null when the list was read without
    // finding it, undefined when the list could not be read. The message below depends on the last
    // two being kept apart.
    const look = (since: string) =>
      new Promise<true | null | undefined>((resolve) => {
        // Times with the year first and fixed widths sort as texts: "2026-12-23 10:00:05" comes
        // after "2026-12-23 09:59:30". A row without a time becomes an empty text and does not
        // match.
        const isIt = (one: Suggestion) => one.INFO === INFO && (one.CREATE_TIME ?? '') >= since
        this.querySuggest(
          ({ success, data }) => resolve(success ? data?.some(isIt) || null : undefined),
          () => resolve(undefined),
        )
      })
    // Goes back a minute, so that a row still counts when the server stamps it slightly earlier:
    // sent at 10:00:30, it may bear any time from 09:59:30.
    const since = now().subtract(1, 'minute').format('YYYY-MM-DD HH:mm:ss')
    const { reply, found } = await this.unanswered.send(matter, since, { send, look })
    if (reply?.success || found) return true
    const text = textsOf('abouthelv_feedback')
    // Says that the outcome is unknown only when there was neither a reply nor a readable list. A
    // refusal, or a list without the suggestion, counts as failed.
    this.message.refused(
      null,
      found === undefined && !reply
        ? text('unknown', '网络不稳定，还不知道反馈是否已提交，请稍后再试')
        : text('failed', '提交失败！'),
    )
    return false
  }

  /**
   * `onReply` gets a list in any case, empty where `data` or `rows` is absent, and a message only
   * when the server refused. `submitSuggest` uses this to look for its own row.
   */
  querySuggest(onReply: OnReply<Suggestion[]>, onError: () => void) {
    this.http.connect<{ rows?: Suggestion[] } | null>({
      url: SUGGESTIONS,
      params: { op: 'querySuggestByUser', userId: this.current.user.USER_ID },
      showLoading: false,
      onSuccess: ({ success, data }) => {
        const message = success ? undefined : textsOf('abouthelv_feedback')('queryFailed', '查询失败！')
        onReply({ success, message, data: data?.rows ?? [] })
      },
      onError,
    })
  }
  /**
   * An answer outweighs the lock: with both codes at 1 the text is 已回复.
   */
  statusText({ STATUS, LOCK_STATUS }: Suggestion) {
    const text = textsOf('abouthelv_feedback')
    if (isCode(STATUS, 1)) return text('alreadyResetCheck', '已回复')
    return isCode(LOCK_STATUS, 1) ? text('inWork', '处理中') : text('unReset', '未回复')
  }

  /** The number of the platform's text messages; asked once in a run. */
  getSms(onReply: (reply: { data?: string | null }) => void) {
    this.http.connect<string | null>({
      url: 'function/action/FunctionActionC.jspx',
      params: { op: 'getAboutSmsPort' },
      showLoading: false,
      cache: { by: 'ONCE' },
      onSuccess: onReply,
    })
  }

  /** Learns how the customer service can be reached; gives its number, which may be empty. */
  getNetParams(onNumber: (number: string) => void) {
    // Serves both a refusal and a missing answer. `customerNumbers` is left alone; only the caller
    // gets the configured number.
    const useDefaults = () => {
      this.SERVICE_TIME = SERVICE_TIME
      onNumber(DeploymentConfig.SERVICE_PHONE)
    }
    this.http.connect<{ CUSTOMER_NUMBERS?: string; SERVICE_TIME?: string } | null>({
      url: '/config/action/ParamsystemActionC.jspx',
      params: { op: 'querySysParams', PARA_CODE: 'CUSTOMER_NUMBERS,SERVICE_TIME' },
      showLoading: false,
      onSuccess: ({ success, data }) => {
        if (!success) return useDefaults()
        // An empty number does not wipe out one learnt before, yet the caller is still given the
        // empty one below.
        this.customerNumbers = data?.CUSTOMER_NUMBERS || this.customerNumbers
        this.SERVICE_TIME = data?.SERVICE_TIME || SERVICE_TIME
        onNumber(data?.CUSTOMER_NUMBERS ?? '')
      },
      onError: useDefaults,
    })
  }

  /** Told after every try to share: `status` is what the share plugin answered. */
  saveShareChannel(channel: string, status: unknown, share: ShareData) {
    const user = this.current.user
    // Sent without callbacks: the caller does not learn whether the record was kept. Without a
    // user the ID goes out as "0".
    this.http.connect({
      url: '/share/action/ShareAction.jspx',
      params: {
        op: 'saveShareHistory',
        loc: 'c',
        USER_ID: user.USER_ID || '0',
        SHARE_TYPE: SHARE_TYPES[channel],
        PHONE_STYLE: share.platform === 'iOS' ? 1 : 0,
        SHARE_STATUS: status,
        INFO_URL: share.infoUrl,
        INFO_TITLE: share.infoTitle,
        INFO_DESCRIPTION: share.infoDescription,
      },
    })
  }
}

/**
 * Adds the name to the injector's types, so that asking for it gives this class; nothing changes
 * at run time.
 */
declare module '@/screen_framework/injector' {
  interface Injectables {
    AboutHelvService: AboutHelvService
  }
}

// Here too the names follow the order of the constructor's parameters.
VumoModule()
  .group('vumo.helvaran.abouthelv.service')
  .type('service')
  .name('AboutHelvService')
  .params(['Current', 'HttpServiceBus', 'VumoMessageService', 'UnansweredService'])
  .action((...services) => new AboutHelvService(...services))
  .build()
