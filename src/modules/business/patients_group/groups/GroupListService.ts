import { Current } from '@/common/Current'
import type { OnReply } from '@/common/LoadedRecord'
import type { Code } from '@/common/records'
import { HttpServiceBus } from '@/app/HttpServiceBus'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** A patient group in a list. */
export interface GroupEntry {
  groupId: string
  /** Its id at the messaging service. */
  tid: string
  groupName?: string
  groupMemberCounts?: Code
  groupLabel?: string | null
}
/** Whose groups are looked for. */
export interface GroupPlace {
  provinceCode?: string
  hospitalId?: string
  deptCode?: string
}
interface Recommended {
  groupInfs?: GroupEntry[] | null
}

/** The server writes what is missing as a word, too. */
export const labelOf = ({ groupLabel }: GroupEntry) => (groupLabel === 'null' ? '' : (groupLabel ?? ''))

/** The lists of patient groups. */
export class GroupListService extends Live {
  constructor(
    private readonly http: HttpServiceBus,
    private readonly current: Current,
  ) {
    super()
  }

  /** The groups of the user. */
  getGroupListData(onReply: OnReply<GroupEntry[]>, onError: () => void) {
    this.ask('third:groupmanage/groupListByUser', { userId: this.current.user.USER_ID }, onReply, onError)
  }
  /** Those of somebody else. */
  getGroupListDataByUserId(userId: string, onReply: OnReply<GroupEntry[]>, onError: () => void) {
    this.ask('third:groupmanage/groupListByUserId', { userId }, onReply, onError)
  }
  /** Those of the city in which the current hospital lies. */
  getRecommendGroup(onReply: OnReply<GroupEntry[]>, onError: () => void) {
    const { provinceCode, cityCode } = this.current.hospital
    const params = { provinceCode, cityCode }
    this.ask<Recommended>('third:groupmanage/recommendGroup', params, groupsOf(onReply), onError)
  }
  getGroupByHospitalDept(place: GroupPlace, onReply: OnReply<GroupEntry[]>, onError: () => void) {
    this.ask<Recommended>('third:groupmanage/queryGroup', { ...place }, groupsOf(onReply), onError)
  }

  private ask<T>(url: string, params: object, onReply: OnReply<T>, onError: () => void) {
    this.http.connect<T | null>({
      url,
      params: { ...params },
      showLoading: false,
      onSuccess: onReply,
      onError,
    })
  }
}

const groupsOf =
  (onReply: OnReply<GroupEntry[]>): OnReply<Recommended> =>
  (reply) =>
    onReply({ ...reply, data: reply.data?.groupInfs })

declare module '@/screen_framework/injector' {
  interface Injectables {
    GroupListService: GroupListService
  }
}

VumoModule()
  .group('vumo.helvaran.patients_group.group_list.service')
  .type('service')
  .name('GroupListService')
  .params(['HttpServiceBus', 'Current'])
  .action((...services) => new GroupListService(...services))
  .build()
