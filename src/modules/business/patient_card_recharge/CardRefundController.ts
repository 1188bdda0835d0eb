import { leaveScreen, onBack } from '@/common/navigation'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { CardRefunds } from './CardRefunds'
import { PatientCardRefundService } from './PatientCardRefundService'

/** What was paid back from the patient's cards. */
export class CardRefundController extends Scope {
  readonly refunds: CardRefunds

  constructor(router: Router, service: PatientCardRefundService, message: VumoMessageService) {
    super()
    this.refunds = new CardRefunds(service, router, message)
    // The arrow leads to the card; the phone's key goes back one screen, as everywhere.
    onBack(
      () => (router.behind === 'patient_card_refund' ? router.back(2) : leaveScreen()),
      () => leaveScreen(),
    )
  }
}

VumoModule()
  .group('vumo.helvaran.card_refund.controller')
  .type('controller')
  .name('CardRefundController')
  .params(['Router', 'PatientCardRefundService', 'VumoMessageService'])
  .action((...services) => new CardRefundController(...services))
  .build()
