import { Current } from '@/common/Current'
import type { Router } from '@/screen_framework/router'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { VumoUtilsService } from '@/vumo_framework/VumoUtilsService'
import { CacheServiceBus } from '../CacheServiceBus'
import { CACHE_CONSTANTS } from '../CACHE_CONSTANTS'
import { HttpServiceBus } from '../HttpServiceBus'

export interface OperationRecord {
  PAGE_CODE: string
  ELEMENT_CODE: string
  /** "YYYY-MM-DD HH:mm:ss" */
  OPERATE_TIME: string
  USER_ID?: string
  /** The device, while nobody is logged in. */
  UUID?: string
  HOSPITAL_ID?: string
  DEPT_CODE?: string
  DOCTOR_CODE?: string
}

const { STORAGE_CACHE } = CACHE_CONSTANTS

/** Records what the user taps and sends the records in small batches. */
export class OperationMonitor {
  readonly storageMaxLength = 5

  constructor(
    private readonly current: Current,
    private readonly http: HttpServiceBus,
    private readonly caches: CacheServiceBus,
    private readonly utils: VumoUtilsService,
    private readonly router: Router,
  ) {}

  /** The page is the present state unless another one is given. Answers false, before anything is written. */
  record(elementCode: string, pageCode?: string, immediate = false): boolean {
    window.trailo?.customRecord({ id: elementCode, delay: true })
    // The tap may lead to another screen: what it was done on is read now.
    const record = this.describe(elementCode, pageCode || this.router.name)
    this.utils.delay({ action: () => this.add(record, immediate), time: 10 })
    return false
  }

  /** Sends what the last run of the app left. */
  sendOperationRecordsOnStartUp() {
    const pending = this.pending
    if (pending.length) this.send(pending)
  }

  private get pending() {
    const stored = this.caches.getStorageCache().get<OperationRecord[]>(STORAGE_CACHE.USER_OPERATION_RECORDS)
    return Array.isArray(stored) ? stored : []
  }
  private set pending(records: OperationRecord[]) {
    this.caches.getStorageCache().set(STORAGE_CACHE.USER_OPERATION_RECORDS, records)
  }

  private describe(ELEMENT_CODE: string, PAGE_CODE: string): OperationRecord {
    const storage = this.caches.getStorageCache()
    const user = this.current.user
    return {
      PAGE_CODE,
      ELEMENT_CODE,
      OPERATE_TIME: this.utils.DateUtils.getNow('YYYY-MM-DD HH:mm:ss'),
      ...(user.USER_ID
        ? { USER_ID: user.USER_ID }
        : { UUID: storage.get<string>(STORAGE_CACHE.APP_UUID) ?? undefined }),
      HOSPITAL_ID: this.current.hospital.id,
    }
  }

  private add(record: OperationRecord, immediate: boolean) {
    const records = [...this.pending, record]
    if (immediate || records.length >= this.storageMaxLength) this.send(records)
    else this.pending = records
  }

  private send(records: OperationRecord[]) {
    this.pending = []
    this.upload(records)
  }

  /** Posts records after a while; nobody waits for the answer. */
  upload(records: OperationRecord[], time = 3000) {
    this.utils.delay({
      action: () =>
        this.http.inBackground(() =>
          this.http.connect({
            url: '/CloudManagement/operation/action/OperationRecordsActionC.jspx?',
            type: 'POST',
            params: { op: 'monitorRecords', monitorRecords: records },
            showLoading: false,
          }),
        ),
      time,
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    OperationMonitor: OperationMonitor
  }
}

VumoModule()
  .group('vumo.helvaran.operation_monitor.service')
  .type('service')
  .name('OperationMonitor')
  .params(['Current', 'HttpServiceBus', 'CacheServiceBus', 'VumoUtilsService', 'Router'])
  .action((...services) => new OperationMonitor(...services))
  .build()
