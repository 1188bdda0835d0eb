import { Current } from '@/common/Current'
import { HttpServiceBus } from '@/app/HttpServiceBus'
import { isMessagingBrowser } from '@/common/messaging_browser'
import { openOutside, whereFrom } from '@/common/outside'
import type { Code, CurrentUserRecord } from '@/common/records'
import type { Router } from '@/screen_framework/router'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** What the platform switches on for everybody: "1", "true" or an address. */
const NET_PARAMS = [
  'RISK_SWITCH',
  'RISK_URL',
  'RISK_URL_WEIXIN',
  'IS_HOSPITAL_CLINIC_REBATE',
  'IS_PATIENT_CARD_REBATE',
  'IS_HOSPITAL_PREFEE_REBATE',
  'HEARTH_ARCHIVE_VARNEL',
  'HEARTH_ARCHIVE_APP',
  'RISK_PROMOTION_SWITCH',
  'RISK_PROMOTION_START_TIME',
  'ELECTRONIC_HEALTH_CARD_RHCM_ISOPEN',
] as const
export type CenterParams = Partial<Record<(typeof NET_PARAMS)[number], Code>>

/** What the centre tab shows: whom the account acts for, and which entries there are. */
export class CenterService extends Live {
  /** "1": the insurance partner's page is offered. */
  withMyInsurance: '0' | '1' = '0'
  MyInsuranceUrl = ''

  constructor(
    private readonly current: Current,
    private readonly http: HttpServiceBus,
    private readonly router: Router,
  ) {
    super()
  }

  /** Nothing is on after a refusal; not called when no answer comes. */
  getNetParams(onParams: (params: CenterParams) => void) {
    this.http.connect<CenterParams | undefined>({
      url: '/config/action/ParamsystemActionC.jspx',
      params: { op: 'querySysParams', PARA_CODE: NET_PARAMS.join() },
      showLoading: false,
      onSuccess: ({ success, data }) => onParams((success && data) || {}),
    })
  }

  /** Says whether the insurance partner's page is offered, and remembers where it is. */
  offerInsurance(isOn?: Code, address?: Code, addressInMessagingApp?: Code) {
    const isOffered = String(isOn) === 'true' && !!address && !!addressInMessagingApp
    this.withMyInsurance = isOffered ? '1' : '0'
    if (isOffered) this.MyInsuranceUrl = String(isMessagingBrowser() ? addressInMessagingApp : address)
    return isOffered
  }

  openInsurance(tab: 'center' | 'health') {
    const user = this.current.user
    this.queryInsuranceParameters(whereFrom(), this.MyInsuranceUrl, user, tab, (address) =>
      openOutside(address, {
        returnTo: `${tab}->MAIN_TAB`,
        frame: (openUrl) => this.router.go('homeWebNoTitle', { openUrl }),
      }),
    )
  }

  /** The insurance partner's page for the user. */
  queryInsuranceParameters(
    WHERE_I_COME_FROM: string,
    INSURANCE_URL: string,
    USER_INFO: CurrentUserRecord | null,
    BACKADR: string,
    onAddress: (address: string) => void,
  ) {
    this.http.connect<string>({
      url: '/center/action/CustomPatientAction.jspx',
      params: { op: 'queryInsuranceParameters', WHERE_I_COME_FROM, INSURANCE_URL, USER_INFO, BACKADR },
      refusal: 'TOAST',
      onSuccess: ({ data }) => onAddress(data),
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    CenterService: CenterService
  }
}

VumoModule()
  .group('vumo.helvaran.center.service')
  .type('service')
  .name('CenterService')
  .params(['Current', 'HttpServiceBus', 'Router'])
  .action((...services) => new CenterService(...services))
  .build()
