/*
 * Asks the server for a patient's consultations: the two lists, the details of one and the
 * pictures that belong to it. All requests go to `NOTES` and are told apart by `op`; `list` and
 * `detail` hold what the two kinds have in common. Lists answer through a `PageAnswer`, details
 * through callbacks and `loadMaterial` through a promise.
 */
import { HttpServiceBus, isYes } from '@/app/HttpServiceBus'
import type { OnReply } from '@/common/LoadedRecord'
import type { PageAnswer } from '@/common/PagedRows'
import type { Code } from '@/common/records'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { type ConsultationNoteRecord, type MaterialFile, type NoteRecord, ownFiles } from './notes'

export const NOTES = 'consultation/action/ConsultationRecordActionC.jspx'
/** More than anybody has; there is no second page. */
const MOST = 100

/**
 * Extends the record of the lists, so that a row can be handed to the report page when it brings
 * its `report` along.
 */
export interface ConsultationNoteDetail extends ConsultationNoteRecord {
  endDate?: number
  patientIdCardNo?: string
  patientAge?: Code
  diseaseDescription?: string
  /** What was found before. */
  purpose?: string
  fileList?: MaterialFile[]
  /**
   * Null or missing where there is no report; the list then opens the consultation instead.
   */
  report?: {
    opinion?: string
    startTime?: number
    patientPhone?: string
    patientParameter?: string
    consultCode?: string
    purpose?: string
    medicalHistory?: string
  } | null
}
export interface PathologyNoteDetail {
  subTime?: number
  sex?: string
  age?: Code
  inspectionHospital?: string
  pathologyTypeName?: string
  samplingSite?: string
  patientName?: string
  idNo?: string
  clinicalData?: string
  generalView?: string
  mirrorDescription?: string
  diagnosticOpinion?: string
}

/** Consultations that doctors hold about a patient. */
export class ConsulationNoteService {
  /** The tab that was used last. */
  lastKind?: 'MDT' | 'RPP'

  constructor(private readonly http: HttpServiceBus) {}

  getMdtList(idNo: string | undefined, answer: PageAnswer<NoteRecord>) {
    this.list('getAllConsultationRecordsActionC', idNo, answer)
  }
  getRppList(idNo: string | undefined, answer: PageAnswer<NoteRecord>) {
    this.list('getPathologyConsultationRecordsActionC', idNo, answer)
  }
  private list(op: string, idCardNo: string | undefined, answer: PageAnswer<NoteRecord>) {
    // Without an identity number there is nobody to ask about: the list is empty, which is not a
    // failure, and no request is made.
    if (!idCardNo) return answer.rows([], true)
    this.http.connect<NoteRecord[] | null>({
      url: NOTES,
      type: 'GET',
      params: { op, idCardNo, currentPage: 0, pageSize: MOST },
      showLoading: false,
      refusal: 'NOTHING',
      // `data` may be null and is passed on as it is. `true` ends the paging, since one request
      // asks for up to `MOST` rows.
      onSuccess: ({ data }) => answer.rows(data, true),
      // The server's message goes to the list itself, apart from a request that failed, which ends
      // in `answer.fail`.
      onRefused: ({ message }) => answer.refuse(message),
      onError: answer.fail,
    })
  }

  getMDTDetailList(
    reservationId: Code | undefined,
    onReply: OnReply<ConsultationNoteDetail>,
    onError: () => void,
  ) {
    this.detail('getConsultationRecordDetailActionC', { reservationId }, onReply, onError)
  }
  getRPPDetailList(
    consultPatientKeyId: Code | undefined,
    onReply: OnReply<PathologyNoteDetail>,
    onError: () => void,
  ) {
    this.detail('getPathologyConsultationRecordDetailActionC', { consultPatientKeyId }, onReply, onError)
  }
  /** The patient's own pictures; nothing when nobody can say. */
  async loadMaterial(reservationId: Code | undefined) {
    const reply = await this.http.request<ConsultationNoteDetail | null>({
      url: NOTES,
      type: 'GET',
      params: { op: 'getConsultationRecordDetailActionC', reservationId },
      refusal: 'NOTHING',
    })
    // Undefined says that the pictures are not known, whereas an empty list says that there are
    // none of the patient's own. Callers have to keep the two apart.
    return isYes(reply) && reply.data ? ownFiles(reply.data.fileList) : undefined
  }
  /**
   * The key in `id` becomes the name of the parameter. `T` is what the caller expects and is not
   * checked; a reply without data reaches `onReply` as it is, and the detail page turns it into a
   * failure.
   */
  private detail<T>(op: string, id: object, onReply: OnReply<T>, onError: () => void) {
    this.http.connect<T | null>({
      url: NOTES,
      type: 'GET',
      params: { op, ...id },
      showLoading: false,
      onSuccess: onReply,
      onError,
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    ConsulationNoteService: ConsulationNoteService
  }
}

VumoModule()
  .group('vumo.helvaran.consulationnote.service')
  .type('service')
  .name('ConsulationNoteService')
  .params(['HttpServiceBus'])
  .action((http) => new ConsulationNoteService(http))
  .build()
