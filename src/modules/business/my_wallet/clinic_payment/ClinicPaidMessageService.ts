import type { Router } from '@/screen_framework/router'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { PaidBill } from './bills'
import { PaidRecordService } from './PaidRecordService'

/** The way to a paid bill for whoever knows its order or its visit. */
export class ClinicPaidMessageService {
  constructor(
    private readonly router: Router,
    private readonly service: PaidRecordService,
    private readonly message: VumoMessageService,
  ) {}

  /** Where nothing is found the patient stays, and reads why. */
  getPaidList(params: PaidBill) {
    this.service.loadPaidRecord(params, {
      onBill: () => this.router.go('paid_record', { params }),
      onSeveral: (rows) => this.router.go('clinic_paid_message', { params, rows }),
      onNone: (message) => this.message.refused({ message }),
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    ClinicPaidMessageService: ClinicPaidMessageService
  }
}

VumoModule()
  .group('vumo.helvaran.myWallet.clinicPaidMessage.service')
  .type('service')
  .name('ClinicPaidMessageService')
  .params(['Router', 'PaidRecordService', 'VumoMessageService'])
  .action((...services) => new ClinicPaidMessageService(...services))
  .build()
