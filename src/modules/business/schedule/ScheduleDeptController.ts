import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { LoadedRecord } from '@/common/LoadedRecord'
import type { CityRecord, HospitalInfo } from '@/common/records'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import type { AppScope } from '@/vumo_framework/AppScope'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { DeptRecord } from '../appointment/booking'
import { type Departments, ScheduleDeptService } from './ScheduleDeptService'

const { STORAGE_CACHE } = CACHE_CONSTANTS
const STATE = 'schedule'

/** The departments of the current hospital, each with the schedules of its doctors. */
export class ScheduleDeptController extends Scope {
  hospital: HospitalInfo | null = null
  departments: LoadedRecord<Departments> | null = null
  /** The group of departments that is open. */
  dksIndex = 0

  constructor(
    private readonly caches: CacheServiceBus,
    private readonly router: Router,
    private readonly appScope: AppScope,
    private readonly service: ScheduleDeptService,
    listeners: VumoListenerRegister,
  ) {
    super()
    listeners.regist({ focus: STATE, when: 'BEFORE_ENTER', direction: 'both', action: () => this.enter() })
  }

  /** A launch may fix the hospital. */
  get canBeSelect() {
    return !this.appScope.isHospitalFixed
  }

  selectDept(department: DeptRecord) {
    this.router.go('schedule_bydoctor', { deptData: department })
  }
  goTriage() {
    this.router.go('triageMain')
  }
  changeHospital() {
    if (!this.canBeSelect) return
    const hasCity = this.storage.get<CityRecord>(STORAGE_CACHE.LAST_PROVINCE_CITY_INFO)
    this.router.go(hasCity ? 'hospital_selector' : 'multiple_city_list')
  }

  /** The list stays as it was left, unless another hospital has been chosen. */
  private enter() {
    const shownId = this.hospital?.id
    this.hospital = this.storage.get<HospitalInfo>(STORAGE_CACHE.HOSPITAL_INFO)
    const id = this.hospital?.id ?? ''
    if (this.departments && id === shownId) return this.departments.load()
    this.dksIndex = 0
    this.departments = new LoadedRecord((onReply, onError) => this.service.queryDept(id, onReply, onError))
  }
  private get storage() {
    return this.caches.getStorageCache()
  }
}

VumoModule()
  .group('vumo.helvaran.schedule.controller')
  .type('controller')
  .name('ScheduleDeptController')
  .params(['CacheServiceBus', 'Router', 'AppScope', 'ScheduleDeptService', 'VumoListenerRegister'])
  .action((...services) => new ScheduleDeptController(...services))
  .build()
