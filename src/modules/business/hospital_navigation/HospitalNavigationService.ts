import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { OnReply } from '@/common/LoadedRecord'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** The department that the plan is to show. */
export interface NavigationPlace {
  HOSPITAL_ID?: string
  DEPT_NAME?: string
  HOSPITAL_AREA?: string
  /** The building that it is in. */
  FLOOR_NAME?: string
  HOSPITAL_FLOOR_NUMBER?: string
  /** Its building's corners; null: not on the plan, absent: not looked up yet. */
  DEPT_COORD?: string | null
  /** How to get there. */
  DEPT_ROUTE?: string | null
}

interface FloorPlanRecord {
  HOSPITAL_AREA?: string
  HOSPITAL_FLOOR_PHOTO: string
  /** Left, top, right and bottom, in units of a picture 300 wide. */
  HOSPITAL_COORD?: string
  HEALTH_NAVIGATION_ID: string
}

/** One site of the hospital: a picture with a hot spot on every building. */
export interface PlanArea {
  HOSPITAL_AREA?: string
  HOSPITAL_FLOOR_PHOTO: string
  CoordinateSet: { cooUnin: string; navigationID: string }[]
}

/** A department with its place on the plan. */
export interface PlacedDepartment {
  HOSPITAL_ID: string
  HOSPITAL_NAME?: string
  HOSPITAL_AREA?: string
  HOSPITAL_BUILD_NUMBER: string
  HOSPITAL_FLOOR_NUMBER: string
  HOSPITAL_FLOOR_DEPT: string
  /** Its full pinyin, and the initials of that. */
  HOSPITAL_FLOOR_DEPT_PINYIN?: string | null
  HOSPITAL_FLOOR_DEPT_SZM?: string | null
  HOSPITAL_COORD?: string
  ROUTE?: string
}

interface Floor {
  FLOOR: string
  DEPT: PlacedDepartment[]
}
/** The buildings of an area with their floors; `AREA_NAME` is null where the departments name no areas. */
export interface NavigationBar {
  AREA_NAME: string | null
  AREA: { NAME: string; INFO: Floor[] }[]
}

export const NAVIGATION = 'health/action/HospitalNavigationActionC.jspx'

declare module '@/screen_framework/states' {
  interface Opened {
    /** Without a department it is the plan of the current hospital. */
    hospital_navigation: {
      fixedPositionInfro?: NavigationPlace
      /** The name of the area shown. */
      currentArea?: string
    }
    /** The floors of a building, or what is found by words. */
    navigation_deptinfo: PlannedDepartments & ({ navigationID: string } | { deptInfo: string })
    /** The department that the plan was opened for has a mark. */
    navigation_departmentInfo: { hospitalId: string; checkDeptName?: string }
    department_column: PlannedDepartments
  }
}

/** The departments on the plan of a hospital. */
interface PlannedDepartments {
  hospitalId: string
  deptDate: PlacedDepartment[]
  /** The one that the plan was opened for. */
  checkDeptName?: string
}

/** The plans of hospitals. */
export class HospitalNavigationService {
  constructor(
    private readonly http: HttpServiceBus,
    private readonly message: VumoMessageService,
  ) {}

  queryfloor(onReply: OnReply<PlanArea[]>, onError: () => void, hospitalID: string) {
    this.http.connect<FloorPlanRecord[] | undefined>({
      url: NAVIGATION,
      params: { op: 'queryfloor', hospitalID },
      showLoading: false,
      onSuccess: ({ success, message, data }) => {
        const areas = this.formatData(data ?? [])
        onReply({ success, message, data: areas.length ? areas : null })
      },
      onError,
    })
  }

  querySearchDept(
    onRows: (departments: PlacedDepartment[]) => void,
    onError: () => void,
    hospitalId: string,
  ) {
    this.http.connect<PlacedDepartment[] | undefined>({
      url: NAVIGATION,
      params: { op: 'getHospitalSerchResult', loc: 'c', hospitalId, KEY_WORDS: '' },
      showLoading: false,
      onSuccess: ({ success, message, data }) => {
        if (!success) {
          this.message.refused({ message }, undefined, 3000)
          return onError()
        }
        onRows(data ?? [])
      },
      onError,
    })
  }

  queryDepartFloor(
    onReply: OnReply<{ HOSPITAL_COORD?: string; ROUTE?: string; HOSPITAL_AREA?: string }>,
    { HOSPITAL_ID, DEPT_NAME, HOSPITAL_AREA }: NavigationPlace,
  ) {
    this.http.connect<{ HOSPITAL_COORD?: string; ROUTE?: string; HOSPITAL_AREA?: string } | undefined>({
      url: NAVIGATION,
      params: {
        op: 'queryDepartFloor',
        hospitalId: HOSPITAL_ID,
        DEPART: DEPT_NAME,
        hospitalArea: HOSPITAL_AREA,
      },
      showLoading: false,
      onSuccess: onReply,
    })
  }

  formatData(records: FloorPlanRecord[]): PlanArea[] {
    return groupBy(records, ({ HOSPITAL_AREA }) => HOSPITAL_AREA).map(([HOSPITAL_AREA, own]) => ({
      HOSPITAL_AREA,
      HOSPITAL_FLOOR_PHOTO: own[own.length - 1].HOSPITAL_FLOOR_PHOTO,
      CoordinateSet: groupBy(own, ({ HOSPITAL_COORD }) => HOSPITAL_COORD).flatMap(
        ([cooUnin, [{ HEALTH_NAVIGATION_ID }]]) =>
          cooUnin ? [{ cooUnin, navigationID: HEALTH_NAVIGATION_ID }] : [],
      ),
    }))
  }

  /** The buildings and floors that departments are in. */
  formatNavigationBar(records: PlacedDepartment[]): NavigationBar[] {
    return groupBy(records, ({ HOSPITAL_AREA }) => HOSPITAL_AREA || null).map(([AREA_NAME, own]) => ({
      AREA_NAME,
      AREA: groupBy(own, ({ HOSPITAL_BUILD_NUMBER }) => HOSPITAL_BUILD_NUMBER).map(([NAME, inside]) => ({
        NAME,
        INFO: groupBy(inside, ({ HOSPITAL_FLOOR_NUMBER }) => HOSPITAL_FLOOR_NUMBER).map(([FLOOR, DEPT]) => ({
          FLOOR,
          DEPT,
        })),
      })),
    }))
  }
}

/** Where a department is on the plan of a hospital. */
export const placeOf = (department: PlacedDepartment, hospitalId: string): NavigationPlace => ({
  HOSPITAL_ID: hospitalId,
  DEPT_NAME: department.HOSPITAL_FLOOR_DEPT,
  FLOOR_NAME: department.HOSPITAL_BUILD_NUMBER,
  HOSPITAL_FLOOR_NUMBER: department.HOSPITAL_FLOOR_NUMBER,
  HOSPITAL_AREA: department.HOSPITAL_AREA || department.HOSPITAL_NAME,
  DEPT_COORD: department.HOSPITAL_COORD || null,
  DEPT_ROUTE: department.ROUTE,
})

/** Records that have something in common, in the order of their first ones. */
function groupBy<T, K>(records: T[], keyOf: (record: T) => K) {
  const groups = new Map<K, T[]>()
  for (const record of records) {
    const key = keyOf(record)
    groups.set(key, [...(groups.get(key) ?? []), record])
  }
  return [...groups]
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    HospitalNavigationService: HospitalNavigationService
  }
}

VumoModule()
  .group('vumo.helvaran.hospitalNavigation.service')
  .type('service')
  .name('HospitalNavigationService')
  .params(['HttpServiceBus', 'VumoMessageService'])
  .action((...services) => new HospitalNavigationService(...services))
  .build()
