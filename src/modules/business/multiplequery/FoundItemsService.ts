/*
 * Leads from a search hit to the booking pages: a doctor to the doctor's page, a department to its
 * list of doctors, a hospital to its start of booking. Each way first counts the hit, then has
 * `HospitalSwitchService` open the hospital, and changes the screen in the callback it hands over.
 * The navigation must stay in that callback, because the booking pages are meant for the hospital
 * of the hit.
 */
import type { DeptRecord, HospitalRow } from '@/common/records'
import type { Router } from '@/screen_framework/router'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { HospitalSwitchService } from '../hospital/HospitalSwitchService'
import {
  type FoundDept,
  type FoundItem,
  INFO_TYPES,
  MultipleQueryService,
  type SearchRow,
} from './MultipleQueryService'

/** By its id, or by a row that tells where it is. */
type Hospital = string | HospitalRow | undefined

/** Opens what the search has found on the booking pages of its hospital. */
export class FoundItemsService extends Live {
  constructor(
    private readonly router: Router,
    private readonly search: MultipleQueryService,
    private readonly hospitals: HospitalSwitchService,
  ) {
    super()
  }

  /** A doctor or a department. */
  open(row: SearchRow, hospital: Hospital = row.HOSPITAL_ID) {
    // The type may come as number or text, hence `String`. Whatever is not a doctor, a row without
    // a type included, opens as a department.
    if (String(row.INFO_TYPE) === INFO_TYPES.doctor) this.openDoctor(row, hospital)
    else this.openDept(row, hospital, { IS_ONLINE: '0' })
  }

  openDept(dept: FoundDept, hospital: Hospital, more: DeptRecord = {}) {
    this.count(dept)
    const { DEPT_CODE, DEPT_NAME } = dept
    // `more` is spread last, so a caller can add fields such as `IS_ONLINE` or replace the code
    // and name.
    const SELECT_DEPTGROUPDATA = { DEPT_CODE, DEPT_NAME, ...more }
    this.hospitals.openFoundIn(hospital, () => this.router.go('appointment_doctor', { SELECT_DEPTGROUPDATA }))
  }

  openHospital(row: SearchRow, isOnlyForBookings = false) {
    this.count(row)
    const open = () => this.router.go('appointment')
    // Both ways end on the same page; they differ in how the hospital is opened. The casts rely on
    // the caller passing a row that describes a hospital.
    if (isOnlyForBookings) this.hospitals.openBookingIn(row as HospitalRow, open)
    else this.hospitals.openIn(row as HospitalRow, open)
  }

  private openDoctor(row: SearchRow, hospital: Hospital) {
    this.count(row)
    const { DEPT_CODE, DEPT_NAME, DOCTOR_CODE, DOCTOR_TITLE, DOCTOR_DESC, DOCTOR_NAME } = row
    const { HOSPITAL_ID, HOSPITAL_NAME } = row
    // Picks the fields one by one, so the doctor's page gets no search fields such as `INFO_TYPE`
    // or `INFO_MAPPING_ID`.
    const doctorInfo = {
      ...{ DEPT_CODE, DEPT_NAME, DOCTOR_CODE, DOCTOR_TITLE, DOCTOR_DESC, DOCTOR_NAME },
      ...{ HOSPITAL_ID, HOSPITAL_NAME, IS_ONLINE: '0' },
    }
    // The department goes along with the doctor, under the same key that `openDept` uses for the
    // list of doctors.
    const SELECT_DEPTGROUPDATA = { DEPT_CODE, DEPT_NAME, IS_ONLINE: '0' }
    this.hospitals.openFoundIn(hospital, () =>
      this.router.go('doctor_info', { doctorInfo, SELECT_DEPTGROUPDATA }),
    )
  }

  /** A disease's departments were not found by the search itself. */
  private count(item: FoundItem) {
    // Rows built from a disease carry no mapping id; without this check they would be saved as
    // hits too.
    if (item.INFO_MAPPING_ID) this.search.saveSearchHotInfo(item)
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    FoundItemsService: FoundItemsService
  }
}

VumoModule()
  .group('vumo.helvaran.multiplequery.found_items.service')
  .type('service')
  .name('FoundItemsService')
  .params(['Router', 'MultipleQueryService', 'HospitalSwitchService'])
  .action((...services) => new FoundItemsService(...services))
  .build()
