/*
 * Serves a paged list of doctors, narrowed by type and department and sorted, and a search by
 * words. The filter lives in the controller's fields, and the list's loader reads them at each
 * page request, so a field has to change before the list reloads. A search builds its own rows
 * each time and leaves the filtered list as it is.
 */
import { PagedRows } from '@/common/PagedRows'
import type { Code } from '@/common/records'
import { ScrollArea } from '@/common/ScrollArea'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { ConsultDoctorRow } from './consult_doctor'
import { ConsultDoctorListService, type DoctorType, type SortType } from './ConsultDoctorListService'

declare module '@/screen_framework/states' {
  interface Opened {
    consult_doctor_list: {
      /** Absent or empty: the doctors of all hospitals. */
      hospitalId?: string
      defaultDept?: { code: Code; name?: string }
      doctorTypeTmp?: string
    }
    consult_doctor_list_search: { hospital?: string }
  }
}

const types: DoctorType[] = ['ALL', 'CARE', 'CONSULT']

/** The doctors who consult online: a list to narrow and to sort, and a search by words. */
export class ConsultDoctorListController extends Scope {
  readonly doctors = new PagedRows<ConsultDoctorRow>(
    'everybody',
    (page, answer) => {
      // Read at request time, so a further page is asked for with the filter that stands then.
      const { hospitalId, deptCode, doctorType, sortType } = this
      this.service.getDoctorListByFilter({ hospitalId, deptCode, doctorType, sortType }, page, answer)
    },
    { firstPage: 0 },
  )
  doctorType: DoctorType
  deptCode: string
  sortType: SortType = 2

  keyWords = ''
  /** Absent: nothing has been searched for. */
  found: PagedRows<ConsultDoctorRow> | null = null

  private readonly hospitalId?: string
  private readonly area = new ScrollArea(this)

  constructor(
    private readonly router: Router,
    private readonly service: ConsultDoctorListService,
  ) {
    super()
    const { hospitalId, defaultDept, doctorTypeTmp } = router.opened('consult_doctor_list')
    this.hospitalId = hospitalId || undefined
    // Codes are compared as text: a code of 3 becomes '3' and matches the tab in chooseDept, while
    // an absent, empty or 0 code becomes '0', the entry for all departments.
    this.deptCode = String(defaultDept?.code || 0)
    // The value handed over is any string; one that is not in the list falls back to 'ALL'.
    this.doctorType = types.find((type) => type === doctorTypeTmp) ?? 'ALL'
  }

  get deptList() {
    return this.service.deptList
  }

  chooseType(type: DoctorType) {
    if (type !== this.doctorType) this.narrow({ doctorType: type })
  }
  chooseDept(deptCode: string) {
    if (deptCode !== this.deptCode) this.narrow({ deptCode })
  }
  orderBy(sortType: SortType) {
    if (sortType !== this.sortType) this.narrow({ sortType })
  }
  private narrow(choice: Partial<Pick<ConsultDoctorListController, 'doctorType' | 'deptCode' | 'sortType'>>) {
    // Has to come before loadOther, whose request takes the filter from these fields.
    Object.assign(this, choice)
    this.doctors.loadOther()
    this.area.toTop()
  }

  searchDoctor() {
    this.router.go('consult_doctor_list_search', { hospital: this.hospitalId })
  }
  search() {
    const words = this.keyWords.trim()
    // Blank input sends nothing and keeps what was found before.
    if (!words) return
    const { hospital } = this.router.opened('consult_doctor_list_search')
    // The loader holds the trimmed words, so typing on does not alter this search. It ignores the
    // page because the service marks its single answer as the last one.
    this.found = new PagedRows('everybody', (_, answer) =>
      this.service.getDoctorListByKeyWords(words, hospital, answer),
    )
    this.found.load()
    this.area.toTop()
  }
}

VumoModule()
  .group('vumo.helvaran.consultation.consult_doctor_list.controller')
  .type('controller')
  .name('ConsultDoctorListController')
  .params(['Router', 'ConsultDoctorListService'])
  .action((...services) => new ConsultDoctorListController(...services))
  .build()
