import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { ServerResult } from '@/app/HttpServiceBusService'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { VumoUtilsService } from '@/vumo_framework/VumoUtilsService'

interface Binding {
  hospitalId: string
  phoneNum: string
  userCode: string
  userId?: string
  /** As typed. */
  pswd: string
}

/** Ties an account of the 12320 platform to the app's. */
export class Binding12320Service extends Live {
  constructor(
    private readonly http: HttpServiceBus,
    private readonly utils: VumoUtilsService,
  ) {
    super()
  }

  /** Every reply, a refusal included. */
  bandingUser(
    { hospitalId, phoneNum, userCode, userId, pswd }: Binding,
    onReply: (reply: ServerResult) => void,
  ) {
    this.http.connect({
      url: 'appoint/action/AppointActionC.jspx',
      params: {
        op: 'save12320Pswd',
        hospitalID: hospitalId,
        PHONE_NUMBER: phoneNum,
        USERCODE: userCode,
        USER_ID: userId,
        PSWD: this.utils.SecurityUtils.md5(pswd),
      },
      onSuccess: onReply,
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    Binding12320Service: Binding12320Service
  }
}

VumoModule()
  .group('vumo.helvaran.appoint.binding12320.service')
  .type('service')
  .name('Binding12320Service')
  .params(['HttpServiceBus', 'VumoUtilsService'])
  .action((...services) => new Binding12320Service(...services))
  .build()
