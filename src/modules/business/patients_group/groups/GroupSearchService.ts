/*
 * Sends a search word to the server together with the province of the current hospital, and hands
 * back the groups found. The list is taken out of its wrapper, so callers get the same shape of
 * reply as from the other group lists.
 */
import { HttpServiceBus } from '@/app/HttpServiceBus'
import { Current } from '@/common/Current'
import type { OnReply } from '@/common/LoadedRecord'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { GroupEntry } from './GroupListService'

/** Finds the groups of the province by a word. */
export class GroupSearchService extends Live {
  constructor(
    private readonly http: HttpServiceBus,
    private readonly current: Current,
  ) {
    super()
  }

  /**
   * The province is read at each call, so a change of hospital counts from the next search on. The
   * word is sent as given, neither trimmed nor checked for being empty.
   */
  searchGroupListData(searchKey: string, onReply: OnReply<GroupEntry[]>, onError: () => void) {
    this.http.connect<{ groupSearchList?: GroupEntry[] | null } | null>({
      url: 'third:groupmanage/group/search',
      params: { searchKey, provinceCode: this.current.hospital.provinceCode },
      showLoading: false,
      // Only `data` is replaced; the rest of the reply passes through. A reply without a list
      // arrives with empty `data`, not as an error.
      onSuccess: (reply) => void onReply({ ...reply, data: reply.data?.groupSearchList }),
      onError,
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    GroupSearchService: GroupSearchService
  }
}

// The names in `params` stand in the order of the constructor's arguments, since `action` passes
// the services on by position.
VumoModule()
  .group('vumo.helvaran.patients_group.group_search.service')
  .type('service')
  .name('GroupSearchService')
  .params(['HttpServiceBus', 'Current'])
  .action((...services) => new GroupSearchService(...services))
  .build()
