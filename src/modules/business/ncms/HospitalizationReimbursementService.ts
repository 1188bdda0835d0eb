/*
 * Turns a reimbursement query into a request for hospital stays, whose rows come back as a list.
 */
import type { OnReply } from '@/common/LoadedRecord'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { NcmsService } from './NcmsService'
import type { Reimbursement, ReimbursementQuery } from './Reimbursements'

export class HospitalizationReimbursementService extends NcmsService {
  getHospitalReimbursement(
    { code: FAMILY_CODE, year: YEAR, idNo: ID_NO, date: HOSPITALIZED_DATE }: ReimbursementQuery,
    onReply: OnReply<Reimbursement[]>,
    onError: () => void,
  ) {
    // The variable names are the parameter names sent, so renaming one changes the request. A stay
    // on 29 February 2024 gives YEAR '2024' and HOSPITALIZED_DATE '2024-02-29'; without a day the
    // date is ''.
    const params = { FAMILY_CODE, YEAR, ID_NO, HOSPITALIZED_DATE }
    this.askRows('getHospitalReimbursement', params, onReply, onError)
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    HospitalizationReimbursementService: HospitalizationReimbursementService
  }
}

VumoModule()
  .group('vumo.helvaran.ncms.hospitalization_reimbursement.service')
  .type('service')
  .name('HospitalizationReimbursementService')
  .params(['HttpServiceBus'])
  .action((http) => new HospitalizationReimbursementService(http))
  .build()
