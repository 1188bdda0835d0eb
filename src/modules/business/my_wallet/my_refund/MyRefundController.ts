/*
 * Registers RefundListScreen as 'MyRefundController', with 'my_refund' as its state, so that it
 * asks for refunds with QUERY_TYPE '0'.
 */
import { VumoModule } from '@/vumo_framework/VumoModule'
import { RefundListScreen } from './RefundListScreen'

VumoModule()
  .group('vumo.helvaran.myRefund.controller')
  .type('controller')
  .name('MyRefundController')
  .params(['Router', 'MyRefundService', 'ClinicPaidMessageService', 'VumoListenerRegister', 'Current'])
  .action((...services) => new RefundListScreen('my_refund', ...services))
  .build()
