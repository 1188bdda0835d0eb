import { HttpServiceBus } from '@/app/HttpServiceBus'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { CustomPatientService } from './CustomPatientService'

const CARDS = 'center/action/CustomPatientAction.jspx'

/** Makes the card of an order the patient's default card. */
export class QueryHisCardService extends Live {
  constructor(
    private readonly http: HttpServiceBus,
    private readonly patients: CustomPatientService,
  ) {
    super()
  }

  /** Fails silently: the order goes on with the card that it names. */
  updateCardByUserVsId(
    onDone: () => void,
    userVsId: string,
    cardNo: string,
    hospitalId: string,
    isQuiet = false,
  ) {
    this.http.connect({
      url: CARDS,
      params: { loc: 'c', op: 'updateCardByUserVsId', userVsId, cardNo, hospitalId },
      showLoading: !isQuiet,
      onSuccess: ({ success }) =>
        success && this.patients.isCurrent(userVsId) && this.patients.renew({ onDone }),
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    QueryHisCardService: QueryHisCardService
  }
}

VumoModule()
  .group('vumo.helvaran.center.query_his_card.service')
  .type('service')
  .name('QueryHisCardService')
  .params(['HttpServiceBus', 'CustomPatientService'])
  .action((...services) => new QueryHisCardService(...services))
  .build()
