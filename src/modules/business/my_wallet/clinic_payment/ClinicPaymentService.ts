import { parsed } from '@/common/text'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { type ClinicBillGroup, readToPay, type ToPay, type ToPayReply } from './bills'
import type { BillQuery } from './ClinicPaymentReviseService'
import { PAYMENT, ToPayService } from './ToPayService'

/** The bills of hospitals that settle them with the patient's medical insurance. */
export class ClinicPaymentService extends ToPayService {
  tips = ''
  configTips = ''

  /** `text` is what to say in place of the bills; null: the server has refused. */
  loadData(query: BillQuery, onReply: (toPay: ToPay | null, text?: string) => void, onError: () => void) {
    const hospitalID = this.current.hospital.id
    const { queryObj } = query
    // A card is good at its own hospital alone.
    const shownId = query.HOSPITALID_TREE || hospitalID
    if (queryObj) this.lastCard.keep(shownId, { patientId: queryObj.patientId })
    this.http.connect<ToPayReply | null>({
      url: PAYMENT,
      params: {
        op: 'paymentBusiness',
        USER_VS_ID: this.current.patient.USER_VS_ID,
        HOSPITALID_TREE: query.HOSPITALID_TREE,
        INPUT_PATIENT_ID: (queryObj ?? this.lastCard.at(shownId)).patientId,
        hospitalID,
        FROM_HOSPITAL_VIEW: query.fromHospitalView,
        IS_MEDICAL_INSURANCE: '1',
      },
      showLoading: false,
      onSuccess: ({ success, message = '', data }) => {
        if (!success) {
          this.tips = ''
          return onReply(null, message.slice(message.indexOf('|') + 1))
        }
        const texts = parsed<{ TIPS?: string; CONFIG_TIPS?: string; RETURN_MSG?: string }>(message)
        if (message) this.tips = texts?.TIPS ?? ''
        if (texts) this.configTips = texts.CONFIG_TIPS ?? ''
        // What it says then stands in place of the bills.
        onReply(readToPay((!texts?.RETURN_MSG && data) || {}), texts?.RETURN_MSG)
      },
      onError,
    })
  }

  protected totalOf({ TOTAL }: ClinicBillGroup) {
    return TOTAL
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    ClinicPaymentService: ClinicPaymentService
  }
}

VumoModule()
  .group('vumo.helvaran.myWallet.clinicPayment.service')
  .type('service')
  .name('ClinicPaymentService')
  .params(['HttpServiceBus', 'Current', 'CacheServiceBus'])
  .action((...services) => new ClinicPaymentService(...services))
  .build()
