import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { ServerResult } from '@/app/HttpServiceBusService'
import { Current } from '@/common/Current'
import { isCode } from '@/common/flags'
import type { KeepsPerson } from '@/common/person'
import type { Code, CustomPatient } from '@/common/records'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Live } from '@/screen_framework/scope'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { HospitalReports, HospitalReportsQuery } from './hospital_reports'
import type { LabLine } from './lab_lines'
import { isLab, type ReportRecord, type ReportSelection, selectionOf, usableAddress } from './reports'
import type { ReportOffer } from './report_tips'

const EXAMS = 'report/action/ExamActionC.jspx'
export const PAGE_SIZE = 10

export interface ReportOpening {
  /** The report is that of the account and the patient of now. */
  isOwn: () => boolean
  /** Whom it is about, as far as that is known; without it the current patient. */
  patient?: () => Pick<CustomPatient, 'USER_VS_ID' | 'OFTEN_NAME'>
  /** Without it the report cannot be deleted there. */
  onDeleted?: () => void
}

declare module '@/screen_framework/states' {
  interface Opened {
    lab_detail: ReportSelection & ReportOpening
    exam_detail: { examDetailData: ReportRecord } & ReportOpening
  }
}

type AllReports = ServerResult<{ rows?: ReportRecord[] } | null> &
  ReportOffer & { IS_SHOW_REPORT_MESSAGE_CHECK?: Code }

/** A doctor can be asked about the report, in the department that it belongs to. */
export interface ReportConsult {
  IS_OPEN_REPORT_CONSULT?: Code
  SENIOR_ID?: Code
  SENIOR_NAME?: string
}
interface ExamPicture {
  PHOTO_URL?: string
  /** JPEG as base64. */
  EXAM_PICTURE?: string
}
type LabReply = ServerResult<{ total?: Code; rows?: (LabLine & { PHOTO_URL?: string })[] } | null> &
  ReportConsult
type ExamReply = ServerResult<{ rows?: ExamPicture[] } | null> & ReportConsult

interface InpatientNumber {
  INP_NO: string
  USER_VS_ID?: string
}

/** The reports of the current patient, of one hospital or of all. */
export class ReportMultipleService extends Live implements KeepsPerson {
  /** Addresses of pictures that were found once. */
  private readonly pUrl = new Map<string, string>()

  constructor(
    private readonly http: HttpServiceBus,
    private readonly current: Current,
    private readonly router: Router,
    private readonly message: VumoMessageService,
  ) {
    super()
  }

  forgetPerson() {
    this.pUrl.clear()
  }

  /** Shows a report of the current patient. */
  open(report: ReportRecord, onDeleted?: () => void) {
    const isOwn = this.current.mark('user', 'patient')
    if (isLab(report)) this.router.go('lab_detail', { ...selectionOf(report), isOwn, onDeleted })
    else this.router.go('exam_detail', { examDetailData: report, isOwn, onDeleted })
  }

  /** Where the picture of a report is; nothing is kept of a report without an id. */
  pictureOf(kind: 'LAB' | 'EXAM', hospitalId?: Code, patientId?: string, reportId?: Code) {
    const key = reportId ? JSON.stringify([kind, hospitalId, patientId, reportId].map(String)) : ''
    return {
      known: (key && this.pUrl.get(key)) || '',
      keep: (address?: string) => {
        if (key && usableAddress(address)) this.pUrl.set(key, address!)
      },
    }
  }

  /** `isSynced`: the hospital's own system is asked for news first, by `cardNo` if one was typed. */
  loadData(
    page: number,
    {
      IS_TAP_TAB,
      cardNo = '',
      isSynced = false,
    }: { IS_TAP_TAB?: string; cardNo?: string; isSynced?: boolean },
    onReply: (reply: AllReports) => void,
    onError: () => void,
  ) {
    const HOSPITAL_ID = this.current.hospital.id || undefined
    if (isSynced && HOSPITAL_ID) this.getTerminalReport(HOSPITAL_ID, cardNo)
    this.http.connect<{ rows?: ReportRecord[] } | null, ReportOffer>({
      url: EXAMS,
      params: { op: 'getAllReportRecord', HOSPITAL_ID, page, rowLimit: PAGE_SIZE, IS_TAP_TAB },
      showLoading: false,
      onSuccess: onReply,
      onError,
    })
  }
  getTerminalReport(HOSPITAL_ID: string, INPUT_CARD_NO: string) {
    this.http.connect({
      url: EXAMS,
      params: { op: 'getTerminalReport', HOSPITAL_ID, INPUT_CARD_NO },
      showLoading: false,
    })
  }

  loadDataHosp(
    page: number,
    query: HospitalReportsQuery,
    onReply: (reply: ServerResult<HospitalReports | null>) => void,
    onError: () => void,
  ) {
    const { id } = this.current.hospital
    this.http.connect<HospitalReports | null>({
      url: EXAMS,
      params: {
        op: 'queryReportData',
        ...query,
        ...{ hospitalID: id, HOSPITAL_ID: id, start: 0, page, rowLimit: PAGE_SIZE, IS_TAP_TAB: 'HOS' },
      },
      showLoading: false,
      onSuccess: onReply,
      onError,
    })
  }

  queryLabDetail(report: ReportSelection, onReply: (reply: LabReply) => void, onError: () => void) {
    const { LAB_ID, TEST_NO, REPORT_TIME, LAB_SOURCE, PICTURE_STATUS, HOS_ID } = report
    this.http.connect<LabReply['data'], ReportConsult>({
      url: EXAMS,
      params: {
        op: 'getLabDetailRecord',
        EXAM_ID: LAB_ID,
        ...{ TEST_NO, REPORT_TIME, LAB_SOURCE, PICTURE_STATUS },
        HOSPITAL_ID_REPORT: HOS_ID,
      },
      showLoading: false,
      onSuccess: onReply,
      onError,
    })
  }

  queryExamDetail(exam: ReportRecord, onReply: (reply: ExamReply) => void, onError: () => void) {
    const { REPORT_DATE = '', EXAM_CLASS, EXAM_SUB_CLASS, PATIENT_ID, PICTURE_SOURCE } = exam
    this.http.connect<ExamReply['data'], ReportConsult>({
      url: EXAMS,
      params: {
        op: 'queryExamPicture',
        EXAM_DATE_TIME: (REPORT_DATE ?? '').split('.')[0],
        ...{ EXAM_CLASS, EXAM_SUB_CLASS, PATIENT_ID, PICTURE_SOURCE },
        EXAM_PICTURE_SOURCE: exam.EXAM_SOURCE,
        HOSPITAL_ID_REPORT: exam.HOSPITAL_ID,
        EXAM_NO: exam.LAB_TEST_NO ?? '',
      },
      showLoading: false,
      onSuccess: onReply,
      onError,
    })
  }

  /** Asks first. */
  delReportItem(
    { id, kind, patientId, about }: { id?: Code; kind?: string; patientId?: string; about: string },
    onDone: () => void,
  ) {
    const text = textsOf('commonText')
    const refusalText = text('networkErrorMsg', '网络异常，请稍后重试！')
    this.message.confirm({
      title: text('warmTipMsg', '温馨提示'),
      about,
      content: textsOf('lab_detail')('isDelete', '是否确认删除？'),
      okText: text('delete', '删除'),
      isLoss: true,
      onSelect: (isOk) =>
        isOk &&
        this.http.connect({
          url: EXAMS,
          params: { op: 'delReportItem', REPORT_ID: id, REPORT_TYPE: kind, PATIENT_ID: patientId },
          refusal: 'TOAST',
          refusalText,
          onSuccess: onDone,
        }),
    })
  }

  /** The hospital finds the patient's inpatient reports by this number from now on. */
  addHospNo(number: InpatientNumber, onDone: () => void) {
    this.http.connect({
      url: EXAMS,
      params: { op: 'addInpatienNumber', postdata: number, HOSPITAL_ID: this.current.hospital.id },
      refusal: 'TOAST',
      onSuccess: onDone,
    })
  }

  /** Has a code sent to the patient's phone; `data` is the id of the message. */
  getCheckAndCode(onReply: (reply: ServerResult<Code | null>) => void, onError: () => void) {
    this.http.connect<Code | null>({
      url: `/${EXAMS}`,
      params: { op: 'checkPatientInfoAndSendMsg' },
      onSuccess: onReply,
      onError,
    })
  }
  toCommit(MSG_ID: Code, CHECK_CODE: string, onReply: (reply: ServerResult) => void, onError: () => void) {
    this.http.connect({
      url: `/${EXAMS}`,
      params: { op: 'checkMsgAndMsdId', MSG_ID, CHECK_CODE },
      onSuccess: onReply,
      onError,
    })
  }

  goToReport() {
    this.router.go('report_multiple')
  }
}

/** Whether the hospital has opened a way to ask a doctor about the report. */
export const canConsult = ({ IS_OPEN_REPORT_CONSULT }: ReportConsult) => isCode(IS_OPEN_REPORT_CONSULT, 1)

declare module '@/screen_framework/injector' {
  interface Injectables {
    ReportMultipleService: ReportMultipleService
  }
}

VumoModule()
  .group('vumo.helvaran.report.multiple.service')
  .type('service')
  .name('ReportMultipleService')
  .params(['HttpServiceBus', 'Current', 'Router', 'VumoMessageService'])
  .action((...services) => new ReportMultipleService(...services))
  .build()
