import { CacheServiceBus } from '@/app/CacheServiceBus'
import { HttpServiceBus } from '@/app/HttpServiceBus'
import { Current } from '@/common/Current'
import type { Code } from '@/common/records'
import { parsed } from '@/common/text'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { readToPay, type ToPay, type ToPayReply } from './bills'
import { type BillNumbers, PAYMENT, ToPayService } from './ToPayService'

/** Which bills are asked for; those of the current hospital and patient unless said otherwise. */
export interface BillQuery {
  HOSPITALID_TREE?: string
  hospitalName?: string
  /** The same hospital, when one of its records has led here: its bookings are not asked for. */
  fromRecordHospitalId?: string
  CLINIC_NO?: string
  PHONE_NUMBER?: string
  /** Numbers that the patient has given. */
  queryObj?: BillNumbers
  /** A QR code has brought the patient. */
  isFromCode?: boolean
  useNewPaymentInterface?: boolean
  /** "1": from the home tab. */
  fromHospitalView?: '1'
  /** 1: from the records of visits. */
  fromMedicalGuide?: 0 | 1
}

interface Texts {
  TIPS?: string
  CONFIG_TIPS?: string
  /** To be shown in place of the list. */
  RETURN_MSG?: string
}

/** The text of a reply that only stands there for a moment. */
const PASSING = '0030108'

/** The bills of hospitals whose patients pay them themselves, and the way to all kinds of bills. */
export class ClinicPaymentReviseService extends ToPayService {
  /** How the hospital explains its numbers. */
  configTips = ''
  tips = ''

  constructor(
    http: HttpServiceBus,
    current: Current,
    caches: CacheServiceBus,
    private readonly message: VumoMessageService,
  ) {
    super(http, current, caches)
  }

  /** Names the page that shows the bills; `flag` 1 stands for the current hospital's grid. */
  isMedicalInsurance(
    flag: Code | undefined,
    onState: (state: 'clinicPayment' | 'clinic_payment_hos' | 'clinic_payment_revise') => void,
  ) {
    const others = Number(flag) === 1 ? 'clinic_payment_hos' : 'clinic_payment_revise'
    this.http.connect({
      url: PAYMENT,
      params: { op: 'getIfMedicalInsurance' },
      onSuccess: ({ success }) => onState(success ? 'clinicPayment' : others),
    })
  }

  /** `text` is what to say when there is nothing to pay; null: the server has refused. */
  loadData(query: BillQuery, onReply: (toPay: ToPay | null, text?: string) => void, onError: () => void) {
    const hospitalID = query.HOSPITALID_TREE || this.current.hospital.id
    const { queryObj } = query
    if (queryObj) this.lastCard.keep(hospitalID, queryObj)
    const last = this.lastCard.at(hospitalID)
    const { patientId, cardNo } = queryObj ?? (last.cardNo ? last : {})
    this.http.connect<ToPayReply | null>({
      url: PAYMENT,
      params: {
        op: query.useNewPaymentInterface ? 'paymentBusinessNew' : 'paymentBusiness',
        USER_VS_ID: this.current.patient.USER_VS_ID,
        HOSPITALID_TREE: query.HOSPITALID_TREE,
        INPUT_PATIENT_ID: patientId,
        CARD_NO: cardNo,
        hospitalID,
        IS_NEED_APPOINT_OR_REGIST: query.fromRecordHospitalId && 'unneed',
        FROM_HOSPITAL_VIEW: query.fromHospitalView,
        FROM_MEDICAL_GUIDE: query.fromMedicalGuide,
        PHONE_NUMBER: query.PHONE_NUMBER,
        CLINIC_NO: queryObj ? queryObj.clinicNumber : query.CLINIC_NO,
      },
      showLoading: false,
      onSuccess: ({ success, message, data, resultCode }) => {
        if (!success) {
          if (resultCode !== PASSING) return onReply(null, message)
          this.message.broadcast({ content: message, duration: 2000 })
          return onError()
        }
        const texts = parsed<Texts>(message)
        if (message) this.tips = texts?.TIPS ?? ''
        if (texts) this.configTips = texts.CONFIG_TIPS ?? ''
        onReply({ ...readToPay(data ?? {}), askedCard: cardNo }, texts?.RETURN_MSG)
      },
      onError,
    })
  }

  /** What is charged on top of these bills, and the key that stands for it. */
  getExtraCharge(
    onReply: (charge: { ADD_INFO?: string; ADD_KEY?: string }) => void,
    REC_MASTER_ID: string,
    hospitalID = this.current.hospital.id,
  ) {
    this.http.connect<{ ADD_INFO?: string; ADD_KEY?: string } | null>({
      url: PAYMENT,
      params: { op: 'queryAddInfo', REC_MASTER_ID, hospitalID },
      refusal: 'TOAST',
      onSuccess: ({ data }) => onReply(data ?? {}),
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    ClinicPaymentReviseService: ClinicPaymentReviseService
  }
}

VumoModule()
  .group('vumo.helvaran.myWallet.clinicPaymentRevise.service')
  .type('service')
  .name('ClinicPaymentReviseService')
  .params(['HttpServiceBus', 'Current', 'CacheServiceBus', 'VumoMessageService'])
  .action((...services) => new ClinicPaymentReviseService(...services))
  .build()
