/*
 * Decides which page `homeWeb` shows and under which title. The number in `withTheDiagnosis` picks
 * one of six services; without a match the advert in `ADV_DATA` is shown. Each source is an `Ask`,
 * so `LoadedRecord` treats an address from the server and one known locally alike. Addresses from
 * `HomeService` are read when the page is asked for, so `getNetParams` must have filled them by
 * then.
 */
import { serverNow } from '@/common/server_clock'
import { Current } from '@/common/Current'
import { HttpServiceBus } from '@/app/HttpServiceBus'
import { LoadedRecord, type OnReply } from '@/common/LoadedRecord'
import { isWebAddress } from '@/common/outside'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoEnv } from '@/vumo_framework/VumoEnv'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { Md5UtilService } from '../login/Md5UtilService'
import { HomeService } from './HomeService'

/**
 * The server sends two addresses for one page; `askPartner` picks the one for the browser in use.
 */
interface NursePages {
  DIAGNOSIS_URL?: string
  DIAGNOSIS_URL_WEIXIN?: string
}
/** An advert page. */
interface AdvData {
  /** Page address. */
  ADV_LOCAL?: string
  ADV_NAME?: string
  ADV_SHARE?: boolean
  ADV_SHARE_TITLE?: string
  ADV_SHARE_DESC?: string
  ADV_ID?: string
}

declare module '@/screen_framework/states' {
  interface Opened {
    /** A partner's service by its number, from 1 to 6, else the advert. */
    homeWeb: { withTheDiagnosis?: number; ADV_DATA?: AdvData }
    homeHtml: { ADV_DATA: AdvData }
  }
}

/**
 * The loader that `LoadedRecord` expects: it answers through one of two callbacks.
 */
type Ask = (onReply: OnReply<string>, onError: () => void) => void

/** Stands in the address of a campaign for whoever is logged in. */
const ANYBODY = 'uid=88888889'

/** A partner's service or an advert, under its title. */
export class HomeWebController extends Scope {
  readonly advName: string = ''
  readonly shareData: string[] | null = null
  hasShareMenu = false
  readonly page: LoadedRecord<string>

  constructor(
    private readonly current: Current,
    private readonly http: HttpServiceBus,
    i18n: VumoI18nService,
    env: VumoEnv,
    listeners: VumoListenerRegister,
    private readonly md5: Md5UtilService,
    private readonly home: HomeService,
    router: Router,
  ) {
    super()
    const accompany = i18n.get('homeWeb.doctorAccompany', '护士陪诊')
    const askAccompany = this.askPartner({ op: 'DealDiagnosisUrlFromSysParam' })
    // The parameters of `escort` are fixed when the screen is built, whereas the functions given
    // to `known` run at each request. A repeated request for service 2 thus gets a fresh timestamp
    // and signature.
    const services: Partial<Record<number, [title: string, ask: Ask]>> = {
      1: [accompany, askAccompany],
      2: [i18n.get('homeWeb.nurseCall', '护士咨询'), known(() => this.consultAddress())],
      3: [accompany, askAccompany],
      4: ['', known(() => home.intelligentGuideUrl)],
      5: ['治疗陪护', this.askPartner(this.escort(3, 4))],
      6: ['护士上门', this.askPartner(this.escort(2, 8))],
    }
    const { withTheDiagnosis = 0, ADV_DATA = {} } = router.opened('homeWeb')
    // 0 stands for no service, and it and unknown numbers find nothing here, so the advert is
    // shown.
    const service = services[withTheDiagnosis]
    if (service) {
      this.advName = service[0]
      this.page = new LoadedRecord('opened', service[1])
      return
    }

    const { ADV_LOCAL = '', ADV_NAME = '', ADV_SHARE, ADV_SHARE_TITLE, ADV_SHARE_DESC } = ADV_DATA
    this.advName = ADV_NAME
    // Only the shell's plugins can share.
    if (ADV_SHARE && env.IS_IN_DEVICE)
      this.shareData = [ADV_LOCAL, ADV_SHARE_TITLE ?? ADV_NAME, ADV_SHARE_DESC ?? '']
    // Only a web address with the placeholder id directly after its "?" counts as a campaign.
    const isCampaign = isWebAddress(ADV_LOCAL) && ADV_LOCAL.includes(`?${ANYBODY}&way=app_banner`)
    // A campaign never answers, so the page stays in loading until the listener below leaves it
    // for the campaign's address.
    this.page = new LoadedRecord('opened', isCampaign ? () => {} : known(() => ADV_LOCAL))
    if (isCampaign)
      listeners.regist({
        focus: 'homeWeb',
        when: 'AFTER_ENTER',
        // `replace` puts the campaign in the place of this history entry, so going back does not
        // land here and set off the redirect again.
        action: () => location.replace(this.campaignAddress(ADV_LOCAL)),
      })
  }

  private campaignAddress(address: string) {
    const userId = this.current.user.USER_ID
    // For the user 123, "uid=88888889" becomes "uid=123"; without a login the placeholder stays.
    return userId ? address.replace(ANYBODY, () => `uid=${encodeURIComponent(userId)}`) : address
  }

  /** The nurses' site knows the user by a signature. */
  private consultAddress() {
    const { cusServiceUrl, secureKey } = this.home
    const userId = `HV_APP_${this.current.user.USER_ID ?? ''}`
    const patient = this.current.patient
    const userName = patient.OFTEN_NAME ?? ''
    // Whole seconds by the server's clock, so a wrongly set device does not spoil the signed time.
    const timestamp = Math.floor(serverNow() / 1000)
    // Signs the raw values in the order key, time, user, name. The query below carries the same
    // values encoded, and the key itself is not sent. Changing the order or a value on one side
    // only would break the match.
    const signature = this.md5.md5([secureKey, timestamp, userId, userName].join(''))
    const values = Object.entries({ userId, userName, timestamp, signature })
    const query = values.map(([name, value]) => `${name}=${encodeURIComponent(value)}`).join('&')
    // Without a known address the result stays empty, rather than becoming a query with no site in
    // front of it.
    return cusServiceUrl && cusServiceUrl + (cusServiceUrl.includes('?') ? '&' : '?') + query
  }

  /** The partner's goods, with whom they are for when somebody is logged in. */
  private escort(goodsType: number, tag: number) {
    const op = 'getNurseEscortUrlFromTendra'
    // Without a login only the goods are named, and `isLog` tells the server that no personal
    // fields follow.
    if (!this.current.isLoggedIn) return { op, goodsType, tag, isLog: 0 }
    const hospital = this.current.hospital
    return {
      op,
      HOSPITAL_ID: hospital.id,
      HOSPITAL_NAME: hospital.name,
      PHONE_NUMBER: this.current.user.PHONE_NUMBER,
      ID_NO: this.current.user.ID_NO,
      USER_NAME: this.current.user.NAME,
      CITY_ID: hospital.cityCode,
      goodsType,
      tag,
      isLog: 1,
    }
  }

  private askPartner(params: Record<string, unknown>): Ask {
    return (onReply, onError) =>
      this.http.connect<NursePages | undefined>({
        url: '/appoint/action/DiagnosisActionC.jspx',
        params,
        showLoading: false,
        onSuccess: ({ data, ...reply }) => {
          // The messaging browser has a page of its own; without data the address is undefined.
          const address = this.home.isWeiXin() ? data?.DIAGNOSIS_URL_WEIXIN : data?.DIAGNOSIS_URL
          // The rest of the reply is passed on unchanged, so a refusal stays a refusal with its
          // message.
          onReply({ ...reply, data: address })
        },
        onError,
      })
  }
}

/**
 * Wraps a local address as an `Ask` that succeeds at once. It takes a function so that the address
 * is worked out when asked for, not when the table is built.
 */
const known =
  (address: () => string): Ask =>
  (onReply) =>
    onReply({ success: true, data: address() })

// The order of the names must match the constructor's parameters, as they are passed by position.
VumoModule()
  .group('vumo.helvaran.home.homeWeb.controller')
  .type('controller')
  .name('HomeWebController')
  .params([
    'Current',
    'HttpServiceBus',
    'VumoI18nService',
    'VumoEnv',
    'VumoListenerRegister',
    'Md5UtilService',
    'HomeService',
    'Router',
  ])
  .action((...services) => new HomeWebController(...services))
  .build()
