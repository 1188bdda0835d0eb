/*
 * Asks for what one household paid in one year and returns the rows as a list, empty when the
 * reply has none.
 */
import type { OnReply } from '@/common/LoadedRecord'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { NcmsService } from './NcmsService'

/** What the household paid into the scheme. */
export interface Contribution {
  NAME?: string
  PAYMENT_DATE?: string
  /**
   * Can be text or a number, so convert it before adding: '10' + '20' would give '1020'.
   */
  AMOUNT?: string | number
}

export class PaymentRecordService extends NcmsService {
  /**
   * The year is sent as text, such as '2012'.
   */
  loadPaymentRecord(
    FAMILY_CODE: string,
    YEAR: string,
    onReply: OnReply<Contribution[]>,
    onError: () => void,
  ) {
    this.askRows('getPaymentRecord', { FAMILY_CODE, YEAR }, onReply, onError)
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    PaymentRecordService: PaymentRecordService
  }
}

VumoModule()
  .group('vumo.helvaran.ncms.payment_record.service')
  .type('service')
  .name('PaymentRecordService')
  .params(['HttpServiceBus'])
  .action((http) => new PaymentRecordService(http))
  .build()
