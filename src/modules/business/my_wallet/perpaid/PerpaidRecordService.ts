import { HttpServiceBus } from '@/app/HttpServiceBus'
import { Current } from '@/common/Current'
import type { PageAnswer } from '@/common/PagedRows'
import type { Code } from '@/common/records'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { rowsIn } from '../clinic_payment/bills'
import { FEES } from '../inpatient_payment/InpatientPaymentService'
import type { Deposit } from './deposits'

/** What was paid in for a patient's stays. */
export class PerpaidRecordService extends Live {
  constructor(
    private readonly http: HttpServiceBus,
    private readonly current: Current,
  ) {
    super()
  }

  /** Some hospitals send a page, others all up to it: `known` are those that are shown. */
  loadData(PAGE: number, known: Deposit[], answer: PageAnswer<Deposit>, patient = this.current.patient) {
    type Month = { YEAR_OF_DATE?: Code; MONTH_OF_NUMBER?: Code; PAYMENT_INFO?: string }
    const inMonth = ({ YEAR_OF_DATE, MONTH_OF_NUMBER, PAYMENT_INFO }: Month) =>
      rowsIn<Deposit>(PAYMENT_INFO).map((deposit) => ({
        ...deposit,
        month: YEAR_OF_DATE && MONTH_OF_NUMBER ? `${YEAR_OF_DATE}年${Number(MONTH_OF_NUMBER)}月` : undefined,
      }))
    this.http.connect<{ rows?: Month[] } | null>({
      url: FEES,
      params: { op: 'getPreFeeDetail', PAGE, ROWS: 10, USER_VS_ID: patient.USER_VS_ID },
      showLoading: false,
      refusal: 'NOTHING',
      onSuccess: ({ data, message }) => {
        const rows = (data?.rows ?? []).flatMap(inMonth)
        const isNew = ({ PRED_ID }: Deposit) => PAGE === 1 || !known.some((one) => one.PRED_ID === PRED_ID)
        const isAll = message === 'QUERY_ALL'
        // The hospital may know better why there are none.
        if (PAGE === 1 && !rows.length && message && !isAll) answer.refuse(message)
        else answer.rows(rows.filter(isNew), isAll || !rows.some(isNew))
      },
      onRefused: ({ message }) => answer.refuse(message),
      onError: answer.fail,
    })
  }

  deleteRecord(onOk: () => void, UNION_ID?: string) {
    this.http.connect({
      url: FEES,
      params: { op: 'hiddenPreFeeDetailByPrimaryKey', UNION_ID },
      refusal: 'TOAST',
      onSuccess: onOk,
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    PerpaidRecordService: PerpaidRecordService
  }
}

VumoModule()
  .group('vumo.helvaran.myWallet.perpaidRecord.service')
  .type('service')
  .name('PerpaidRecordService')
  .params(['HttpServiceBus', 'Current'])
  .action((...services) => new PerpaidRecordService(...services))
  .build()
