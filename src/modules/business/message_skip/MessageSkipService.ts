import { HttpServiceBus } from '@/app/HttpServiceBus'
import { OperationMonitor } from '@/app/services/OperationMonitor'
import type { Code, CurrentUserRecord, UrlInfoParams } from '@/common/records'
import { Md5UtilService } from '@/modules/business/login/Md5UtilService'
import { preLoginSignature } from '@/modules/business/login/pre_login_signature'
import type { Router } from '@/screen_framework/router'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { VumoUtilsService } from '@/vumo_framework/VumoUtilsService'

/** An answer about the account of a link, inside the server's own. */
export interface AccountReply {
  success: boolean
  message?: string
  MDT_AND_RPP?: unknown
  /** The account to log in with. */
  userData?: CurrentUserRecord | null
}
export interface UserInfoStatusReply extends AccountReply {
  /** 1 or 2 lead on. */
  userIdStatus?: Code
  /** 1 asks for the extraction code; 2 with `userIdStatus` 2 logs in at once. */
  userVsIdStatus?: Code
}

interface Callbacks<T> {
  onData: (data?: T | null) => void
  onRefusal?: () => void
  /** No answer came. */
  onFail?: () => void
  onSettled?: () => void
}

/** Asks about the account that the link of a business message is for. */
export class MessageSkipService {
  constructor(
    private readonly http: HttpServiceBus,
    private readonly router: Router,
    private readonly message: VumoMessageService,
    private readonly digests: Md5UtilService,
    private readonly utils: VumoUtilsService,
    private readonly monitor: OperationMonitor,
  ) {}

  queryUserInfoStatus(
    showLoading: boolean,
    { userId, userVsId, notCheckUserVsId }: UrlInfoParams,
    token: unknown,
    onData: (data?: UserInfoStatusReply | null) => void,
    onFail?: () => void,
  ) {
    const params = { op: 'queryUserInfoStatus', userId, userVsId, notCheckUserVsId, token }
    const onRefusal = () => void this.router.go('home->MAIN_TAB')
    this.ask<UserInfoStatusReply>(showLoading, params, { onData, onRefusal, onFail })
  }

  /** Every request is signed for the link's user; refusals are shown. */
  ask<T = AccountReply>(
    showLoading: boolean,
    params: { op: string; userId?: string; [name: string]: unknown },
    { onData, onRefusal, onFail, onSettled }: Callbacks<T>,
  ) {
    this.http.connect<T | null>({
      url: '/user/action/BusinessMessagePushActionC.jspx',
      params: { ...params, key: preLoginSignature(this.digests, 'userId', params.userId) },
      showLoading,
      onSuccess: ({ success, message, data }) => {
        if (success) return onData(data)
        this.message.refused({ message })
        onRefusal?.()
      },
      onError: () => onFail?.(),
      onSettled,
    })
  }

  addRecord({ skipRoute = '', userId, hospitalId }: UrlInfoParams) {
    const OPERATE_TIME = this.utils.DateUtils.getNow('YYYY-MM-DD HH:mm:ss')
    const visit = { PAGE_CODE: 'messageSkip', ELEMENT_CODE: skipRoute, OPERATE_TIME }
    this.monitor.upload([{ ...visit, USER_ID: userId, HOSPITAL_ID: hospitalId }], 3000)
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    MessageSkipService: MessageSkipService
  }
}

VumoModule()
  .group('vumo.helvaran.messageSkip.service')
  .type('service')
  .name('MessageSkipService')
  .params([
    'HttpServiceBus',
    'Router',
    'VumoMessageService',
    'Md5UtilService',
    'VumoUtilsService',
    'OperationMonitor',
  ])
  .action((...services) => new MessageSkipService(...services))
  .build()
