import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import type { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { chooseHospital, type Choosing } from './choosing'
import type { Current } from './Current'
import { LoadedRecord, type OnReply } from './LoadedRecord'
import type { Departments, DeptRecord, HospitalRow } from './records'

type Ask = (hospitalId: string, onReply: OnReply<Departments>, onError: () => void) => void

/** The departments of the current hospital, of which one is chosen; `DepartmentPage` shows them. */
export abstract class DepartmentScreen extends Scope {
  departments: LoadedRecord<Departments> | null = null
  /** The group of departments that is open. */
  dksIndex = 0

  constructor(
    protected readonly router: Router,
    protected readonly current: Current,
    listeners: VumoListenerRegister,
    private readonly ask: Ask,
  ) {
    super()
    listeners.regist({ when: 'BEFORE_ENTER', direction: 'both', action: () => this.enter() })
  }

  abstract selectDept(department: DeptRecord): void

  /** A launch may fix the hospital. */
  get canBeSelect() {
    return !this.current.isHospitalFixed
  }
  changeHospital(choosing: Choosing<HospitalRow> = {}) {
    if (this.canBeSelect) chooseHospital(this.router, this.current, choosing)
  }
  /** Whether who does not know the department can look for it. */
  get hasTriage() {
    return true
  }
  goTriage() {
    this.router.go('triageMain')
  }

  /** The list stays as it was left, unless another hospital has been chosen. */
  private enter() {
    if (this.departments) return this.departments.load()
    this.departments = new LoadedRecord(
      'hospital',
      (onReply, onError) => this.ask(this.current.hospital.id, onReply, onError),
      { onClear: () => (this.dksIndex = 0) },
    )
  }
}
