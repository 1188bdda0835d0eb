import {
  BookingConfirmService,
  type BookingSubmission,
  type OnBooked,
} from '@/modules/business/appoint/BookingConfirmService'
import {
  type OnSlots,
  slotParams,
  type SlotRequest,
} from '@/modules/business/appointment/AppointmentDoctorService'
import type { ClinicDetail } from '@/modules/business/appointment/booking'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** Registrations for today. */
export class RegistConfirmService extends BookingConfirmService {
  protected readonly isAppoint = 1
  protected readonly endpoint = { url: 'register/action/RegisterActionC.jspx', prefix: 'recordRegister' }

  /** What is left of a schedule of today: every reply, a refusal included. */
  queryClinicData(request: SlotRequest, onReply: OnSlots) {
    this.http.connect<ClinicDetail | null>({
      url: this.endpoint.url,
      params: { op: 'getRegClinicDetailActionC', ...slotParams(request) },
      onSuccess: onReply,
    })
  }

  /** The hospital had no numbers to show. */
  registerGetHisFailure() {
    this.http.connect({
      url: this.endpoint.url,
      params: { op: 'recordRegisterGetHisFail' },
      showLoading: false,
    })
  }

  confirmRegist(submission: BookingSubmission, on: OnBooked) {
    this.book('getRegistPayOrderNo', submission, on)
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    RegistConfirmService: RegistConfirmService
  }
}

VumoModule()
  .group('vumo.helvaran.regist.regist_registConfirm.service')
  .type('service')
  .name('RegistConfirmService')
  .params(['HttpServiceBus'])
  .action((...services) => new RegistConfirmService(...services))
  .build()
