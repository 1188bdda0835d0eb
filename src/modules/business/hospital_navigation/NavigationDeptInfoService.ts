import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { OnReply } from '@/common/LoadedRecord'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { NAVIGATION, type PlacedDepartment } from './HospitalNavigationService'

export interface BuildingFloor {
  HOSPITAL_BUILD_NUMBER: string
  HOSPITAL_FLOOR_NUMBER?: string
  HOSPITAL_FLOOR_DEPT: string[]
}

/** The floors of one building, or the departments that a search finds. */
export class NavigationDeptInfoService extends Live {
  /** The hospital that the plan shows. */
  hospitalId = ''
  /** The building. */
  navigationID = ''
  /** 1 the building, 2 the search. */
  flag: 1 | 2 = 1

  constructor(private readonly http: HttpServiceBus) {
    super()
  }

  querySearchDept(
    onReply: OnReply<PlacedDepartment[]>,
    onError: () => void,
    hospitalId: string,
    words: string,
  ) {
    this.http.connect<PlacedDepartment[] | undefined>({
      url: NAVIGATION,
      params: { op: 'getHospitalSerchResult', loc: 'c', hospitalId, KEY_WORDS: words },
      showLoading: false,
      onSuccess: onReply,
      onError,
    })
  }

  queryFloorInfo(onReply: OnReply<BuildingFloor[]>, onError: () => void, navigationId: string) {
    type Row = Omit<BuildingFloor, 'HOSPITAL_FLOOR_DEPT'> & { HOSPITAL_FLOOR_DEPT?: string }
    this.http.connect<Row[] | undefined>({
      url: NAVIGATION,
      params: { op: 'queryBuildFloorInfo', loc: 'c', navigationId, hospitalID: this.hospitalId },
      showLoading: false,
      onSuccess: ({ success, message, data }) =>
        onReply({
          success,
          message,
          data: data?.map((row) => ({
            ...row,
            HOSPITAL_FLOOR_DEPT: (row.HOSPITAL_FLOOR_DEPT ?? '').split('、').filter(Boolean),
          })),
        }),
      onError,
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    NavigationDeptInfoService: NavigationDeptInfoService
  }
}

VumoModule()
  .group('vumo.helvaran.navigationDeptInfo.service')
  .type('service')
  .name('NavigationDeptInfoService')
  .params(['HttpServiceBus'])
  .action((...services) => new NavigationDeptInfoService(...services))
  .build()
