/*
 * Turns the choices of the screening screen into one request for the patients of the doctor of
 * now. The doctor and the hospital come from DoctorLoginService and the limits for the number of
 * visits from a table. The reply is unwrapped on its way back, so that the list gets plain rows.
 */
import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { OnReply } from '@/common/LoadedRecord'
import type { Code } from '@/common/records'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { DoctorPatient } from '../interaction/DoctorInteractionController'
import { DoctorLoginService } from '../login/DoctorLoginService'

export interface ScreenedPatient extends DoctorPatient {
  /** 2: the doctor has seen them. */
  VISIT_STATUS?: Code
  /**
   * Shown if the filter spans several days; for a single day the screen takes CLINIC_DURATION.
   */
  REG_DATE?: string
  CLINIC_DURATION?: string
  /** Messages that the doctor has not read. */
  READ_NUM?: Code
}

/** How often somebody registered, by the choice on the screen. */
export type VisitCount = 0 | 1 | 2 | 6 | 10
/**
 * First and last number of visits for each choice: 2 stands for 2 to 5. The empty end of 0 sets no
 * upper limit. Through the Record type a new VisitCount does not compile until it has a range
 * here.
 */
const ranges: Record<VisitCount, [begin: number, end: number | '']> = {
  0: [0, ''],
  1: [1, 1],
  2: [2, 5],
  6: [6, 10],
  10: [10, 10],
}

/** The patients who registered with a doctor. */
export class PatientScreeningService {
  constructor(
    private readonly http: HttpServiceBus,
    private readonly doctors: DoctorLoginService,
  ) {}

  /** Dates as "YYYY/MM/DD". */
  loadData(
    filter: { visitStatus: string; visitCount: VisitCount; startDate: string; endDate: string },
    onReply: OnReply<ScreenedPatient[]>,
    onError: () => void,
  ) {
    const { code, hospitalId } = this.doctors.doctor
    const [REG_COUNT_BEGIN, REG_COUNT_END] = ranges[filter.visitCount]
    // Dates change their form on the way out, 2024/02/15 to 2024-02-15; without the g flag only
    // the first slash would be replaced.
    this.http.connect<{ rows?: ScreenedPatient[] } | null>({
      url: 'patientwords/action/PatientWordsActionC.jspx',
      params: {
        op: 'queryTreatMentPatientList',
        HOSPITAL_ID: hospitalId,
        DOCTOR_CODE: code,
        SCREENING_FLAG: '1',
        VISIT_STATUS: filter.visitStatus,
        REG_DATE_BEGIN: filter.startDate.replace(/\//g, '-'),
        REG_DATE_END: filter.endDate.replace(/\//g, '-'),
        REG_COUNT_BEGIN,
        REG_COUNT_END,
      },
      showLoading: false,
      // Without data the rows are undefined, and success and message still reach the list as they
      // came.
      onSuccess: ({ success, message, data }) => onReply({ success, message, data: data?.rows }),
      onError,
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    patientScreeningService: PatientScreeningService
  }
}

VumoModule()
  .group('vumo.helvaran.doctor_role.screening.service')
  .type('service')
  .name('patientScreeningService')
  .params(['HttpServiceBus', 'DoctorLoginService'])
  .action((...services) => new PatientScreeningService(...services))
  .build()
