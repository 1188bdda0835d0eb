import { HttpServiceBus } from '@/app/HttpServiceBus'
import { Current } from '@/common/Current'
import type { OnReply } from '@/common/LoadedRecord'
import type { KeepsPerson } from '@/common/person'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { noNumbers, type VisitNumbers, type VisitTreeRecord } from './visits'

export const VISITS = 'multibusiness/action/VisitTreeAcionC.jspx'

interface Timeline {
  cloudData?: VisitTreeRecord[] | null
}

/** The history of a patient, as the cloud has gathered it from all hospitals. */
export class ZeredeService extends Live implements KeepsPerson {
  private tip = { digits: '', isOwn: () => false }
  /** Numbers were entered: the hospital's own records are fetched with the next look at the history. */
  isFromChangeSetting = false
  /** When they were fetched last, "14时05分". */
  dateTime = ''

  constructor(
    private readonly http: HttpServiceBus,
    private readonly current: Current,
  ) {
    super()
  }

  /** What the last answer says of the numbers that the current hospital wants of the patient. */
  get isShowTipType() {
    return this.tip.isOwn() ? this.tip.digits : ''
  }

  forgetPerson() {
    this.tip = { digits: '', isOwn: () => false }
    this.dateTime = ''
    this.isFromChangeSetting = false
  }

  queryAppointmentData(onReply: OnReply<VisitTreeRecord[]>, onError: () => void) {
    this.ask('getVisitTreeFromCloud', {}, onReply, onError)
  }
  /** Has the current hospital's own records brought in first. */
  queryNewAppointmentData(
    {
      PATIENT_CARD_NO: CARD_NO,
      HOSPITAL_CARD_NO: HOSPI_NO,
      BILL_CARD_NO: INVOICE_NO,
    }: VisitNumbers = noNumbers(),
    onReply: OnReply<VisitTreeRecord[]>,
    onError: () => void,
  ) {
    this.ask('synchTerminalDataToCloud', { CARD_NO, HOSPI_NO, INVOICE_NO }, onReply, onError)
  }

  deleteRecord(record: VisitTreeRecord, onDone: () => void) {
    const { REG_ID, TYPE, REPORT_FLAG, PATIENT_ID, UNION_ID } = record
    this.http.connect({
      url: VISITS,
      params: { op: 'deleteRecord', REG_ID, TYPE, REPORT_FLAG, PATIENT_ID, UNION_ID },
      refusal: 'TOAST',
      onSuccess: onDone,
    })
  }

  private ask(op: string, numbers: object, onReply: OnReply<VisitTreeRecord[]>, onError: () => void) {
    const { user, patient, hospital } = this.current
    const whose = { USER_ID: user.USER_ID, USER_VS_ID: patient.USER_VS_ID, HOSPITAL_ID: hospital.id }
    const isOwn = this.current.mark('user', 'patient', 'hospital')
    this.http.connect<Timeline | null>({
      url: VISITS,
      params: { op, ...whose, ...numbers },
      showLoading: false,
      onSuccess: ({ success, message, data, resultCode }) => {
        if (success && isOwn()) this.tip = { digits: resultCode ?? '', isOwn }
        onReply({ success, message, data: data?.cloudData })
      },
      onError,
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    ZeredeService: ZeredeService
  }
}

VumoModule()
  .group('vumo.helvaran.zerede.service')
  .type('service')
  .name('ZeredeService')
  .params(['HttpServiceBus', 'Current'])
  .action((...services) => new ZeredeService(...services))
  .build()
