/*
 * Sends the remark for a friend to the server, naming both people by their scUserId. The user's
 * own id is not passed in but read from the profile on the device.
 */
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { HttpServiceBus } from '@/app/HttpServiceBus'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { tellRefusal } from '../refusal'
import type { GroupUser } from './PersonalHomeService'

/** What the user calls their friends. */
export class SetRemarkService {
  constructor(
    private readonly http: HttpServiceBus,
    private readonly caches: CacheServiceBus,
  ) {}

  setRemark({ scUserId }: GroupUser, remark: string, onDone: () => void) {
    const { USER_ACT_INFO } = CACHE_CONSTANTS.STORAGE_CACHE
    // Read anew for each remark, so it follows a change of the stored profile. With no profile
    // stored, the id is undefined.
    const own = this.caches.getStorageCache().get<{ scUserId?: string }>(USER_ACT_INFO)
    // In the request scUserId is the user's own id, and the friend's goes out as scFriendId.
    this.http.connect({
      url: 'third:userAtten/remark/set',
      params: { scUserId: own?.scUserId, type: 1, scFriendId: scUserId, remark },
      ...tellRefusal(),
      onSuccess: onDone,
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    SetRemarkService: SetRemarkService
  }
}

VumoModule()
  .group('vumo.helvaran.patients_group.set_remark.service')
  .type('service')
  .name('SetRemarkService')
  .params(['HttpServiceBus', 'CacheServiceBus'])
  .action((...services) => new SetRemarkService(...services))
  .build()
