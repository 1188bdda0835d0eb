import type { Current } from '@/common/Current'
import { PagedRows } from '@/common/PagedRows'
import { textsOf } from '@/common/text'
import type { Point } from '@/common/web_map'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import type { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { isWithin } from '../multiplequery/MultipleQueryCityService'
import type { HospitalSwitchService } from '../hospital/HospitalSwitchService'
import type { NearbyHospitalService } from '../surrounding_hospital/NearbyHospitalService'
import type { TriageDisease } from './DiseaseGuideService'
import {
  PAGE_SIZE,
  type SameCityDept,
  type SearchedCity,
  type TriageSelectDeptService,
} from './TriageSelectDeptService'

/** The departments of the city that treat a disease, to be booked in; `SameCityDepartments` shows them. */
export abstract class SameCityScreen extends Scope {
  /** None when the screen was opened by its address alone. */
  readonly disease?: TriageDisease
  /** The search goes on there, though a doctor elsewhere may have been asked meanwhile. */
  readonly city: SearchedCity
  readonly departments: PagedRows<SameCityDept>
  isLocating = false
  /** Where the user is, for the nearest to come first: in the list that is asked for, and in the one that shows. */
  private wanted: Point | null = null
  private listed: Point | null = null

  constructor(
    { disease, city }: { disease?: TriageDisease; city?: SearchedCity },
    protected readonly router: Router,
    current: Current,
    protected readonly hospitals: HospitalSwitchService,
    private readonly nearby: NearbyHospitalService,
    private readonly message: VumoMessageService,
    service: TriageSelectDeptService,
  ) {
    super()
    const { name, provinceCode, provinceName, cityCode, cityName } = current.hospital
    const here = city ?? { name, provinceCode, provinceName, cityCode, cityName }
    this.disease = disease
    this.city = here
    this.departments = new PagedRows(
      'everybody',
      (page, answer) => {
        if (!disease) return answer.rows([])
        const near = page === 1 ? this.wanted : this.listed
        const rows: typeof answer.rows = (...found) => {
          this.listed = near
          answer.rows(...found)
        }
        service.loadSameCityDeptData(disease, here, page, { ...answer, rows }, near)
      },
      { size: PAGE_SIZE },
    )
  }

  get isNearestFirst() {
    return !!this.listed
  }

  /** Between the server's order and the nearest first, as long as the user is in the hospital's city. */
  sort() {
    if (this.isNearestFirst) return this.sortFrom(null)
    const text = textsOf('triageSelectDept')
    this.isLocating = true
    this.nearby.locate((point, place) => {
      this.isLocating = false
      if (!this.$isShown) return
      const isElsewhere = place && !isWithin(place, this.city)
      const problem = isElsewhere
        ? text('cantSortByDistance', '您选中医院所在的城市与您定位的城市不相同，无法按照距离排序。')
        : !point || !place
          ? text('getPositionFail', '获取地理位置失败')
          : ''
      if (problem) this.message.broadcast({ content: problem })
      else this.sortFrom(point!)
    })
  }
  private sortFrom(near: Point | null) {
    this.wanted = near
    this.departments.load()
  }

  showAll() {
    if (this.disease) this.router.go('triageSelectDept', { disease: this.disease, city: this.city })
  }

  book({ deptCode, deptName, ...place }: SameCityDept) {
    const hospital = {
      HOSPITAL_ID: String(place.hospitalId),
      HOSPITAL_NAME: place.hospitalName,
      MAILING_ADDRESS: place.hospitalAddress,
      PROVINCE_CODE: place.provinceCode,
      PROVINCE_NAME: place.provinceName,
      CITY_CODE: place.cityCode,
      CITY_NAME: place.cityName,
    }
    this.hospitals.openBookingIn(hospital, () =>
      this.router.go('appointment_doctor', {
        SELECT_DEPTGROUPDATA: { DEPT_CODE: deptCode, DEPT_NAME: deptName, IS_ONLINE: '0' },
      }),
    )
  }
}
