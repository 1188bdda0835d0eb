/*
 * Asks the server for the departments that match some words and for the floors of one building.
 * Search results go to the caller as they come, while the departments of a floor arrive joined in
 * one string and are split first. What comes out of that are bare names, so the caller has to find
 * their places elsewhere.
 */
import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { OnReply } from '@/common/LoadedRecord'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { NAVIGATION, type PlacedDepartment } from './HospitalNavigationService'

export interface BuildingFloor {
  HOSPITAL_BUILD_NUMBER: string
  HOSPITAL_FLOOR_NUMBER?: string
  HOSPITAL_FLOOR_DEPT: string[]
}

/** The floors of a building, and what a search finds. */
export class NavigationDeptInfoService {
  constructor(private readonly http: HttpServiceBus) {}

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

  queryFloorInfo(
    onReply: OnReply<BuildingFloor[]>,
    onError: () => void,
    hospitalID: string,
    navigationId: string,
  ) {
    // The row as it is sent, with the departments in one string or none at all.
    type Row = Omit<BuildingFloor, 'HOSPITAL_FLOOR_DEPT'> & { HOSPITAL_FLOOR_DEPT?: string }
    this.http.connect<Row[] | undefined>({
      url: NAVIGATION,
      params: { op: 'queryBuildFloorInfo', loc: 'c', navigationId, hospitalID },
      showLoading: false,
      // '内科、外科' becomes ['内科', '外科']. Empty pieces are dropped, so a floor without the string gets
      // an empty list and not a list with one blank name. Absent `data` stays undefined.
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
