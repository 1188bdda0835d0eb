/*
 * Asks the server for people, either by a search text or as the new friends, and gives both
 * answers one shape. The array is lifted out of its wrapper into `data` while the other fields of
 * the reply stay, so a screen's list can take either answer directly.
 */
import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { OnReply } from '@/common/LoadedRecord'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { GroupUser } from './PersonalHomeService'

/** Somebody who was found; the phone number comes only with a search for it. */
export type FoundUser = GroupUser & { userPhone?: string }

/** Other patients and friends. */
export class ContractsListService extends Live {
  constructor(private readonly http: HttpServiceBus) {
    super()
  }

  /** By a nickname or a phone number. */
  queryFriends(text: string, onReply: OnReply<FoundUser[]>, onError: () => void) {
    this.http.connect<{ userList?: FoundUser[] | null } | null>({
      url: 'third:userManage/user/accountinfo/search',
      params: { text },
      showLoading: false,
      // A reply without data or without a userList is still passed on, with undefined as its data.
      onSuccess: (reply) => void onReply({ ...reply, data: reply.data?.userList }),
      onError,
    })
  }
  getNewFriendsData(onReply: OnReply<GroupUser[]>, onError: () => void) {
    this.http.connect<{ friendList?: GroupUser[] | null } | null>({
      url: 'third:userAtten/getUserNewFriend',
      showLoading: false,
      // { success: true, data: { friendList: [a] } } goes on as { success: true, data: [a] }.
      onSuccess: (reply) => void onReply({ ...reply, data: reply.data?.friendList }),
      onError,
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    ContractsListService: ContractsListService
  }
}

VumoModule()
  .group('vumo.helvaran.patients_group.contracts_list.service')
  .type('service')
  .name('ContractsListService')
  .params(['HttpServiceBus'])
  .action((...services) => new ContractsListService(...services))
  .build()
