/*
 * Shows what was paid back for outpatient visits. Reimbursements builds the query and keeps the
 * records; load here decides whether it is sent at all.
 */
import type { OnReply } from '@/common/LoadedRecord'
import { textsOf } from '@/common/text'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { notFoundText } from './NcmsMainController'
import { OutReimService } from './OutReimService'
import { type Reimbursement, type ReimbursementQuery, Reimbursements } from './Reimbursements'

export class OutReimController extends Reimbursements {
  readonly nothing = textsOf('ncms')('dontCheckYour', '没有查到您的门诊报销信息！')

  constructor(
    private readonly service: OutReimService,
    message: VumoMessageService,
  ) {
    super(message)
    // Starts only after super, since open may run at once and leads to load, which needs the
    // service.
    this.whenKnown((household) => this.open(household))
  }

  protected load(query: ReimbursementQuery, onReply: OnReply<Reimbursement[]>, onError: () => void) {
    // With no ID number the answer is a failure without any request. Being no success, it does not
    // bring up the popup for an empty result.
    if (query.idNo) this.service.loadOutReim(query, onReply, onError)
    else onReply({ success: false, message: notFoundText(), data: null })
  }
}

VumoModule()
  .group('vumo.helvaran.ncms.out_reim.controller')
  .type('controller')
  .name('OutReimController')
  .params(['OutReimService', 'VumoMessageService'])
  .action((...services) => new OutReimController(...services))
  .build()
