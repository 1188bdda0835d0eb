import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { OnReply } from '@/common/LoadedRecord'
import type { Amount } from '@/common/money'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { BENEFITS, forPatients } from '../benefits'

/** A registration that the fund has paid. */
interface FreeRegistrationRecord {
  /** "2026-12-23" */
  OPERATE_TIME?: string
  AMOUNT?: Amount
  HOSPITAL_NAME?: string
  DEPT_NAME?: string
}
export interface FreeRegistrations {
  LIST?: FreeRegistrationRecord[]
  /** The rules, as markup. */
  fundExplain?: string
}

/** The fund that pays registrations. */
export class RegisterFreeService extends Live {
  constructor(private readonly http: HttpServiceBus) {
    super()
  }

  getRegisterFreeRecords(onReply: OnReply<FreeRegistrations>, onError: () => void) {
    this.http.connect<FreeRegistrations | null>({
      url: BENEFITS,
      params: { op: 'queryFreePayRecord' },
      showLoading: false,
      onSuccess: (reply) => onReply(forPatients(reply)),
      onError,
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    RegisterFreeService: RegisterFreeService
  }
}

VumoModule()
  .group('vumo.helvaran.myWallet.registerFree.service')
  .type('service')
  .name('RegisterFreeService')
  .params(['HttpServiceBus'])
  .action((...services) => new RegisterFreeService(...services))
  .build()
