import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { OnReply } from '@/common/LoadedRecord'
import type { Code } from '@/common/records'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { tellRefusal } from '../refusal'

/** Somebody of the patient groups, as the user sees them. */
export interface GroupUser {
  userId: string
  scUserId?: string
  /** Their account at the messaging service. */
  yxUser?: string
  rlUser?: string
  userPetname?: string
  /** What the user calls them. */
  remark?: string | null
  /** 2: a woman. */
  sex?: Code
  userPhoto?: string | null
  /** 1: they are friends. */
  isMyFriend?: Code
  userRegion?: string | null
}
interface Membership {
  /** The user is a member. */
  isInGroup?: boolean | Code
  /** The group's id at the messaging service. */
  groupProterties?: string
}

declare module '@/screen_framework/states' {
  interface Opened {
    /** Whom to show, and in which group the user has met them. */
    personal_home: { userId: string; fromGroupId?: string }
  }
}

/** Who the others are, and which groups the user is in. */
export class PersonalHomeService extends Live {
  constructor(private readonly http: HttpServiceBus) {
    super()
  }

  getUserInfoByUserId(userId: string, onReply: OnReply<GroupUser>, onError: () => void) {
    this.http.connect<{ userInfo?: GroupUser } | null>({
      url: 'third:userManage/user/accountinfo/single',
      params: { userId },
      showLoading: false,
      onSuccess: (reply) => void onReply({ ...reply, data: reply.data?.userInfo }),
      onError,
    })
  }

  isInGroup(groupId: string, onDone: (membership: Membership) => void) {
    this.http.connect<Membership | null>({
      url: 'third:groupmanage/isInGroup',
      params: { groupId },
      ...tellRefusal(),
      onSuccess: ({ data }) => onDone(data ?? {}),
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    PersonalHomeService: PersonalHomeService
  }
}

VumoModule()
  .group('vumo.helvaran.patients_group.personal_home.service')
  .type('service')
  .name('PersonalHomeService')
  .params(['HttpServiceBus'])
  .action((...services) => new PersonalHomeService(...services))
  .build()
