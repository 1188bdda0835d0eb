import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { Code, HospitalInfo, HospitalRow } from '@/common/records'
import { type Point, pointOf } from '@/common/web_map'
import { DetailMapService } from '@/modules/business/surrounding_hospital/DetailMapService'
import type { Router } from '@/screen_framework/router'
import { Live } from '@/screen_framework/scope'
import { VumoBDMapService } from '@/vumo_framework/device/VumoBDMapService'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** The way to a hospital. */
export class OutNavigationService extends Live {
  /** Written right before `openNavigationOut`; the current hospital unless set. */
  hospitalId?: string | null

  constructor(
    private readonly http: HttpServiceBus,
    private readonly caches: CacheServiceBus,
    private readonly router: Router,
    private readonly message: VumoMessageService,
    private readonly i18n: VumoI18nService,
    private readonly map: VumoBDMapService,
    private readonly surroundings: DetailMapService,
  ) {
    super()
  }

  openNavigationOut() {
    if (this.map.drawsMaps) this.openNavigationOutByIOS()
    else if (this.map.canNavigate) this.openThirdMapClient()
    else this.openNavigationOutByBMap()
  }

  /** As far as the hospital is known here. */
  get hospitalName() {
    const { STORAGE_CACHE, MEMORY_CACHE } = CACHE_CONSTANTS
    const current = this.caches.getStorageCache().get<HospitalInfo>(STORAGE_CACHE.HOSPITAL_INFO)
    if (current?.id === this.hospitalId) return current!.name
    const list = this.caches.getMemoryCache().get<HospitalRow[]>(MEMORY_CACHE.HOSPITAL_LIST)
    const row = list?.find(({ HOSPITAL_ID }) => HOSPITAL_ID === this.hospitalId)
    const point = this.surroundings.pointList.find(({ id }) => id === this.hospitalId)
    return row?.HOSPITAL_NAME ?? point?.name ?? this.i18n.get('navigation_out.hospital', '医院')
  }

  /** `onFail` gets what to tell the user, or nothing when the network's own message shows. */
  getHospitalAddress(onPoint: (point: Point) => void, onFail: (text?: string) => void) {
    const { HOSPITAL_INFO } = CACHE_CONSTANTS.STORAGE_CACHE
    this.hospitalId ||= this.caches.getStorageCache().get<HospitalInfo>(HOSPITAL_INFO)?.id
    const unknown = this.i18n.get('navigation_out.noAddress', '暂无该医院的位置信息')
    if (!this.hospitalId) return onFail(unknown)
    this.http.connect<{ LONGITUDE?: Code; LATITUDE?: Code }[] | undefined>({
      url: 'area/action/AreaHospitalActionImplC.jspx',
      params: { op: 'queryHospitalCoordinatesById', hospitalID: this.hospitalId },
      cache: { by: 'TIME', value: 600 },
      onSuccess: ({ success, message, data }) => {
        const point = success && pointOf(data?.[0]?.LATITUDE, data?.[0]?.LONGITUDE)
        if (point) onPoint(point)
        else onFail((!success && message) || unknown)
      },
      onError: () => onFail(),
    })
  }

  openNavigationOutByIOS() {
    this.getHospitalAddress(
      ({ latitude, longitude }) => {
        const content = this.i18n.get('navigation_out.failed', '院外导航失败！')
        this.map.showMapIOS(
          () => {},
          () => this.message.message({ content }),
          [longitude, latitude],
        )
        this.hospitalId = undefined
      },
      (text) => this.giveUp(text),
    )
  }

  openThirdMapClient() {
    const showPage = () => this.openNavigationOutByBMap()
    this.getHospitalAddress(
      (hospital) => {
        this.message.loading()
        this.map.getCurrentPosition(({ latitude, longitude }) => {
          this.message.hideLoading()
          this.map.startNavigation(
            (answer) => {
              if (answer === 'JSMap') showPage()
              else this.hospitalId = undefined
            },
            showPage,
            [latitude, longitude, hospital.latitude, hospital.longitude],
          )
        }, showPage)
      },
      (text) => this.giveUp(text),
    )
  }

  openNavigationOutByBMap() {
    this.router.go('navigation_out')
  }

  /** The next way is not to lead to this hospital. */
  private giveUp(content?: string) {
    this.hospitalId = undefined
    if (content) this.message.broadcast({ content })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    OutNavigationService: OutNavigationService
  }
}

VumoModule()
  .group('vumo.helvaran.outNavigation.service')
  .type('service')
  .name('OutNavigationService')
  .params([
    'HttpServiceBus',
    'CacheServiceBus',
    'Router',
    'VumoMessageService',
    'VumoI18nService',
    'VumoBDMapService',
    'DetailMapService',
  ])
  .action((...services) => new OutNavigationService(...services))
  .build()
