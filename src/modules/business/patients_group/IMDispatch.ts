import { LoginService } from '@/modules/business/login/LoginService'
import { plugins } from '@/screen_framework/plugins'
import { VumoModule } from '@/vumo_framework/VumoModule'

export const CONNECTED = 6
const LOGGED_OUT = 1

/** Stands in for the messaging service until it is connected: every login succeeds. */
export class IMDispatch {
  constructor(private readonly login: LoginService) {}

  loginNIM(_appkey: string, _account: string, _token: string) {
    this.report(CONNECTED)
  }
  logOutNIM() {
    this.report(LOGGED_OUT)
  }
  /** On phones only; elsewhere nothing happens. */
  saveImgToGallery(imgUrl: string, onSuccess: () => void, onFail: () => void) {
    const request = { function: 'saveImgToGallery', params: { imgUrl } }
    plugins().NeteaseIMPlugin?.imMethod(onSuccess, onFail, request)
  }
  /** Tells the app the state of the connection; 7: another device took the account over. */
  report(state: number) {
    this.login.onDisconnect(state)
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    IMDispatch: IMDispatch
  }
}

VumoModule()
  .group('vumo.helvaran.patients_group.imdispatch.service')
  .type('service')
  .name('IMDispatch')
  .params(['LoginService'])
  .action((...services) => new IMDispatch(...services))
  .build()
