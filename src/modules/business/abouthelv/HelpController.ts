/*
 * Shows common questions with their answers and offers to ring customer service. The constructor
 * asks the service for the number, and call() has the user confirm before the phone is used.
 */
import { DeploymentConfig } from '@/app/DeploymentConfig'
import { textsOf } from '@/common/text'
import { Scope } from '@/screen_framework/scope'
import { VumoPhoneService } from '@/vumo_framework/device/VumoPhoneService'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { AboutHelvService } from './AboutHelvService'
import { problemItems } from './problem_items'

/** Answers to what people ask most. */
export class HelpController extends Scope {
  readonly items = problemItems
  /** The question whose answer shows. */
  open: number | '' = ''
  customerNumber = ''

  constructor(
    service: AboutHelvService,
    private readonly message: VumoMessageService,
    private readonly phone: VumoPhoneService,
  ) {
    super()
    // The first non-empty number wins: the one just reported, then the one the service holds, then
    // the deployment's. A blank setting arrives as '', which ?? would keep, hence ||.
    service.getNetParams((number) => {
      this.customerNumber = number || service.customerNumbers || DeploymentConfig.SERVICE_PHONE
    })
  }

  call() {
    // Read once, so the number shown is the number dialled.
    const { customerNumber } = this
    this.message.confirm({
      title: textsOf('login')('hint', '拨打客服电话'),
      content: textsOf('regist')('isCall', '联系客服，请点击确定拨打电话。'),
      about: customerNumber,
      onSelect: (isOk) => isOk && this.phone.callOnly(customerNumber),
    })
  }
}

VumoModule()
  .group('vumo.helvaran.abouthelv.help.controller')
  .type('controller')
  .name('HelpController')
  .params(['AboutHelvService', 'VumoMessageService', 'VumoPhoneService'])
  .action((...services) => new HelpController(...services))
  .build()
