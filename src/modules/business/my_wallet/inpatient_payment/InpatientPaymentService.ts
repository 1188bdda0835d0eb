/*
 * Asks the server which inpatient pages a hospital offers, opens the fitting one, and fetches the
 * fees that those pages show. The requests share two addresses and are told apart by their op
 * parameter. Replies go back through callbacks, some of them reshaped first, so that a controller
 * can hand its LoadedRecord callbacks straight in. The patient and the launch data are read from
 * Current when a request is made, not when the service is built.
 */
import { HttpServiceBus } from '@/app/HttpServiceBus'
import { Current } from '@/common/Current'
import { isCode } from '@/common/flags'
import type { OnReply } from '@/common/LoadedRecord'
import type { Router } from '@/screen_framework/router'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { NoticeRecordService } from '../../messagecenter/NoticeRecordService'
import type { FeeDay, FeeItem, InpatientPermission, Stay, StayReply } from './stays'

export const FEES = 'inHospitalPat/action/InHosPatientFeeActionC.jspx'
export const HISTORY = 'inHospitalPat/action/InHospitalPatientHistoryFeeActionC.jspx'

/** The way to the fees of a stay, and the fees themselves. */
export class InpatientPaymentService {
  constructor(
    private readonly http: HttpServiceBus,
    private readonly message: VumoMessageService,
    private readonly router: Router,
    private readonly current: Current,
    private readonly notices: NoticeRecordService,
  ) {}

  /** Opens the page that suits the hospital; none when it has none. */
  loadPermission() {
    // No onError is given here, so when the request fails or is refused no page opens and the user
    // stays where they are.
    this.queryPermission((permissionData) => this.open(permissionData))
  }
  queryPermission(onPermission: (permission: InpatientPermission) => void, onError?: () => void) {
    this.http.connect<InpatientPermission>({
      url: FEES,
      params: { op: 'getHospitalFeePermission' },
      refusal: 'TOAST',
      onSuccess: ({ data }) => onPermission(data),
      onRefused: onError,
      onError,
    })
  }

  private open(permissionData: InpatientPermission) {
    const { router } = this
    // Anything but 1 means that an input screen exists, a missing value included.
    const hasInputView = !isCode(permissionData.SHOW_INPUT_VIEW, 1)
    const { msgSourceFlag } = this.current.launch
    // The order decides when a hospital offers several things: the fees of the present stay come
    // before deposits, and deposits before earlier stays.
    if (isCode(permissionData.INHOSPITAL_PERMISSION, 1)) {
      // The number is asked for first when the hospital has an input screen and finds stays by
      // number, for example SHOW_INPUT_VIEW 0 with INHOSPITA_QUERYTYPE 1. With msgSourceFlag the
      // fee page opens directly, since loadRecordData then takes the number from the launch data.
      const needsNumber = hasInputView && isCode(permissionData.INHOSPITA_QUERYTYPE, 1) && !msgSourceFlag
      router.go(needsNumber ? 'inpatient_payment_query' : 'inpatient_payment_record', { permissionData })
    } else if (isCode(permissionData.PRECHARGE_PERMISSION, 1)) {
      const deposits = depositsOf(permissionData)
      router.go(hasInputView ? 'perpaid' : 'perpaid_pay_info', { permissionData: deposits })
    } else if (permissionData.INHOSPITALHISTORY_PERMISSION) {
      router.go('inpatient_paid_record', { permissionData })
    } else this.message.refused({ message: '本院暂未开通住院费用查询' })
  }

  /** The current patient's stay; with a number, the one that has it. */
  loadRecordData(hospitalCode: string | undefined, onReply: OnReply<StayReply>, onError: () => void) {
    // A number passed in wins over the one from the launch data, which counts just when
    // msgSourceFlag is set. INPUT_FLAG "1" goes along with a passed number and not with one from
    // the launch.
    const { msgSourceFlag, inpNo } = this.current.launch
    this.http.connect<StayReply>({
      url: FEES,
      params: {
        op: 'queryInHospitalPatInfoNew',
        INP_NO: hospitalCode ?? (msgSourceFlag ? inpNo : undefined),
        PATIENT_NAME: this.current.patient.OFTEN_NAME,
        INPUT_FLAG: hospitalCode ? '1' : undefined,
      },
      timeout: 60_000,
      showLoading: false,
      onSuccess: onReply,
      onError,
    })
  }

  /** What a day has cost, item by item. */
  queryInHospitalDetail(day: FeeDay, onReply: OnReply<FeeItem[]>, onError: () => void) {
    // The day carries its own hospital, which is sent as hospitalID, so the items are asked for
    // where the fees arose and not by the hospital now chosen.
    const { VISIT_ID, BILLING_DATE_TIME, PATIENT_ID, INP_NO, HOSPITAL_ID: hospitalID } = day
    this.http.connect<{ rows?: FeeItem[] } | null>({
      url: FEES,
      params: {
        op: 'queryInHospitalDetail',
        ...{ VISIT_ID, BILLING_DATE_TIME, PATIENT_ID, INP_NO, hospitalID },
      },
      showLoading: false,
      onSuccess: ({ success, message, data }) => onReply({ success, message, data: data?.rows }),
      onError,
    })
  }

  /** The stay that a notice is about; without its parameters the patient's present one, wherever it is. */
  loadZeredePayData(
    URL_DATA: Record<string, unknown> | undefined,
    onReply: OnReply<{ stay: Stay; showsBalance: boolean }>,
    onError: () => void,
  ) {
    this.http.connect<{ total?: number; rows?: Stay[]; IS_SHOW_BALANCE?: unknown } | null>({
      url: HISTORY,
      params: {
        op: 'queryInHospitalFromCloud',
        URL_DATA: URL_DATA && JSON.stringify(URL_DATA),
        IS_ENVELOPE_CALL: URL_DATA && 1,
      },
      showLoading: false,
      onSuccess: ({ success, message, data }) => {
        // Just the first row is used; a reply with null data or no rows leaves stay undefined.
        const [stay] = data?.rows ?? []
        const showsBalance = isCode(data?.IS_SHOW_BALANCE, 1)
        // Success without a stay is passed on as a failure: success true with rows [] becomes
        // success false and data undefined, so callers need not check for an empty list.
        onReply({ success: success && !!stay, message, data: stay && { stay, showsBalance } })
      },
      onError,
    })
  }
  /** What the message with this id is about; nothing when there is no such message any more. */
  loadData(
    messageId: string,
    onParameters: (parameters?: Record<string, unknown>) => void,
    onError: () => void,
  ) {
    // An empty message and a refused one differ for loadZeredePayData: {} is sent as the text "{}"
    // with IS_ENVELOPE_CALL 1, while undefined sends neither parameter and so asks for the
    // patient's present stay.
    this.notices.loadData<Record<string, unknown>>(
      messageId,
      ({ success, data }) => onParameters(success ? (data ?? {}) : undefined),
      onError,
    )
  }
}

/** How a hospital takes deposits, as its fee pages know it. */
export const depositsOf = (permission: InpatientPermission) => ({
  PERMISSION: 1,
  QUERY_TYPE: permission.PRECHARGE_QUERYTYPE,
  PERMISSION_TIP: permission.PREFEE_PERMISSION_TIP,
  BOTTOM_TIP: permission.BOTTOM_TIP,
  HOSPITAL_TIP: permission.HOSPITAL_TIP,
  INHOSPITALHISTORY_PERMISSION: permission.INHOSPITALHISTORY_PERMISSION,
})

declare module '@/screen_framework/injector' {
  interface Injectables {
    InpatientPaymentService: InpatientPaymentService
  }
}

VumoModule()
  .group('vumo.helvaran.myWallet.inpatientPayment.service')
  .type('service')
  .name('InpatientPaymentService')
  .params(['HttpServiceBus', 'VumoMessageService', 'Router', 'Current', 'NoticeRecordService'])
  .action((...services) => new InpatientPaymentService(...services))
  .build()
