import {
  plugins,
  type IOSPosition,
  type OnDone,
  type OnFail,
  type Position,
} from '@/screen_framework/plugins'
import { VumoModule } from '../VumoModule'

const onAndroid = () => (plugins().device?.platform === 'Android' ? plugins().bdlocation : undefined)
const onIOS = () => (plugins().device?.platform === 'iOS' ? plugins().map : undefined)

/** Positions, navigation and the shell's own maps. Nobody answers in a browser or on the other platform. */
export class VumoBDMapService {
  /** The shell leads to a point with the phone's navigation (Android), or draws maps over the page (iOS). */
  get canNavigate() {
    return !!onAndroid()
  }
  get drawsMaps() {
    return !!onIOS()
  }

  getCurrentPosition(onSuccess: OnDone<Position>, onFail: OnFail) {
    onAndroid()?.getCurrentPosition(onSuccess, onFail)
  }
  /** "JSMap" as the answer: no map app is installed, the caller shows the way itself. */
  startNavigation(
    onSuccess: OnDone<string>,
    onFail: OnFail,
    points: [
      fromLatitude: number | string,
      fromLongitude: number | string,
      toLatitude: number | string,
      toLongitude: number | string,
    ],
  ) {
    onAndroid()?.startNavigation(onSuccess, onFail, points)
  }

  hasGPSPermission(onSuccess: OnDone, onFail: OnFail) {
    onIOS()?.checkLocationServicesAuthorizationStatus(onSuccess, onFail)
  }
  getCityNameInIOS(onSuccess: OnDone<string>, onFail: OnFail) {
    onIOS()?.getCityName(onSuccess, onFail, [])
  }
  getLatitudeAndLongtitudeInIOS(onSuccess: OnDone<IOSPosition>, onFail: OnFail) {
    onIOS()?.getLatitudeAndLongtitude(onSuccess, onFail, [])
  }
  getCityCodeInIOS(onSuccess: OnDone<{ city?: string; district?: string }>, onFail: OnFail) {
    onIOS()?.getCityCode(onSuccess, onFail, [])
  }
  showSurroundingMapIOS(onSuccess: OnDone, onFail: OnFail, hospitals: unknown) {
    onIOS()?.showSurroundingMap(onSuccess, onFail, hospitals)
  }
  destorySurroundMapIOS(onSuccess: OnDone, onFail: OnFail, which: unknown) {
    onIOS()?.destorySurroundMapIOS(onSuccess, onFail, which)
  }
  showMapIOS(onSuccess: OnDone, onFail: OnFail, place: unknown) {
    onIOS()?.showMap(onSuccess, onFail, place)
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    VumoBDMapService: VumoBDMapService
  }
}

VumoModule()
  .group('vumo.framework.service.baidumap')
  .type('service')
  .name('VumoBDMapService')
  .action(() => new VumoBDMapService())
  .build()
