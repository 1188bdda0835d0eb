/*
 * Asks the scheme for the members of one household by its family code. The main controller does so
 * while it puts the household together, and the members page asks again for its own list.
 */
import type { OnReply } from '@/common/LoadedRecord'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { NcmsService } from './NcmsService'

export interface FamilyMember {
  NAME?: string
  ID_NO?: string
  /** When the member joined the scheme. */
  FIRST_ATTEND_TIME?: string
  /** To the householder. */
  RELATION?: string
}

export class FamilyMembersService extends NcmsService {
  getFamilyMembers(FAMILY_CODE: string, onReply: OnReply<FamilyMember[]>, onError?: () => void) {
    // A reply without rows arrives as an empty array, not as null.
    this.askRows('getFamilyMembers', { FAMILY_CODE }, onReply, onError)
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    FamilyMembersService: FamilyMembersService
  }
}

VumoModule()
  .group('vumo.helvaran.ncms.family_members.service')
  .type('service')
  .name('FamilyMembersService')
  .params(['HttpServiceBus'])
  .action((http) => new FamilyMembersService(http))
  .build()
