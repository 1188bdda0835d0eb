/*
 * Fetches the visits of one patient for the doctor of now. The hospital comes from
 * DoctorLoginService, so callers pass just the patient, the page and what to do with the answer.
 * Requests are cumulative: each starts at the first row again, and the caller has to cut off what
 * it already shows.
 */
import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { ServerResult } from '@/app/HttpServiceBusService'
import type { Code } from '@/common/records'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { ExamRecord, LabRecord } from '../../report/legacy_reports'
import { DoctorLoginService, DOCTORS } from '../login/DoctorLoginService'
import type { DoctorPatient } from './DoctorInteractionController'

/**
 * Each field may be absent, so whoever shows a visit has to fill in the lists first.
 */
export interface VisitRecord {
  VISIT_DATE?: string
  DEPT_NAME?: string
  DOCTOR_NAME?: string
  DIAGNOSIS?: string
  /** Appointments and registrations. */
  REGIST_LIST?: { CLINIC_DATE?: string; CLINIC_DURATION?: string; DEPT_NAME?: string; DOCTOR_NAME?: string }[]
  /** `LABDETAIL` stands between two characters more. */
  LAB_LIST?: LabRecord[]
  EXAM_LIST?: ExamRecord[]
}
interface Visits {
  /**
   * The number of visits altogether, which the caller compares with the rows received to see
   * whether more follow.
   */
  total?: Code
  rows?: VisitRecord[]
}

/** The visits of a doctor's patient. */
export class VisitRecordsService {
  constructor(
    private readonly http: HttpServiceBus,
    private readonly doctors: DoctorLoginService,
  ) {}

  /** The first ten times `page` of them. */
  loadData(
    { PATIENT_ID, USER_VS_ID }: DoctorPatient,
    page: number,
    onReply: (reply: ServerResult<Visits | null>) => void,
    onError: () => void,
  ) {
    // The limit grows instead of the page: for page 3 the request still says start 0 and page 1,
    // with a limit of 30.
    this.http.connect<Visits | null>({
      url: DOCTORS,
      params: {
        op: 'queryTreatmentRecords',
        hospitalId: this.doctors.doctor.hospitalId,
        patientId: PATIENT_ID,
        userVsId: USER_VS_ID,
        ...{ start: 0, page: 1, limit: 10 * page },
      },
      showLoading: false,
      onSuccess: onReply,
      onError,
    })
  }
}

/**
 * Tells the injector's type about the service; the key has to be spelt like the registered name
 * below.
 */
declare module '@/screen_framework/injector' {
  interface Injectables {
    visitRecordsService: VisitRecordsService
  }
}

VumoModule()
  .group('vumo.helvaran.doctor_role.visits.service')
  .type('service')
  .name('visitRecordsService')
  .params(['HttpServiceBus', 'DoctorLoginService'])
  .action((...services) => new VisitRecordsService(...services))
  .build()
