/*
 * Shows what was paid back for hospital stays. Choosing a member and date and building the query
 * are inherited from Reimbursements, which calls load here and uses the text for an empty result.
 */
import type { OnReply } from '@/common/LoadedRecord'
import { textsOf } from '@/common/text'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { HospitalizationReimbursementService } from './HospitalizationReimbursementService'
import { notFoundText } from './NcmsMainController'
import { type Reimbursement, type ReimbursementQuery, Reimbursements } from './Reimbursements'

export class HospitalizationReimbursementController extends Reimbursements {
  readonly nothing = textsOf('ncms')('dontCheckYou', '没有查到您的住院报销信息！')

  constructor(
    private readonly service: HospitalizationReimbursementService,
    message: VumoMessageService,
  ) {
    super(message)
    // Has to come after super: the watch can run open at once, and the service is set only when
    // super has returned.
    this.whenKnown((household) => this.open(household))
  }

  protected load(query: ReimbursementQuery, onReply: OnReply<Reimbursement[]>, onError: () => void) {
    // An empty ID number is sent too. The reply's own message gives way to the not-found text.
    this.service.getHospitalReimbursement(
      query,
      (reply) => onReply({ ...reply, message: notFoundText() }),
      onError,
    )
  }
}

VumoModule()
  .group('vumo.helvaran.ncms.hospitalization_reimbursement.controller')
  .type('controller')
  .name('HospitalizationReimbursementController')
  .params(['HospitalizationReimbursementService', 'VumoMessageService'])
  .action((...services) => new HospitalizationReimbursementController(...services))
  .build()
