import { CacheServiceBus } from '@/app/CacheServiceBus'
import { HttpServiceBus } from '@/app/HttpServiceBus'
import { Current } from '@/common/Current'
import { isCode } from '@/common/flags'
import type { CardInfo, Code } from '@/common/records'
import { parsed } from '@/common/text'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { OfPatient } from '../../payment/after_payment'
import { type BillItem, type PaidRow, rowsIn } from './bills'
import { type BillNumbers, LastCard, PAYMENT } from './ToPayService'

/** How a hospital finds paid bills, and what it lets be seen and paid. */
type PaymentSwitches = Partial<
  Record<'QUERY_PAY_TYPE' | 'PAYMENT_FLAG' | 'PAYMENT_PAYHIS_FLAG' | 'PAY_SUBMIT_FLAG', Code>
>

export interface PaidQuery extends OfPatient {
  /** Absent: the current one. */
  hospitalId?: string
  /** Bills of all hospitals, or of the one that was picked from them. */
  isAllHospital?: boolean
  popupHospitalId?: string
  queryObj?: BillNumbers
  PHONE_NUMBER?: string
  paymentPayhisParms?: PaymentSwitches
  /** A card that is picked on the hospital's own page counts there alone, and only where it finds bills by cards. */
  isOwnPage?: boolean
  /** 1 by time, 2 by hospital. */
  sortRule?: 1 | 2
  /** "1": by way of the home tab. */
  fromHospitalView?: '1'
}

export interface PaidBills {
  rows: PaidRow[]
  /** What to say when there are none. */
  text?: string
  configTips?: string
  cards?: CardInfo[]
  /** The number of the card by which the bills were asked for. */
  askedCard?: string
}

interface Texts {
  RETURN_MSG?: string
  CONFIG_TIPS?: string
}

/** What a patient has paid for outpatient care. */
export class ClinicPaidService extends Live {
  readonly lastCard: LastCard

  constructor(
    private readonly http: HttpServiceBus,
    private readonly current: Current,
    caches: CacheServiceBus,
  ) {
    super()
    this.lastCard = new LastCard(caches, current)
  }

  /** Only a hospital that is open has bills to show; a closed one says so. */
  getHospitalClose(hospitalID: string, onOpen: () => void) {
    this.http.connect({
      url: '/hospitalInform/action/HospitalinforActionC.jspx',
      params: { op: 'queryHospitalParam', hospitalID, paramName: 'showCard' },
      onSuccess: onOpen,
    })
  }

  /** null: the server has refused, with what it says. */
  loadData(query: PaidQuery, onReply: (bills: PaidBills | null, text?: string) => void, onError: () => void) {
    const { queryObj, isAllHospital, popupHospitalId, PHONE_NUMBER, sortRule = 1 } = query
    const hospitalID = query.hospitalId || this.current.hospital.id
    const { QUERY_PAY_TYPE, PAYMENT_PAYHIS_FLAG, PAY_SUBMIT_FLAG } = query.paymentPayhisParms ?? {}
    // A card is good at its own hospital alone.
    const shownId = (isAllHospital && popupHospitalId) || hospitalID
    if (queryObj && !query.isOwnPage) this.lastCard.keep(shownId, queryObj)
    const last = query.patient ? {} : this.lastCard.at(shownId)
    const isWithoutCard = query.isOwnPage && !isCode(QUERY_PAY_TYPE, 1, 2)
    const { patientId, cardNo } = isWithoutCard
      ? { patientId: '', cardNo: '' }
      : (queryObj ?? (last.cardNo ? last : {}))
    const areBothKnown = `${PAYMENT_PAYHIS_FLAG ?? ''}` && `${PAY_SUBMIT_FLAG ?? ''}`
    this.http.connect<{ rows?: PaidRow[] } | null, { CARD_LIST?: string }>({
      url: PAYMENT,
      params: {
        op: 'getPayHis',
        hospitalID,
        HOSPITALID_TREE: isAllHospital ? popupHospitalId : hospitalID,
        INPUT_PATIENT_ID: patientId,
        CARD_NO: cardNo,
        SORT_RULE: sortRule,
        USER_VS_ID: (query.patient ?? this.current.patient).USER_VS_ID,
        QUERY_PAY_TYPE: QUERY_PAY_TYPE || undefined,
        ...(areBothKnown && { PAYMENT_PAYHIS_FLAG, PAY_SUBMIT_FLAG }),
        PHONE_NUMBER,
        FROM_HOSPITAL_VIEW: query.fromHospitalView,
      },
      showLoading: false,
      onSuccess: ({ success, message, data, CARD_LIST }) => {
        if (!success) return onReply(null, message)
        const { RETURN_MSG, CONFIG_TIPS } = parsed<Texts>(message) ?? {}
        onReply({
          rows: (data?.rows ?? []).map((row) => ({
            ...row,
            PAYMENT_INFO: rowsIn<BillItem>(row.PAYMENT_INFO),
          })),
          text: RETURN_MSG,
          configTips: CONFIG_TIPS,
          cards: parsed<{ rows?: CardInfo[] }>(CARD_LIST)?.rows,
          askedCard: cardNo,
        })
      },
      onError,
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    ClinicPaidService: ClinicPaidService
  }
}

VumoModule()
  .group('vumo.helvaran.myWallet.clinicPaid.service')
  .type('service')
  .name('ClinicPaidService')
  .params(['HttpServiceBus', 'Current', 'CacheServiceBus'])
  .action((...services) => new ClinicPaidService(...services))
  .build()
