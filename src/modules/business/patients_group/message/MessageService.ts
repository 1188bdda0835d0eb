import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { Code } from '@/common/records'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { tellRefusal } from '../refusal'

/** How the people and groups behind messaging accounts are called, by account or team. */
type AccountNames = Record<string, { userPhoto?: string; userPetname?: string }>
type TeamNames = Record<string, { icon?: string; tname?: string; muteTeam?: Code }>

/** What the message tab asks of the server of the patient groups. */
export class MessageService {
  constructor(private readonly http: HttpServiceBus) {}

  /** `accounts` as JSON text. */
  getUsersInfo(accounts: string, _unused: unknown, onOk: (names: AccountNames) => void, onError: () => void) {
    this.ask('third:userManage/getUsersYxInfo', { yxUsersArray: accounts }, onOk, onError)
  }
  getGroupsInfo(yxGroupIds: string[], yxUser: string, onOk: (names: TeamNames) => void) {
    this.ask('third:group_manage/group/getYxGroupsInfo', { yxGroupIds, yxUser }, onOk)
  }

  private ask<T>(url: string, params: object, onOk: (data: T) => void, onError?: () => void) {
    this.http.connect<T | null>({
      url,
      params: { ...params },
      showLoading: false,
      ...tellRefusal(),
      onSuccess: ({ data }) => data && onOk(data),
      onError,
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    MessageService: MessageService
  }
}

VumoModule()
  .group('vumo.helvaran.patients_group.message.service')
  .type('service')
  .name('MessageService')
  .params(['HttpServiceBus'])
  .action((...services) => new MessageService(...services))
  .build()
