import type { OnReply } from '@/common/LoadedRecord'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { FamilyMember } from './FamilyMembersService'
import { NcmsService } from './NcmsService'

interface FamilyRecord {
  FAMILY_CODE?: string
  TOWN?: string
  HOUSEHOLDER_NAME?: string
  HOUSEHOLDER_ID_NO?: string
  POPULATION?: string | number
  /** As what the household takes part. */
  PROPERTY?: string
  REGISTER_TYPE?: string
  /** What the household has paid in advance. */
  FAMILY_PAYMENT?: string | number
}

/** What the scheme knows of the household that the account's owner belongs to. */
export interface Household extends FamilyRecord {
  FAMILY_CODE: string
  /** The scheme's year, or a date in it. */
  FAMILY_YEAR: string
  FAMILY_DATA: FamilyMember[]
}

interface FamilyReply {
  info?: { rows?: FamilyRecord[] }
  year?: string | number
}

export class MyFamilyService extends NcmsService {
  getUserInfo(ID_NO: string, NAME: string, onReply: OnReply<FamilyReply>, onError?: () => void) {
    this.ask('getFamilyInfo', { ID_NO, NAME }, onReply, onError)
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    myFamilyService: MyFamilyService
  }
}

VumoModule()
  .group('vumo.helvaran.ncms.my_family.service')
  .type('service')
  .name('myFamilyService')
  .params(['HttpServiceBus'])
  .action((http) => new MyFamilyService(http))
  .build()
