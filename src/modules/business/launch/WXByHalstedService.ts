import { CacheServiceBus } from '@/app/CacheServiceBus'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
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
  /** Whether the second after the start of the switch has passed. */
  private isLate = false

  constructor(
    private readonly caches: CacheServiceBus,
    private readonly hospitals: HospitalService,
    private readonly selector: HospitalSelectorService,
    private readonly router: Router,
    private readonly message: VumoMessageService,
    private readonly utils: VumoUtilsService,
  ) {}

  private get launch() {
    return this.caches.getMemoryCache().get<UrlInfoParams>(MEMORY.URL_INFO_HOSPITAL)
  }

  getWXHospitalInfro(launch: UrlInfoParams) {
    if (launch.businessType !== '6') this.queryCurrentHospital(launch)
    const isFixed = launch.hospitalFilterEnable === '0' || launch.hospitalFilterEnable === ''
    this.hospitals.setHospitalSelecterBtnDisabled(isFixed)
  }

  queryCurrentHospital(launch: UrlInfoParams) {
    this.hospitals.queryCurrentHospital(launch, ({ data }) => {
      const row = data?.rows?.[0]
      if (!row) return
      this.isLate = false
      this.selector.selectRow(row, '正在加载医院信息...', () => this.updateUI())
      const follow = () => {
        this.selectHosAfter()
        this.isLate = true
      }
      this.utils.delay({ action: follow, time: 1000 })
    })
  }

  /** A switch that took longer than its follow-up runs that again, so that no screen keeps the old hospital. */
  updateUI() {
    this.hospitals.updateUI()
    if (this.isLate || this.launch?.hospitalID === EXPERIENCE_HOSPITAL) this.selectHosAfter()
  }

  selectHosAfter() {
    const isWanted = !this.isLate || this.router.name === 'appointment'
    if (this.launch?.wx_forward === 'appointment' && isWanted)
      this.router.go('appointment', {}, { reload: true })
    if (this.caches.getMemoryCache().get(MEMORY.IS_CLOSE_HOSPITAL)) {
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
    'CacheServiceBus',
    'HospitalService',
    'HospitalSelectorService',
    'Router',
    'VumoMessageService',
    'VumoUtilsService',
  ])
  .action((...services) => new WXByHalstedService(...services))
  .build()
