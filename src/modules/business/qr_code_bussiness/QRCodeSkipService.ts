/*
 * Asks the server which account belongs to an openId, and reports where a scanned code leads. The
 * account request carries a key derived from the openId and ends in one of three ways: an answer
 * goes to `onData`, a missing one to `onFail`, a refusal to the message service and the router.
 * The record of the visit is built from the launch parameters and the current time, so the two
 * methods share no state and need no order between them.
 */
import { HttpServiceBus } from '@/app/HttpServiceBus'
import { OperationMonitor, type OperationRecord } from '@/app/services/OperationMonitor'
import type { Code, CurrentUserRecord, CustomPatient, UrlInfoParams } from '@/common/records'
import { decodeAddress } from '@/modules/business/login/launch_text'
import { Md5UtilService } from '@/modules/business/login/Md5UtilService'
import { preLoginSignature } from '@/modules/business/login/pre_login_signature'
import type { Router } from '@/screen_framework/router'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { VumoUtilsService } from '@/vumo_framework/VumoUtilsService'

export type KnownAccount = CurrentUserRecord & { PATIENT_COUNT?: Code }
export interface CheckUserExistReply {
  loginUser?: KnownAccount
  /** The account's patient for the hospital of the code. */
  customPatient?: CustomPatient | null
}

/** Finds the account of who scanned a QR code, and records the visit. */
export class QRCodeSkipService {
  constructor(
    private readonly http: HttpServiceBus,
    private readonly router: Router,
    private readonly message: VumoMessageService,
    private readonly digests: Md5UtilService,
    private readonly utils: VumoUtilsService,
    private readonly monitor: OperationMonitor,
  ) {}

  /** `onFail` hears of a request that got no answer. Without the spinner nobody waits, nor hears of a refusal. */
  queryUserInfoByOpenId(
    showLoading: boolean,
    openId: string,
    hospitalId: string | undefined,
    token: unknown,
    onData: (data?: CheckUserExistReply) => void,
    onFail?: () => void,
  ) {
    this.http.connect<CheckUserExistReply | undefined>({
      url: '/user/action/QRCodeBusinessActionC.jspx',
      params: {
        op: 'checkUserExist',
        openId,
        token,
        key: preLoginSignature(this.digests, 'openId', openId),
        hospitalId,
      },
      showLoading,
      onSuccess: ({ success, message, data }) => {
        // Success may come without data, so `onData` has to cope with undefined.
        if (success) return onData(data)
        // A refusal calls neither callback: with the spinner it ends in a message and the main
        // tab, without it right here.
        if (!showLoading) return
        this.message.refused({ message })
        this.router.go('home->MAIN_TAB')
      },
      onError: () => onFail?.(),
    })
  }

  addRecord(launch: UrlInfoParams) {
    // A missing route becomes an empty text, which matches neither check below, so the record then
    // goes out without department and doctor.
    const target = launch.skipRoute ?? ''
    // Just the text '1' in `isLogin` counts as logged in; a missing value is filed like any other.
    const record: OperationRecord = {
      PAGE_CODE: launch.isLogin === '1' ? 'hvCodeMessageSkipHadLogin' : 'hvCodeMessageSkip',
      ELEMENT_CODE: target,
      OPERATE_TIME: this.utils.DateUtils.getNow('YYYY-MM-DD HH:mm:ss'),
      HOSPITAL_ID: launch.hospitalID,
      USER_ID: launch.USER_ID,
    }
    // 'doctor_info' passes this check and the next and gets both codes; 'attending_doctor' gets
    // the department alone.
    if (['attending_doctor', 'doctor_info'].includes(target))
      record.DEPT_CODE = decodeAddress(launch.deptCode)
    if (target === 'doctor_info') record.DOCTOR_CODE = decodeAddress(launch.doctorCode)
    this.monitor.upload([record], 5000)
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    QRCodeSkipService: QRCodeSkipService
  }
}

VumoModule()
  .group('vumo.helvaran.qrcodeSkip.service')
  .type('service')
  .name('QRCodeSkipService')
  .params([
    'HttpServiceBus',
    'Router',
    'VumoMessageService',
    'Md5UtilService',
    'VumoUtilsService',
    'OperationMonitor',
  ])
  .action((...services) => new QRCodeSkipService(...services))
  .build()
