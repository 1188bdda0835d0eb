/*
 * Sends the three requests about examinations: the hospital's list, the cloud's list by page, and
 * a deletion. The lists hand the whole reply to the caller, who has to look at its success and
 * message.
 */
import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { ServerResult } from '@/app/HttpServiceBusService'
import { Current } from '@/common/Current'
import type { Code } from '@/common/records'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { PhysicalExam } from './physical_exams'

/**
 * One address serves all requests; the op parameter tells them apart.
 */
const EXAMS = 'report/action/PhysicalExamActionC.jspx'
/**
 * The data may be null and its fields may be missing, so callers need defaults.
 */
type Reply = ServerResult<{ total?: Code; rows?: PhysicalExam[] } | null>

/** Reports of physical examinations of the current patient. */
export class MedicalService extends Live {
  constructor(
    private readonly http: HttpServiceBus,
    private readonly current: Current,
  ) {
    super()
  }

  /** Those of the current hospital; an empty number stands for all. */
  loadData(EXAM_ID: string, onReply: (reply: Reply) => void, onError: () => void) {
    this.http.connect<Reply['data']>({
      url: EXAMS,
      params: { op: 'queryPhysicalExamInfo', EXAM_ID },
      showLoading: false,
      onSuccess: onReply,
      onError,
    })
  }

  /** Those of all hospitals, page by page. */
  loadDataFromCloud(page: number, row: number, onReply: (reply: Reply) => void, onError: () => void) {
    // The patient is read when the request is made, so each page is asked for whoever is current
    // then.
    this.http.connect<Reply['data']>({
      url: EXAMS,
      params: { op: 'queryPhysicalExamInCloud', page, row, USER_VS_ID: this.current.patient.USER_VS_ID },
      showLoading: false,
      onSuccess: onReply,
      onError,
    })
  }

  /**
   * The report number travels as PHYSICAL_NO, together with its hospital. onDone is the only
   * callback, so the caller learns of success but not of a failure.
   */
  deletePhysicalRecord({ HOSPITAL_ID, EXAM_REPORT_ID }: PhysicalExam, onDone: () => void) {
    this.http.connect({
      url: EXAMS,
      params: {
        op: 'deletePhysicalExamRecord',
        USER_VS_ID: this.current.patient.USER_VS_ID,
        HOSPITAL_ID,
        PHYSICAL_NO: EXAM_REPORT_ID,
      },
      refusal: 'TOAST',
      onSuccess: onDone,
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    MedicalService: MedicalService
  }
}

// The names in params stand in the order of the constructor's arguments, since they are spread
// into it.
VumoModule()
  .group('vumo.helvaran.medical.service')
  .type('service')
  .name('MedicalService')
  .params(['HttpServiceBus', 'Current'])
  .action((...services) => new MedicalService(...services))
  .build()
