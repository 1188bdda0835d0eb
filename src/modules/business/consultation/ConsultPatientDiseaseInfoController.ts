/*
 * Loads one consultation by the id it was opened with, so that the illness can be shown beside the
 * talk. The record object handles the loading and its outcome, while isOwn tells whether the
 * screen still belongs to the user who opened it.
 */
import { Current } from '@/common/Current'
import { LoadedRecord } from '@/common/LoadedRecord'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { ConsultOrderDetailService } from './ConsultOrderDetailService'
import type { ConsultOrder, OrderKey } from './consult_order'

declare module '@/screen_framework/states' {
  interface Opened {
    consult_patient_disease_info: OrderKey
  }
}

/** The illness that a talk is about. */
export class ConsultPatientDiseaseInfoController extends Scope {
  readonly record: LoadedRecord<ConsultOrder>
  readonly isOwn: () => boolean

  constructor(router: Router, current: Current, details: ConsultOrderDetailService) {
    super()
    const { consultOrderID } = router.opened('consult_patient_disease_info')
    // Has to be taken while the screen opens, because the later comparison is against the user of
    // this moment.
    const isSameUser = current.mark('user')
    // A function, not a value, so each call checks the present user again. Without an order id it
    // is false for everybody.
    this.isOwn = () => !!consultOrderID && isSameUser()
    // Without an id the loader sends no request and calls neither callback.
    this.record = new LoadedRecord(
      'opened',
      (onReply, onError) => consultOrderID && details.getOrderDetail(consultOrderID, onReply, onError),
    )
  }
}

VumoModule()
  .group('vumo.helvaran.consultation.consult_patient_disease_info.controller')
  .type('controller')
  .name('ConsultPatientDiseaseInfoController')
  .params(['Router', 'Current', 'ConsultOrderDetailService'])
  .action((...services) => new ConsultPatientDiseaseInfoController(...services))
  .build()
