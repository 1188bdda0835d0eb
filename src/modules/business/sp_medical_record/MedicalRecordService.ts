/*
 * Turns requests about visits, ratings and rankings into calls of one server address, told apart
 * by op. All but the two POSTs go through ask, which adds the shared parameters; askQuietly builds
 * on it and reports refusals itself, so its callers hear of data alone. A doctor's codes are
 * trimmed when a visit is loaded and later identify that doctor, through keyOf, for the average,
 * the list of ratings and the saving.
 */
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { ServerResult } from '@/app/HttpServiceBusService'
import { isCode } from '@/common/flags'
import type { PageAnswer } from '@/common/PagedRows'
import type { Code } from '@/common/records'
import { textsOf } from '@/common/text'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** A clinic visit or a stay. */
export interface MedicalRecordItem {
  hospitalId?: Code
  hospitalName?: string
  deptName?: string
  serialNo?: Code
  type?: Code
  visitDate?: string
}

/** A doctor whom the patient saw then. */
export interface MedicalContent {
  /**
   * Ties a rating to this visit: querySuggest asks by it alone, and saveSuggestData sends it
   * beside the doctor's key.
   */
  recordId?: Code
  /** 1: the patient has rated this doctor for this visit. */
  isEvaluated?: Code
  deptCode?: string
  deptName?: string
  doctorCode?: string
  doctorName?: string
  doctorImage?: string | null
  /** The doctor's title. */
  gradeCode?: Code
  gradeName?: string
  SUGGEST_FLAG?: Code
}

export interface Evaluation {
  patientName?: string
  scoreValue?: Code
  suggestValue?: string | null
  /** Stands in for a comment that was not written. */
  suggest?: string | null
  suggestDate?: string
}

/**
 * An empty comment means that none was written; saveSuggestData then sends a fixed text under
 * another name.
 */
export interface EvaluationSubmission {
  scoreValue: number
  dissatisfactionReasons: string
  comment: string
}

/** How the hospitals reach a patient beside the account. */
export interface SatInfo {
  TREATMENT_CARD_NO?: string
  PHONE_NUMBER?: string
  OFTEN_NAME?: string
}

/** By whom visits are looked up: the message of a text message, or a patient and the days from one to another. */
interface QuickEntry {
  messageId: Code
  phoneNumber: string
}

export interface RankedHospital {
  hospitalName?: string
  avgScore?: Code
}
export interface RankedDoctor extends RankedHospital {
  doctorName?: string
  deptName?: string
  gradeName?: string
  doctorImage?: string | null
}

type OnReply<T, More extends object = object> = (reply: ServerResult<T | null> & More) => void
const ACTION = '/satisfaction/action/VNSatisfactionActionC.jspx'
export const EVALUATIONS_PER_PAGE = 6

/**
 * Numbers become text as well: 12 and ' 12 ' both give '12'. Null and undefined give undefined.
 */
const trim = (value?: Code) => value?.toString().trim()
const trimmed = (doctor: MedicalContent): MedicalContent => {
  const { deptCode, deptName, doctorCode, doctorName, gradeCode, gradeName } = doctor
  // These six are laid over a copy of the doctor; recordId, isEvaluated and the rest stay as they
  // came.
  const texts = { deptCode, deptName, doctorCode, doctorName, gradeCode, gradeName }
  return { ...doctor, ...Object.fromEntries(Object.entries(texts).map(([name, text]) => [name, trim(text)])) }
}
/**
 * Average, list and saving must name the doctor alike, or a saved rating would be looked for under
 * another key. The grade belongs to the key; the names are not sent.
 */
const keyOf = ({ hospitalId }: MedicalRecordItem, { deptCode, doctorCode, gradeCode }: MedicalContent) => ({
  hospitalId,
  deptCode,
  doctorCode,
  gradeCode,
})

/** What patients say of each doctor of a visit; nobody has to be logged in for the visits of a text message. */
export class MedicalRecordService {
  constructor(
    private readonly http: HttpServiceBus,
    private readonly caches: CacheServiceBus,
    private readonly message: VumoMessageService,
  ) {}

  loadData(
    person: { patientName?: string; idNo?: string; phoneNumber?: string },
    days: { startTime: string; endTime: string },
    onReply: OnReply<MedicalRecordItem[], SatInfo>,
    onError?: () => void,
  ) {
    // The card and number come beside data in the reply, not inside it, hence the second type
    // argument of OnReply.
    this.ask('queryMedicalRecord', { ...person, ...days, isQueryExtendInfo: '1' }, onReply, onError)
  }
  quickSugCodeAuth(
    phoneNumber: string,
    checkCode: string,
    onReply: OnReply<{ messageId: Code; phoneNo: string }>,
  ) {
    this.ask('quickSugCodeAuth', { phoneNumber, checkCode }, onReply)
  }
  quickSugSearchRecord(entry: QuickEntry, onReply: OnReply<MedicalRecordItem[]>, onError?: () => void) {
    const { messageId, phoneNumber } = entry
    this.ask('quickSugSearchRecord', { messageId, phoneNumber }, onReply, onError)
  }
  loadClinicHosRecord(
    { hospitalId, serialNo, type }: MedicalRecordItem,
    onReply: OnReply<MedicalContent[]>,
    onError?: () => void,
  ) {
    // Missing data becomes null and not an empty list, so the caller can tell "nothing came" from
    // "no doctors".
    this.ask<MedicalContent[]>(
      'quickSugSearchRecordDetail',
      { hospitalId, serialNo, type },
      (reply) => onReply({ ...reply, data: reply.data?.map(trimmed) ?? null }),
      onError,
    )
  }

  querySuggest({ recordId }: MedicalContent, onReply: OnReply<Evaluation>, onError: () => void) {
    // The server's own message gives way to the general text, on success too. Unlike askQuietly
    // this shows nothing itself: the caller gets the reply and decides.
    const show: OnReply<Evaluation> = (reply) => onReply({ ...reply, message: this.failed })
    this.ask('quickSugGetMedicalRecordSuggest', { recordId }, show, onError)
  }
  queryDoctorAvgScore(
    visit: MedicalRecordItem,
    doctor: MedicalContent,
    onDone: (data: { avgScore?: Code }) => void,
  ) {
    this.askQuietly('quickSugGetDoctorAvgScoreRecord', keyOf(visit, doctor), onDone)
  }
  queryDisSatReasonList(scoreValue: number, onDone: (reasons: { reasonName?: string }[]) => void) {
    this.askQuietly('getWebDisSatReasons', { scoreValue }, onDone)
  }
  queryAllSuggest(
    visit: MedicalRecordItem,
    doctor: MedicalContent,
    page: number,
    answer: PageAnswer<Evaluation>,
    onTotal: (total: number) => void,
  ) {
    this.ask<{ datas?: Evaluation[]; total?: Code }>(
      'quickSugGetAllMedicalRecordSuggest',
      { ...keyOf(visit, doctor), page, rows: EVALUATIONS_PER_PAGE },
      ({ success, data }) => {
        // A refusal carries a text to show, while a request without an answer goes to answer.fail.
        if (!success) return answer.refuse(this.failed)
        // The total is told before the rows are handed over. '13' arrives as 13; a total that is
        // missing, zero or no number is not told at all.
        if (Number(data?.total)) onTotal(Number(data!.total))
        answer.rows(data?.datas)
      },
      answer.fail,
    )
  }
  loadSatHosList(number: number, onDone: (hospitals: RankedHospital[]) => void) {
    this.askQuietly('getSatHosRankInfo', { number }, onDone)
  }
  loadSatDocList(number: number, onDone: (doctors: RankedDoctor[]) => void) {
    this.askQuietly('getSatDocRankInfo', { number }, onDone)
  }

  /**
   * The caller must tell a reply from null: null leaves open whether the rating was stored, so it
   * has to be looked up before anything is sent again.
   */
  saveSuggestData(
    visit: MedicalRecordItem,
    doctor: MedicalContent,
    treatmentType: Code | undefined,
    { comment, ...given }: EvaluationSubmission,
    /** Gets null when no answer came. */
    onAnswer: (reply: ServerResult | null) => void,
  ) {
    // Decides nothing but sourceFlag: '2' when the cached value is 1, else '1'.
    const isFromMessage = this.caches.getMemoryCache().get(CACHE_CONSTANTS.MEMORY_CACHE.WX_OPEN_PATIENT)
    // Sent as suggest when the comment is empty. A written comment goes out as suggestValue
    // instead, so a request carries one of the two, not both.
    const noComment = textsOf('sp_evaluate')('noComment', '暂无文字评价内容！')
    this.http.connect({
      url: ACTION,
      type: 'POST',
      params: {
        op: 'quickSugSaveMedicalRecordSuggest',
        ...keyOf(visit, doctor),
        recordId: doctor.recordId,
        treatmentType,
        sourceFlag: isCode(isFromMessage, 1) ? '2' : '1',
        ...given,
        ...(comment ? { suggestValue: comment } : { suggest: noComment }),
      },
      onSuccess: onAnswer,
      onError: () => onAnswer(null),
    })
  }
  /**
   * A missing card or number is sent as an empty text instead of being left out. OFTEN_NAME is not
   * sent, even when the caller's object holds it.
   */
  addOrEditExtendPatientInfo({ TREATMENT_CARD_NO = '', PHONE_NUMBER = '' }: SatInfo, onSaved: () => void) {
    this.http.connect({
      url: ACTION,
      type: 'POST',
      params: { op: 'addOrEditExtendPatientInfo', TREATMENT_CARD_NO, PHONE_NUMBER, FLAG: 'cloud' },
      refusal: 'TOAST',
      onSuccess: onSaved,
    })
  }

  /**
   * A getter, so the text is looked up at each use and not once when the service is built.
   */
  get failed() {
    return textsOf('sp_medical_record')('failed', '查询失败，请稍后重试！')
  }

  private ask<T, More extends object = object>(
    op: string,
    params: object,
    onReply: OnReply<T, More>,
    onError?: () => void,
  ) {
    // FLAG stands after the caller's parameters and cannot be replaced by them; an op among them
    // would replace the first one. Refused replies reach onSuccess as well, so callers have to
    // look at success.
    this.http.connect<T | null, More>({
      url: ACTION,
      params: { op, ...params, FLAG: 'cloud' },
      onSuccess: onReply,
      onError,
    })
  }
  /** For what a screen can do without. */
  private askQuietly<T>(op: string, params: object, onDone: (data: T) => void) {
    // A refusal shows a toast and onDone stays silent; success without data does neither. An empty
    // list counts as data and does reach onDone.
    this.ask<T>(op, params, ({ success, data }) => {
      if (!success)
        this.message.broadcast({ content: textsOf('sp_evaluate')('failed', '查询失败,请稍后重试！') })
      else if (data) onDone(data)
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    MedicalRecordService: MedicalRecordService
  }
}

VumoModule()
  .group('vumo.helvaran.center.medicalRecord.service')
  .type('service')
  .name('MedicalRecordService')
  .params(['HttpServiceBus', 'CacheServiceBus', 'VumoMessageService'])
  .action((...services) => new MedicalRecordService(...services))
  .build()
