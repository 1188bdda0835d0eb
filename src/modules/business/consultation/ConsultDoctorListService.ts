/*
 * Asks the server for consulting doctors, either by filter or by words, and holds the fixed
 * department table that the screens show. Both queries report through the caller's PageAnswer:
 * rows with a flag for the last page, a refusal with its message, or a failure. The service keeps
 * no state between calls, so the caller passes the filter and the page each time.
 */
import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { PageAnswer } from '@/common/PagedRows'
import type { Code } from '@/common/records'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { ConsultDoctorRow } from './consult_doctor'

export interface ConsultDept {
  /**
   * The same number as `code`, which holds it as text. It is not the position in the table:
   * because 16 is left out, the entry at index 16 has id 17.
   */
  id: number
  name: string
  code: string
  icon: string
}

/** The server knows the departments by the same numbers. There is none with number 16. */
const deptList: ConsultDept[] = (
  [
    [0, '全部', 'icon-all'],
    [1, '内科', 'icon-query'],
    [2, '外科', 'icon-iconfont-icon'],
    [3, '骨科', 'icon-orthopaedic'],
    [4, '妇产科', 'icon-bstetrics'],
    [5, '儿科', 'icon-paediatrics'],
    [6, '眼科', 'icon-eye'],
    [7, '耳鼻喉头颈科', 'icon-ear'],
    [8, '口腔科', 'icon-stomatology'],
    [9, '皮肤性病科', 'icon-dermatologist'],
    [10, '肿瘤科', 'icon-tumor'],
    [11, '麻醉科', 'icon-opiate'],
    [12, '医学影像科', 'icon-yingxiangyixue'],
    [13, '中医科', 'icon-tcm'],
    [14, '精神心理科', 'icon-psychologist'],
    [15, '生殖中心', 'icon-reproductive-center'],
    [17, '康复医学科', 'icon-rehabilitation'],
    [18, '传染病科', 'icon-chuan'],
    [19, '其他', 'icon-normal'],
  ] as const
).map(([id, name, icon]) => ({ id, name, code: String(id), icon }))

/** All, those the user follows, those consulted before. */
export type DoctorType = 'ALL' | 'CARE' | 'CONSULT'
/** Score, number of consultations, share of orders taken, price. */
export type SortType = 1 | 2 | 3 | 4

export interface DoctorQuery {
  /** Absent: all hospitals. */
  hospitalId?: string
  /** 0: all. */
  deptCode: Code
  doctorType?: DoctorType
  sortType: SortType
}

interface DoctorPage {
  doctorList?: ConsultDoctorRow[]
  pageSize?: number
}

/** The doctors who consult online, and their departments. */
export class ConsultDoctorListService extends Live {
  readonly deptList = deptList

  constructor(private readonly http: HttpServiceBus) {
    super()
  }

  /** Only the list of all doctors has more than one page; the first is 0. */
  getDoctorListByFilter(
    { doctorType = 'ALL', deptCode, hospitalId, sortType }: DoctorQuery,
    page: number,
    answer: PageAnswer<ConsultDoctorRow>,
  ) {
    // Number() lets both 0 and '0' count as all departments. With deptCode '3', a hospital or the
    // type 'CARE', the answer is taken as complete.
    const isWhole = doctorType === 'ALL' && !Number(deptCode) && !hospitalId
    this.http.connect<DoctorPage | null>({
      url: 'third:pay_consult/doctor/query/v2',
      params: { hospitalId, deptCode, page, doctorType, sortType },
      showLoading: false,
      refusal: 'TOAST',
      onSuccess: ({ data }) => {
        const doctorList = data?.doctorList ?? []
        // Without a page size no row count reaches Infinity, so the page counts as the last and no
        // further one is requested.
        const pageSize = data?.pageSize ?? Infinity
        // The second argument says that this page is the last. With a pageSize of 10 in the whole
        // list, 10 rows mean that more may follow, 7 rows end it, and so does an empty page,
        // whatever the size.
        answer.rows(doctorList, !isWhole || !doctorList.length || doctorList.length < pageSize)
      },
      onRefused: ({ message }) => answer.refuse(message),
      onError: answer.fail,
    })
  }

  /** All that is found comes at once. */
  getDoctorListByKeyWords(
    searchText: string,
    hospitalId: string | undefined,
    answer: PageAnswer<ConsultDoctorRow>,
  ) {
    // An absent or empty hospitalId is left out of the parameters altogether, and the search then
    // covers all hospitals.
    this.http.connect<DoctorPage | null>({
      url: 'third:pay_consult/doctor/list/search',
      params: { searchText, ...(hospitalId && { hospitalId }) },
      showLoading: false,
      refusal: 'TOAST',
      onSuccess: ({ data }) => answer.rows(data?.doctorList, true),
      onRefused: ({ message }) => answer.refuse(message),
      onError: answer.fail,
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    ConsultDoctorListService: ConsultDoctorListService
  }
}

VumoModule()
  .group('vumo.helvaran.consultation.consult_doctor_list.service')
  .type('service')
  .name('ConsultDoctorListService')
  .params(['HttpServiceBus'])
  .action((...services) => new ConsultDoctorListService(...services))
  .build()
