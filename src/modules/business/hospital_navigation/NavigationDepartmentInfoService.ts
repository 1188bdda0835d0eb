/*
 * Fetches the departments of one hospital and turns them into rows grouped by their pinyin. Every
 * row keeps the whole record it was made from, so a screen can show `text` and still pass on
 * hospital and name when the row is chosen.
 */
import { HttpServiceBus } from '@/app/HttpServiceBus'
import { groupByLetter, type LetterGroup } from '@/common/letters'
import type { OnReply } from '@/common/LoadedRecord'
import type { Code } from '@/common/records'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { NAVIGATION } from './HospitalNavigationService'

interface Department {
  HOSPITAL_ID: string
  DEPT_NAME: string
  DEPT_CODE: string
  /** Pinyin in capitals. */
  FULL_UPPER_SPELL?: string | null
  /** 1: it treats people online. */
  IS_ONLINE?: Code
}

export interface DepartmentRow {
  text: string
  value: string
  pinyin?: string | null
  deptData: Department
}

/** The departments of a hospital, on the plan or not. */
export class NavigationDepartmentInfoService {
  constructor(private readonly http: HttpServiceBus) {}

  queryDepatmentInfro(
    hospitalId: string,
    onReply: OnReply<LetterGroup<DepartmentRow>[]>,
    onError: () => void,
  ) {
    this.http.connect<Department[] | undefined>({
      url: `/${NAVIGATION}`,
      params: { op: 'getDepartInfoList', loc: 'c', hospitalId },
      showLoading: false,
      // An empty array and absent data both become null; `success` and `message` pass unchanged,
      // so the receiver can still tell a refusal from a hospital without departments.
      onSuccess: ({ success, message, data }) =>
        onReply({ success, message, data: data?.length ? this.dealDeptData(data) : null }),
      onError,
    })
  }

  dealDeptData(departments: Department[]) {
    const rows = departments.map((deptData) => ({
      text: deptData.DEPT_NAME,
      value: deptData.DEPT_CODE,
      pinyin: deptData.FULL_UPPER_SPELL,
      deptData,
    }))
    // The spelling may be null or absent; such rows are handed over too, and `groupByLetter`
    // decides where they go.
    return groupByLetter(rows, ({ pinyin }) => pinyin)
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    NavigationDepartmentInfoService: NavigationDepartmentInfoService
  }
}

VumoModule()
  .group('vumo.helvaran.navigationDepartmentInfo.service')
  .type('service')
  .name('NavigationDepartmentInfoService')
  .params(['HttpServiceBus'])
  .action((...services) => new NavigationDepartmentInfoService(...services))
  .build()
