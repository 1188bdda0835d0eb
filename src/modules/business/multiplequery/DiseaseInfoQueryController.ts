/*
 * Brings together a disease's summary and the departments that treat it, and leads on to the
 * chapters, to the full list of departments or to the booking pages. `load` starts two independent
 * requests, one for the texts and one for the departments, and each fills its own part of the
 * screen when it answers. The remembered city is read once, in the constructor, and decides the
 * order of the departments.
 */
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import type { CityRecord } from '@/common/records'
import { textIn } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { HospitalSwitchService } from '../hospital/HospitalSwitchService'
import { DiseaseInfoQueryService, type DiseaseDeptRow, type DiseaseText } from './DiseaseInfoQueryService'
import { MultipleQueryService } from './MultipleQueryService'

/** What a disease is, and where it is treated: the departments nearest to the chosen city come first. */
export class DiseaseInfoQueryController extends Scope {
  readonly diseaseName: string
  readonly diseaseId: string
  /** The summary as plain text. */
  diseaseInfo = ''
  departName = ''
  result: { deptData: DiseaseDeptRow[] } = { deptData: [] }
  departLoaded = false
  hasFailed = false
  /**
   * Undefined until the answer is there; kept whole for the page with all chapters, while this
   * screen shows the first one.
   */
  private texts?: DiseaseText[]
  private readonly cityCode?: string

  constructor(
    caches: CacheServiceBus,
    private readonly router: Router,
    private readonly diseases: DiseaseInfoQueryService,
    private readonly search: MultipleQueryService,
    private readonly hospitals: HospitalSwitchService,
  ) {
    super()
    const { diseaseName = '', diseaseId = '' } = router.opened('multiple_query.disease_info_query')
    this.diseaseName = diseaseName
    this.diseaseId = diseaseId
    const { LAST_PROVINCE_CITY_INFO } = CACHE_CONSTANTS.STORAGE_CACHE
    this.cityCode = caches.getStorageCache().get<CityRecord>(LAST_PROVINCE_CITY_INFO)?.CITY_CODE
    // Without an id there is nothing to ask for, and the screen stays empty without counting as
    // failed.
    if (this.diseaseId) this.load()
  }

  load() {
    this.hasFailed = false
    // Shared by both requests: one failure is enough to set the flag, while the other half still
    // appears if it arrives.
    const fail = () => (this.hasFailed = true)
    // The controller itself serves as the `Disease`, since it carries `diseaseName` and
    // `diseaseId`.
    this.diseases.getDiseaseInfo(
      this,
      ({ data }) => {
        this.texts = data
        this.diseaseInfo = textIn(data?.[0]?.liInfo)
      },
      fail,
    )
    this.diseases.getDeptInfo(
      this,
      ({ data }, departments = []) => {
        // The departments are left out of the reply when no kind is known, hence the default.
        // `departLoaded` is set in that case too, which tells an empty result from one still
        // awaited.
        this.departName = (data ?? []).map(({ juniorName }) => juniorName).join(' / ')
        this.result.deptData = this.nearestFirst(departments)
        this.departLoaded = true
      },
      fail,
    )
  }

  /**
   * The address is taken out of the row and passed on as `MAILING_ADDRESS`, the name under which
   * the hospital switch gets it.
   */
  goToAppointMent({ HOSPITAL_ADDRESS, ...row }: DiseaseDeptRow) {
    const { DEPT_CODE, DEPT_NAME } = row
    // Asked before `openFoundIn`, which may change the current hospital. `IS_ONLINE` is added just
    // for another hospital; spreading `false` adds no field.
    const isElsewhere = !this.hospitals.isCurrent(row.HOSPITAL_ID)
    const SELECT_DEPTGROUPDATA = { DEPT_CODE, DEPT_NAME, ...(isElsewhere && { IS_ONLINE: 0 }) }
    this.hospitals.openFoundIn({ ...row, MAILING_ADDRESS: HOSPITAL_ADDRESS }, () =>
      this.router.go('appointment_doctor', { SELECT_DEPTGROUPDATA }),
    )
  }

  goToDiseaseInfo() {
    this.router.go('disease_info', { diseaseName: this.diseaseName, diseaseInfo: this.texts })
  }

  /** The page of found departments lists these instead. */
  goToDeptList() {
    this.search.ChangeRouter('multiple_query.disease_info_query', 'multiple_query.multiple_deptInfo', {
      deptData: this.result.deptData,
    })
  }

  /** The codes of neighbouring cities are close to each other. */
  private nearestFirst(departments: DiseaseDeptRow[]) {
    if (!this.cityCode) return departments
    // With 510100 as the chosen city, 510300 is 200 away and 440100 is 70000 away, so the former
    // comes first.
    const distance = ({ CITY_CODE }: DiseaseDeptRow) =>
      Math.abs(parseInt(CITY_CODE, 10) - parseInt(this.cityCode!, 10))
    // Sorts a copy, so the array passed in keeps its order; departments at the same distance stay
    // in the order of the answer.
    return [...departments].sort((a, b) => distance(a) - distance(b))
  }
}

VumoModule()
  .group('vumo.helvaran.multiplequery.diseaseinfoquery.controller')
  .type('controller')
  .name('DiseaseInfoQueryController')
  .params([
    'CacheServiceBus',
    'Router',
    'DiseaseInfoQueryService',
    'MultipleQueryService',
    'HospitalSwitchService',
  ])
  .action((...services) => new DiseaseInfoQueryController(...services))
  .build()
