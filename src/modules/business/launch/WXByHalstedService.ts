import { Current } from '@/common/Current'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { isSameId } from '@/common/flags'
import { EXPERIENCE_HOSPITAL, type UrlInfoParams } from '@/common/records'
import { HospitalSelectorService } from '@/modules/business/hospital/HospitalSelectorService'
import { HospitalService } from '@/modules/business/hospital/HospitalService'
import type { Router } from '@/screen_framework/router'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { VumoUtilsService } from '@/vumo_framework/VumoUtilsService'

const { MEMORY_CACHE: MEMORY } = CACHE_CONSTANTS

/** Makes the hospital that the launch address names the current one. */
export class WXByHalstedService {
  constructor(
    private readonly current: Current,
    private readonly caches: CacheServiceBus,
    private readonly hospitals: HospitalService,
    private readonly selector: HospitalSelectorService,
    private readonly router: Router,
    private readonly message: VumoMessageService,
    private readonly utils: VumoUtilsService,
  ) {}

  getWXHospitalInfro(launch: UrlInfoParams) {
    if (launch.businessType !== '6') this.queryCurrentHospital(launch)
    const isFixed = launch.hospitalFilterEnable === '0' || launch.hospitalFilterEnable === ''
    this.hospitals.setHospitalSelecterBtnDisabled(isFixed)
  }

  /** No screen opens before it with another hospital, that of the last visit. */
  queryCurrentHospital(launch: UrlInfoParams) {
    const isStart = !this.router.present
    const { hospital } = this.current
    if (isSameId(hospital.id, launch.hospitalID) && hospital.id !== EXPERIENCE_HOSPITAL)
      return this.selector.refresh(hospital, { onSettled: () => this.selectHosAfter(isStart) })
    const goOn = this.router.holdStart()
    let isSwitching = false
    this.hospitals.queryCurrentHospital(
      launch,
      ({ data }) => {
        const row = data?.rows?.[0]
        if (!row) return
        isSwitching = true
        this.selector.selectHospital(row, {
          onDone: () => this.hospitals.updateUI(),
          onSettled: () => {
            this.selectHosAfter(isStart)
            goOn()
          },
        })
      },
      () => isSwitching || goOn(),
    )
  }

  private selectHosAfter(isStart: boolean) {
    const memory = this.caches.getMemoryCache()
    const { wx_forward } = this.current.launch
    // The start opens it itself.
    if (wx_forward === 'appointment' && !isStart) this.router.go('appointment', {}, { reload: true })
    if (memory.get(MEMORY.IS_CLOSE_HOSPITAL)) {
      this.message.message({
        title: '提示',
        content: '医院正在维护，请稍后重试！',
        okText: '知道了',
        onOk: () => this.utils.exitApp(),
      })
    }
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    WXByHalstedService: WXByHalstedService
  }
}

VumoModule()
  .group('vumo.helvaran.wxbyhalsted.service')
  .type('service')
  .name('WXByHalstedService')
  .params([
    'Current',
    'CacheServiceBus',
    'HospitalService',
    'HospitalSelectorService',
    'Router',
    'VumoMessageService',
    'VumoUtilsService',
  ])
  .action((...services) => new WXByHalstedService(...services))
  .build()
