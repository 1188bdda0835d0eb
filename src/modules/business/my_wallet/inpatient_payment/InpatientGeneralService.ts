import { CacheServiceBus } from '@/app/CacheServiceBus'
import { HttpServiceBus } from '@/app/HttpServiceBus'
import { isCode } from '@/common/flags'
import { Live } from '@/screen_framework/scope'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { keepHospital } from '../../hospital/keep_hospital'

/** What a hospital wants to know before it shows stays. */
export interface StayQuery {
  /** 0: a form comes first. */
  SHOW_INPUT_VIEW?: unknown
  SHOW_INP?: unknown
  SHOW_INVOICE?: unknown
}

/** The stays of the current patient at one hospital. */
export class InpatientGeneralService extends Live {
  /** The hospital picked for the stays; the current one without it. */
  changeHospitalId?: string
  queryData?: StayQuery

  constructor(
    private readonly http: HttpServiceBus,
    private readonly caches: CacheServiceBus,
    private readonly message: VumoMessageService,
  ) {
    super()
  }

  /** Gives the state that shows the hospital's stays; until it answers, the hospital picked before counts. */
  afterChangeHospital(hospitalID: string, onState: (state: string) => void) {
    const restore = keepHospital(this.caches, hospitalID)
    this.http.connect<StayQuery | undefined>({
      url: 'inHospitalPat/action/InHospitalPatientHistoryFeeActionC.jspx',
      params: { op: 'getQueryInHospitalAndHistoryType', hospitalID },
      onSuccess: ({ success, message, data }) => {
        if (!success) return this.message.refused({ message })
        const needsForm = isCode(data?.SHOW_INPUT_VIEW, 0)
        this.changeHospitalId = hospitalID
        if (needsForm) this.queryData = data
        onState(needsForm ? 'inpatient_general_query' : 'inpatient_general')
      },
      onError: restore,
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    InpatientGeneralService: InpatientGeneralService
  }
}

VumoModule()
  .group('vumo.helvaran.myWallet.inpatientGeneral.service')
  .type('service')
  .name('InpatientGeneralService')
  .params(['HttpServiceBus', 'CacheServiceBus', 'VumoMessageService'])
  .action((...services) => new InpatientGeneralService(...services))
  .build()
