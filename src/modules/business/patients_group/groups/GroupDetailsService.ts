import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { OnReply } from '@/common/LoadedRecord'
import type { Code } from '@/common/records'
import { listOf } from '@/common/requests'
import { Live } from '@/screen_framework/scope'
import { rowsIn } from '@/common/text'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { tellRefusal } from '../refusal'

/** A member as the messaging service knows them. */
export interface GroupMember {
  /** The account: "hvdr" and the id of a doctor, "hvpa" and the id of a patient. */
  accid: string
  /** The name that they bear in the group. */
  nick?: string | null
  user?: { name?: string; nick?: string; icon?: string; gender?: Code } | null
}
export interface GroupInfo {
  /** The group's id at the messaging service. */
  tid: string
  tname?: string
  /** The account of who runs it. */
  owner?: string
  /** The newest one, as the chat shows it. */
  announcement?: string
  members?: GroupMember[] | null
  /** The name that the user bears in it. */
  groupPetName?: string | null
  /** The same. */
  userGroupPetname?: string | null
  /** 0: the user is no member. */
  isInGroup?: Code | boolean
  /** 1: its notices are on, 2: they are off. */
  muteTeam?: Code
}

export interface GroupDoctor {
  yxUser: string
  userRole?: Code
  doctorName?: string
  doctorPhoto?: string
  doctorTitle?: string
}
export interface GroupPatient {
  yxUser: string
  groupPetname?: string
}
export interface GroupMembers {
  groupId: string
  groupName?: string
  memberCount?: Code
  isInGroup?: Code | boolean
  doctorList?: GroupDoctor[] | null
  patientList?: { showText: string; items: GroupPatient[] }[] | null
}

export interface GroupAnnouncement {
  title?: string
  /** Markup. */
  content?: string
  createTime?: string
}

declare module '@/screen_framework/states' {
  interface Opened {
    /** Its own id or that at the messaging service. */
    group_details: { groupId: string }
    group_announcement: { groupId: string }
    group_members: { groupId: string; groupName?: string; memberCount?: Code }
  }
}

const { GROUP_ANNOUNCEMENT, YX_LOGIN_INFO } = CACHE_CONSTANTS.STORAGE_CACHE

/** One patient group: who and what it is, joining it and leaving it. */
export class GroupDetailsService extends Live {
  constructor(
    private readonly http: HttpServiceBus,
    private readonly caches: CacheServiceBus,
  ) {
    super()
  }

  /** The user's account at the messaging service. */
  get account() {
    return this.caches.getStorageCache().get<{ yxUser?: string }>(YX_LOGIN_INFO)?.yxUser ?? ''
  }

  /** Without a `tid` the group is no more. A refusal is told. */
  queryGroupInfo(groupId: string, onLoaded: (group: Partial<GroupInfo>) => void, onError?: () => void) {
    this.http.connect<Partial<GroupInfo> | null>({
      ...this.groupInfo(groupId),
      ...tellRefusal(),
      // A chat goes on without the names of its members.
      onSuccess: ({ data }) => onLoaded(readGroup(data, rowsIn)),
      onError: () => onError?.(),
    })
  }
  /** The same for a screen that shows what became of it. */
  loadGroupInfo(groupId: string, onSuccess: OnReply<Partial<GroupInfo>>, onError: () => void) {
    this.http.connect<Partial<GroupInfo> | null>({
      ...this.groupInfo(groupId),
      onSuccess: ({ data, ...reply }) => onSuccess({ ...reply, data: readGroup(data) }),
      onError,
    })
  }
  private groupInfo(groupId: string) {
    return { url: 'third:groupmanage/groupinfo', params: { groupId }, showLoading: false }
  }

  queryGroupMember(groupId: string, onSuccess: OnReply<GroupMembers>, onError: () => void) {
    this.http.connect<GroupMembers | null>({
      url: 'third:groupmanage/groupMember',
      params: { groupId },
      showLoading: false,
      onSuccess: ({ data, ...reply }) => onSuccess({ ...reply, data: data && readMembers(data) }),
      onError,
    })
  }

  getAnnouncementList(groupId: string, onReply: OnReply<GroupAnnouncement[]>, onError: () => void) {
    this.http.connect<{ declaredList?: GroupAnnouncement[] | null } | null>({
      url: 'third:groupmanage/declared/query',
      params: { groupId },
      showLoading: false,
      onSuccess: (reply) => void onReply({ ...reply, data: reply.data?.declaredList }),
      onError,
    })
  }

  /** Whether the user hears of what is written there; `onDone` learns whether it was done. */
  doSwitchNoticeStatus({ tid, owner }: GroupInfo, isOn: boolean, onDone: (isDone: boolean) => void) {
    this.http.connect({
      url: 'third:groupmanage/isNotice',
      params: { tid, accid: this.account, owner, ope: isOn ? 1 : 2 },
      ...tellRefusal(),
      onSuccess: () => onDone(true),
      onRefused: () => onDone(false),
      onError: () => onDone(false),
    })
  }

  /** `onFail`: it may have been done all the same. */
  doQuitGroup(groupId: string, onDone: () => void, onFail: () => void) {
    this.http.connect({
      url: 'third:groupmanage/removeFromGroup',
      params: { groupId, yxUser: this.account },
      ...tellRefusal(),
      onSuccess: onDone,
      onRefused: onFail,
      onError: onFail,
    })
  }

  /** `onDone` gets the server's words about it, if any; `onFail`: it may have been done all the same. */
  doApplyJoinGroup({ tid, owner }: GroupInfo, onDone: (text?: string) => void, onFail: () => void) {
    this.http.connect<{ msg?: string } | null>({
      url: 'third:group_manage/group/joinGroupYx',
      params: { yxUser: this.account, tid, owner },
      ...tellRefusal(),
      onSuccess: ({ data }) => onDone(data?.msg),
      onRefused: onFail,
      onError: onFail,
    })
  }

  saveGroupCard({ tid, owner }: Pick<GroupInfo, 'tid' | 'owner'>, card: string, onSaved: () => void) {
    this.http.connect({
      url: 'third:groupmanage/updateUserGroupPetname',
      params: { groupId: tid, owner, userGroupPetname: card },
      ...tellRefusal(),
      onSuccess: onSaved,
    })
  }

  /** The chat shows the group's announcement again. */
  clearCurGroupData(tid: string) {
    this.caches.getStorageCache().apply(GROUP_ANNOUNCEMENT, tid, '')
  }
}

const readGroup = (
  group?: Partial<GroupInfo> | null,
  read: (rows: GroupMember[]) => GroupMember[] = listOf,
): Partial<GroupInfo> => ({
  ...group,
  // The messaging service finds its chat by a text.
  ...(group?.tid && { tid: String(group.tid) }),
  members: group?.members && read(group.members),
})
const readMembers = (group: GroupMembers): GroupMembers => ({
  ...group,
  doctorList: listOf(group.doctorList),
  patientList: listOf(group.patientList).map((part) => ({ ...part, items: listOf(part.items) })),
})

declare module '@/screen_framework/injector' {
  interface Injectables {
    GroupDetailsService: GroupDetailsService
  }
}

VumoModule()
  .group('vumo.helvaran.patients_group.group_details.service')
  .type('service')
  .name('GroupDetailsService')
  .params(['HttpServiceBus', 'CacheServiceBus'])
  .action((...services) => new GroupDetailsService(...services))
  .build()
