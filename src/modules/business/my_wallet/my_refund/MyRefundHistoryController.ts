/*
 * Registers RefundListScreen as 'MyRefundHistoryController', with 'refund_history' as its state,
 * so that it asks for refunds with QUERY_TYPE '1'.
 */
import { VumoModule } from '@/vumo_framework/VumoModule'
import { RefundListScreen } from './RefundListScreen'

VumoModule()
  .group('vumo.helvaran.myRefundHistory.controller')
  .type('controller')
  .name('MyRefundHistoryController')
  .params(['Router', 'MyRefundService', 'ClinicPaidMessageService', 'VumoListenerRegister', 'Current'])
  .action((...services) => new RefundListScreen('refund_history', ...services))
  .build()
