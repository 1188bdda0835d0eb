import { isCode } from '@/common/flags'
import { Sending } from '@/common/Sending'
import { Current } from '@/common/Current'
import { OperationMonitor } from '@/app/services/OperationMonitor'
import { type Picture, PictureService } from '@/common/PictureService'
import { Scope } from '@/screen_framework/scope'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { VumoViewService } from '@/vumo_framework/VumoViewService'
import { AddCustomPatientService } from './AddCustomPatientService'
import { AuthenticationService, type Person, type Proof } from './AuthenticationService'

/** Proves a name and ID number by a photo of the card, over the screen that asks for it. */
export class AuthenticationController extends Scope {
  readonly bindData: Person
  /** 0: name and ID number are only confirmed; 1: the user gives the ones they are to become. */
  readonly authenTipType: number
  readonly userObj: { nameShow: string; idNoShow: string }
  failedReason = ''
  idCardPic: Picture | null = null
  readonly sending = new Sending()
  private isSent = false
  private readonly onDone: AuthenticationService['onDone']

  constructor(
    private readonly current: Current,
    private readonly message: VumoMessageService,
    private readonly i18n: VumoI18nService,
    private readonly views: VumoViewService,
    private readonly monitor: OperationMonitor,
    private readonly pictures: PictureService,
    private readonly service: AuthenticationService,
    private readonly adding: AddCustomPatientService,
  ) {
    super()
    this.bindData = service.HOSPITAL_SM ?? { ...current.patient }
    this.authenTipType = service.AUTH_TYPE
    this.userObj = { nameShow: this.bindData.OFTEN_NAME ?? '', idNoShow: this.bindData.ID_NO ?? '' }
    this.onDone = service.onDone
    this.loadFailedReason()
    this.$onDestroy(() => {
      service.forgetPerson()
      this.tellOpener(this.isSent)
    })
  }

  get titleSelectChange() {
    return this.authenTipType === 0
      ? this.i18n.get('authentication.titleSelectChangeOne', '实名认证')
      : this.i18n.get('authentication.titleSelectChangeTwo', '修改信息')
  }

  private loadFailedReason() {
    const { FLAG, USER_VS_ID, ID_NO } = this.bindData
    if (!isCode(FLAG, 2)) return
    const show = ({ data }: { data: string | null }) => {
      if (data && data !== 'null') this.failedReason = data
    }
    this.service.getFailedReason(show, USER_VS_ID, ID_NO)
  }

  takePic() {
    this.pictures.choose((picture) => (this.idCardPic = picture), { allowEdit: true })
  }

  submitPic() {
    this.monitor.record('submitPic', 'authentication')
    const { bindData, idCardPic } = this
    if (this.sending.isBusy) return
    if (!bindData.OFTEN_NAME || !bindData.ID_NO || !bindData.PHONE)
      return this.tell('authentication.pleaseImproveNow', '请完善当前就诊者信息！')
    if (!idCardPic) return this.tell('authentication.pleaseSelectPhotos', '请选择照片！')
    const changes = this.authenTipType === 0 ? {} : this.changes
    if (!changes) {
      const content = this.i18n.get('authentication.editIllegalTip', '请您输入正确的姓名或者身份证号！')
      return this.message.broadcast({ content, duration: 2000 })
    }

    const proof: Proof = {
      name: bindData.OFTEN_NAME,
      idNo: bindData.ID_NO,
      phone: bindData.PHONE,
      userVsID: bindData.USER_VS_ID,
      userId: this.current.user.USER_ID,
      ...changes,
    }
    this.service.sendPicture(idCardPic, proof, () => this.sent(), this.sending.hold())
  }

  /** What name and ID number are to become; null when that is nobody's. */
  private get changes(): Partial<Proof> | null {
    const [name, idNo] = [this.userObj.nameShow.trim(), this.userObj.idNoShow]
    if (!name || !idNo) return {}
    const isRight = this.adding.validateNameView(name) && this.adding.idNoCheck(idNo)
    return isRight ? { APPLY_MODIFY_NAME: name, APPLY_MODIFY_IDNO: idNo } : null
  }

  /** The photo is being looked at now. */
  private sent() {
    this.isSent = true
    // Who has closed the page meanwhile sees the new state too.
    if (this.$destroyed) this.tellOpener(true)
    else this.views.removeModal({ scope: this })
  }
  private tellOpener(isSent: boolean) {
    if (!this.$parent?.$destroyed) this.onDone?.(isSent)
  }

  private tell(key: string, text: string) {
    this.message.message({
      title: this.i18n.get('update_user.sms', '消息'),
      content: this.i18n.get(key, text),
      okText: this.i18n.get('role_view.iKnow', '知道了！'),
    })
  }
}

VumoModule()
  .group('vumo.helvaran.center.authentication.controller')
  .type('controller')
  .name('AuthenticationController')
  .params([
    'Current',
    'VumoMessageService',
    'VumoI18nService',
    'VumoViewService',
    'OperationMonitor',
    'PictureService',
    'AuthenticationService',
    'AddCustomPatientService',
  ])
  .action((...services) => new AuthenticationController(...services))
  .build()
