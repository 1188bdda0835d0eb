/*
 * Asks page by page which hospitals of a city have a department for a disease, and reports through
 * the PageAnswer of the caller. Normally one request answers one page. When the launch fixes a
 * single hospital, the service walks on through the pages by itself until that hospital turns up
 * or the pages end, so the caller gets one row at most.
 */
import { HttpServiceBus } from '@/app/HttpServiceBus'
import { Current } from '@/common/Current'
import { isSameId } from '@/common/flags'
import type { PageAnswer } from '@/common/PagedRows'
import type { Code, HospitalInfo } from '@/common/records'
import type { Point } from '@/common/web_map'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { TriageDisease } from './DiseaseGuideService'

/** A hospital of the city with a department that treats the disease. */
export interface SameCityDept {
  hospitalId: Code
  hospitalName: string
  hospitalAddress?: string
  provinceCode: string
  provinceName: string
  cityCode: string
  cityName: string
  deptCode: string
  deptName: string
}

export const PAGE_SIZE = 10

/** Where to look: in the city of that hospital. */
export type SearchedCity = Pick<
  HospitalInfo,
  'name' | 'provinceCode' | 'provinceName' | 'cityCode' | 'cityName'
>

/** Where a disease is treated in a city. */
export class TriageSelectDeptService extends Live {
  constructor(
    private readonly http: HttpServiceBus,
    private readonly current: Current,
  ) {
    super()
  }

  /** From `near` on, the nearest first; else in the server's order. */
  loadSameCityDeptData(
    disease: TriageDisease,
    city: SearchedCity,
    page: number,
    answer: PageAnswer<SameCityDept>,
    near: Point | null = null,
  ) {
    // Junior ids go out joined by a bar, so 01 and 02 become 01|02. Without `near` the spread of
    // null adds nothing, and the request carries neither a position nor a sort type.
    this.http.connect<SameCityDept[] | null>({
      url: '/triage/action/DeptClassificActionC.jspx',
      params: {
        op: 'getSameCityHospitalDepts',
        juniorCode: (disease.senior ?? []).map(({ juniorId }) => juniorId).join('|'),
        provinceCode: city.provinceCode,
        cityCode: city.cityCode,
        userType: this.current.user.USER_TYPE ?? 0,
        diseaseName: disease.diseaseName,
        diseaseCode: disease.diseaseCode,
        page,
        size: PAGE_SIZE,
        ...(near && { longitude: near.longitude, latitude: near.latitude, sortType: 'nearby' }),
      },
      showLoading: false,
      cache: { by: 'TIME', value: 600 },
      onError: answer.fail,
      onSuccess: ({ success, message, data }) => {
        if (!success) return answer.refuse(message)
        const rows = data ?? []
        if (!this.current.isHospitalFixed) return answer.rows(rows)
        // The launch allows one hospital, which may come on a later page.
        const own = rows.find(({ hospitalId }) => isSameId(hospitalId, this.current.launch.hospitalID))
        // A page that is not full is the last one: 7 rows without the hospital end the search with
        // no rows, while 10 rows without it lead to the next page. This holds only as long as the
        // size asked for is PAGE_SIZE.
        if (own || rows.length < PAGE_SIZE) return answer.rows(own && [own], true)
        // The same answer object goes along, so the caller hears nothing in between, and a failure
        // or refusal on a later page ends the search too.
        this.loadSameCityDeptData(disease, city, page + 1, answer, near)
      },
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    TriageSelectDeptService: TriageSelectDeptService
  }
}

VumoModule()
  .group('vumo.helvaran.triageSelectDept.service')
  .type('service')
  .name('TriageSelectDeptService')
  .params(['HttpServiceBus', 'Current'])
  .action((...services) => new TriageSelectDeptService(...services))
  .build()
