import { AppConfig } from '@/app/AppConfig'
import { DeploymentConfig } from '@/app/DeploymentConfig'
import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { ServerResult } from '@/app/HttpServiceBusService'
import type { KeepsPerson } from '@/common/person'
import { type Picture, PictureService } from '@/common/PictureService'
import type { CustomPatient } from '@/common/records'
import { Live, type Scope } from '@/screen_framework/scope'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { VumoViewService } from '@/vumo_framework/VumoViewService'

const REAL_NAME = 'realname/action/GetPictureActionC.jspx'

export type Person = Pick<CustomPatient, 'OFTEN_NAME' | 'ID_NO' | 'PHONE' | 'USER_VS_ID' | 'FLAG'>

export interface Proof {
  name?: string
  idNo?: string
  phone?: string
  /** Of a patient. */
  userVsID?: string
  userId?: string
  /** What name and ID number are to become. */
  APPLY_MODIFY_NAME?: string
  APPLY_MODIFY_IDNO?: string
}

type Request = Pick<AuthenticationService, 'AUTH_TYPE' | 'AUTH_SOURCE' | 'onDone'>

const nobody = () => ({ HOSPITAL_SM: undefined, AUTH_TYPE: 0, AUTH_SOURCE: 0, onDone: undefined })

/** Who is to prove an identity by a photo, and what for; set just before the authentication modal opens. */
export class AuthenticationService extends Live implements KeepsPerson {
  /** Without it the modal takes the current patient. */
  HOSPITAL_SM?: Person
  /** 0 authentication, 1 change of name or ID number. */
  AUTH_TYPE = 0
  /** 0 a patient of the account, 1 the account holder. */
  AUTH_SOURCE = 0
  onDone?: (isSent: boolean) => void

  constructor(
    private readonly views: VumoViewService,
    private readonly http: HttpServiceBus,
    private readonly message: VumoMessageService,
    private readonly i18n: VumoI18nService,
    private readonly pictures: PictureService,
  ) {
    super()
  }

  /**
   * Opens the modal over the opener's screen. `onDone` is told when it closes, and when a photo has arrived after that:
   * the real-name state of the person is another one then.
   */
  openFor(
    scope: Scope,
    { OFTEN_NAME, ID_NO, PHONE, USER_VS_ID, FLAG }: CustomPatient,
    { AUTH_TYPE = 0, AUTH_SOURCE = 0, onDone }: Partial<Request> = {},
  ) {
    const HOSPITAL_SM = { OFTEN_NAME, ID_NO, PHONE, USER_VS_ID, FLAG }
    Object.assign(this, { HOSPITAL_SM, AUTH_TYPE, AUTH_SOURCE, onDone })
    this.views.openModalFromUrl({
      url: 'modules/business/center/views/authentication/authentication',
      scope,
    })
  }

  /** What was handed over counts for one opening. */
  forgetPerson() {
    Object.assign(this, nobody())
  }

  /** Why the last proof failed, as the reply's `data`. */
  getFailedReason(onReply: (reply: ServerResult<string | null>) => void, userVsId?: string, idNo?: string) {
    const { AUTH_TYPE, AUTH_SOURCE } = this
    this.http.connect<string | null>({
      url: REAL_NAME,
      params: { op: 'queryErrorByIdNo', userVsId, idNo, AUTH_TYPE, AUTH_SOURCE },
      onSuccess: onReply,
    })
  }

  /** Sends the photo with what it proves; a failure is shown here. */
  sendPicture({ address }: Picture, proof: Proof, onDone: () => void, onSettled: () => void) {
    if (this.pictures.isFromMessagingApp) this.uploadImageToWxServer(address, proof, onDone, onSettled)
    else this.uploadIdCard(address, proof, onDone, onSettled)
  }

  uploadIdCard(address: string, proof: Proof, onDone: () => void, onSettled: () => void) {
    this.pictures.upload({
      url: `${REAL_NAME}?loc=c&op=saveRealName`,
      address,
      params: { ...this.paramsOf(proof), serverUrl: AppConfig.SERVER_URL },
      showLoading: false,
      onReply: (reply) => {
        onSettled()
        if (!reply?.success) return this.refuse(reply?.message)
        this.message.broadcast({ content: reply.message })
        onDone()
      },
    })
  }

  uploadImageToWxServer(localId: string, proof: Proof, onDone: () => void, onSettled: () => void) {
    // What was handed over is gone when the user closes the page meanwhile.
    const params = this.paramsOf(proof)
    this.pictures.uploadToMessagingApp(
      localId,
      (serverId) => this.saveAuthenticaData(onDone, serverId, params, onSettled),
      () => {
        onSettled()
        this.refuse()
      },
    )
  }

  private saveAuthenticaData(onDone: () => void, serverId: string, params: object, onSettled: () => void) {
    this.http.connect({
      url: REAL_NAME,
      params: { op: 'saveRealName', ...params, serverId },
      refusal: 'TOAST',
      refusalText: this.failed,
      onSuccess: onDone,
      onSettled,
    })
  }

  private paramsOf({ idNo, name, phone, userId, userVsID, ...changes }: Proof) {
    const { AUTH_TYPE, AUTH_SOURCE } = this
    return {
      ID_NO: idNo,
      patientName: name,
      patientPhone: phone,
      userId,
      userVsId: userVsID,
      opVersion: DeploymentConfig.VERSION,
      AUTH_TYPE,
      AUTH_SOURCE,
      ...changes,
    }
  }

  private get failed() {
    return this.i18n.get('account_authentication.upLoadPictureFail', '图片上传失败请重试！')
  }
  private refuse(message?: string) {
    this.message.refused({ message }, this.failed)
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    AuthenticationService: AuthenticationService
  }
}

VumoModule()
  .group('vumo.helvaran.center.authentication.service')
  .type('service')
  .name('AuthenticationService')
  .params(['VumoViewService', 'HttpServiceBus', 'VumoMessageService', 'VumoI18nService', 'PictureService'])
  .action((...services) => new AuthenticationService(...services))
  .build()
