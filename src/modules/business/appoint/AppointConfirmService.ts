import type { ConnectOptions } from '@/app/HttpServiceBus'
import type { Code } from '@/common/records'
import type { Consultation } from '@/modules/business/appointment/booking'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { BookingConfirmService, type BookingSubmission, type OnBooked } from './BookingConfirmService'

export interface AppointSubmission extends BookingSubmission {
  PHONE?: string
  PSWD?: string
  APPOINT_SOURCE?: Code
  /** "0" self-pay, "1" medical insurance, empty when it was not asked. */
  IS_MEDICAL_TYPE?: '' | '0' | '1'
  /** What the patient proved the card with; the password encrypted. */
  MEDICAL_CARD_ID?: string
  MEDICAL_CARD_PWD?: string
}

/** Appointments for a later day. */
export class AppointConfirmService extends BookingConfirmService {
  protected readonly isAppoint = 0
  protected readonly endpoint = { url: 'appoint/action/AppointActionC.jspx', prefix: 'recordAppoint' }

  /** Nothing is paid in the app. */
  confirmAppointNopay(submission: AppointSubmission, on: OnBooked, consultation?: Consultation) {
    const { REG_ID, consultationFlag = '', consultPatientKeyId = '', reservationId = '' } = consultation ?? {}
    const visit = { OLD_REG_ID: REG_ID, consultationFlag, consultPatientKeyId, reservationId }
    this.book('sendAppointInfoActionC', { ...submission, ...visit }, on)
  }

  /** Holds the number and opens an order for it. */
  confirmAppointPay(submission: AppointSubmission, on: OnBooked) {
    this.book('getAppointPayOrderNo', submission, on)
  }

  /** Before an order is opened: whether the patient may. `hid` only for an agreed number. */
  checkToBePaidOrder(
    hid: string,
    on: Pick<ConnectOptions, 'onSuccess' | 'onRefused' | 'onError' | 'onSettled'>,
  ) {
    this.http.connect({
      url: this.endpoint.url,
      params: { op: 'checkToBePaidOrder', hid },
      refusal: 'TOAST',
      ...on,
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    AppointConfirmService: AppointConfirmService
  }
}

VumoModule()
  .group('vumo.helvaran.appoint.appoint_appointConfirm.service')
  .type('service')
  .name('AppointConfirmService')
  .params(['HttpServiceBus'])
  .action((...services) => new AppointConfirmService(...services))
  .build()
