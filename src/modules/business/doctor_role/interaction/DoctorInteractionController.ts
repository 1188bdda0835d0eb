import { Current } from '@/common/Current'
import type { Code } from '@/common/records'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** Somebody whom a doctor treats or who follows them. */
export interface DoctorPatient {
  USER_VS_ID?: string
  OFTEN_NAME?: string
  PATIENT_ID?: string
  /** 1 a man. */
  SEX?: Code
  AGE?: Code
  DOCTOR_NAME?: string
  DEPT_CODE?: string
}
interface PatientPage {
  paramData?: DoctorPatient
  /** The doctor has seen what was new on the board, but for so many messages. */
  onRead?: (unread: number) => void
}
declare module '@/screen_framework/states' {
  interface Opened {
    patientInfo: PatientPage
    'patientInfo.doctorMessageBoard': PatientPage
    'patientInfo.visitRecords': PatientPage
  }
}

const PAGES = ['patientInfo.doctorMessageBoard', 'patientInfo.visitRecords'] as const

/** One patient of a doctor: what they have written each other, and the visits. */
export class DoctorInteractionController extends Scope {
  readonly patient: DoctorPatient
  readonly isOwn?: () => boolean
  page: number

  constructor(
    current: Current,
    private readonly router: Router,
  ) {
    super()
    const { paramData } = router.opened('patientInfo')
    this.patient = paramData ?? {}
    if (paramData) this.isOwn = current.mark('user')
    this.page = Math.max(
      0,
      PAGES.findIndex((name) => name === router.name),
    )
  }

  choose(page: number) {
    this.page = page
    this.router.go(PAGES[page])
  }
}

VumoModule()
  .group('vumo.helvaran.doctor_role.interaction.controller')
  .type('controller')
  .name('DoctorInteractionController')
  .params(['Current', 'Router'])
  .action((...services) => new DoctorInteractionController(...services))
  .build()
