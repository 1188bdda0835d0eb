/*
 * Turns a reimbursement query into a request for outpatient visits and returns the rows as a list.
 */
import type { OnReply } from '@/common/LoadedRecord'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { NcmsService } from './NcmsService'
import type { Reimbursement, ReimbursementQuery } from './Reimbursements'

export class OutReimService extends NcmsService {
  loadOutReim(
    { code: FAMILY_CODE, idNo: ID_NO, year: YEAR, date: CLINIC_DATE }: ReimbursementQuery,
    onReply: OnReply<Reimbursement[]>,
    onError: () => void,
  ) {
    // The day goes out as CLINIC_DATE, here '2024-02-29' for example, and as '' when the whole
    // year is wanted. The keys are the names sent.
    this.askRows('getClinicReimbursement', { FAMILY_CODE, ID_NO, YEAR, CLINIC_DATE }, onReply, onError)
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    OutReimService: OutReimService
  }
}

VumoModule()
  .group('vumo.helvaran.ncms.out_reim.service')
  .type('service')
  .name('OutReimService')
  .params(['HttpServiceBus'])
  .action((http) => new OutReimService(http))
  .build()
