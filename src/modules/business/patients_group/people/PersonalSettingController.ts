/*
 * Shows the user's own profile and saves a new picture and region. What is displayed comes from
 * `shown`, while choices wait beside it in `picture` and `region` until `submit`. That sends the
 * picture, then the region if it differs, and `finish` takes over what the service has stored on
 * the device by then. The nickname is edited on a screen of its own, and the chat messages are
 * cleared through IMDispatch.
 */
import { AppConfig } from '@/app/AppConfig'
import { DeploymentConfig } from '@/app/DeploymentConfig'
import { patientPicture } from '@/common/identity'
import type { LoadedRecord } from '@/common/LoadedRecord'
import { isMessagingBrowser } from '@/common/messaging_browser'
import { type Picture, PictureService } from '@/common/PictureService'
import { type Region, regionText } from '@/common/region'
import { Sending } from '@/common/Sending'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { IMDispatch } from '../im/IMDispatch'
import { IMUtilService } from '../IMUtilService'
import { revisited } from '../revisited'
import { PersonalSettingService, type Profile } from './PersonalSettingService'

/** An edition whose host app keeps the pictures. */
const WITHOUT_PICTURES = '03'
const text = (key: string, chinese: string) => textsOf('personal_setting')(key, chinese)

/** How the others in the patient groups see the user. */
export class PersonalSettingController extends Scope {
  readonly profile: LoadedRecord<Profile>
  readonly sending = new Sending()
  /** Chosen, not saved yet. */
  picture: Picture | null = null
  /** The one that was chosen last. */
  region: Region = []
  /**
   * A flag of its own is needed because `region` keeps the last choice even after it was saved, so
   * its content does not tell whether something is unsaved.
   */
  hasNewRegion = false

  constructor(
    private readonly router: Router,
    private readonly message: VumoMessageService,
    private readonly service: PersonalSettingService,
    private readonly pictures: PictureService,
    private readonly dispatch: IMDispatch,
    private readonly utils: IMUtilService,
  ) {
    super()
    this.profile = revisited<Profile>((...answer) => service.getPersonalSettingInfo(...answer))
  }

  /** What the device knows shows at once. */
  get shown() {
    // `stored` gives an empty object when the device has nothing, so the fields can be read at any
    // time.
    return this.profile.data ?? this.service.stored
  }
  get photo() {
    // A picture that was just chosen is previewed before it is uploaded.
    return this.picture?.src ?? patientPicture(this.shown.userPhoto, this.shown.sex)
  }
  get regionName() {
    return this.hasNewRegion ? regionText(this.region) : this.shown.userRegion
  }
  get isChanged() {
    return !!this.picture || this.hasNewRegion
  }

  chooseRegion(region: Region) {
    this.region = region
    this.hasNewRegion = true
  }

  get mayChoosePicture() {
    return AppConfig.BRANCH_VERSION !== WITHOUT_PICTURES
  }
  choosePicture() {
    // No picture can be chosen in a messaging browser; the user is pointed to the app instead.
    if (isMessagingBrowser()) return this.offerApp()
    this.pictures.choose((picture) => (this.picture = picture), {
      title: text('choosePhoto', '请上传照片'),
      sources: ['album'],
      targetWidth: 900,
      targetHeight: 900,
    })
  }
  private offerApp() {
    const { APP_DOWNLOAD_URL } = DeploymentConfig
    this.message.confirm({
      content: text('wxPhotoTips', '微信公众号暂不支持更换头像，下载岚禾APP，给您更优质的业务体验。'),
      cancelText: text('gotIt', '我知道了'),
      okText: text('goDownload', '去下载'),
      // Leaves the page only if the user agreed and the deployment names a download address.
      onSelect: (isOk) => isOk && APP_DOWNLOAD_URL && location.assign(APP_DOWNLOAD_URL),
    })
  }

  /** Only phones keep the messages of the chats. */
  get hasMessages() {
    return this.utils.isDeviceAvailable()
  }
  clearMessages() {
    this.message.confirm({
      title: text('message', '消息'),
      content: text('clearQuestion', '确认删除聊天记录？'),
      okText: text('clear', '清空聊天记录'),
      isLoss: true,
      // A cancelled question clears nothing.
      onSelect: (isOk) =>
        isOk &&
        this.dispatch.clearMessageData(
          () => {
            // A chat behind this screen is built anew, without them.
            this.router.clearKept()
            this.message.broadcast({ content: text('cleared', '聊天记录已清空'), duration: 2000 })
          },
          () => this.message.refused(null),
        ),
    })
  }

  changeName() {
    // A missing nickname opens the editor with an empty field.
    this.router.go('modify_personal_name', { personalName: this.shown.userPetname ?? '' })
  }

  /** The picture first: the region is saved only once that has arrived. */
  submit() {
    const { picture } = this
    this.sending.start(() => {
      // The function from hold() is run by the service on every reply, before saveRegion, so a
      // failed upload is settled too although saveRegion is never reached then.
      if (picture) this.service.uploadUserPhoto(picture, () => this.saveRegion(true), this.sending.hold())
      else this.saveRegion(false)
    })
  }
  /**
   * A region that differs is sent together with the present nickname, because one request carries
   * both. With only a new picture there is nothing left to send. With neither, as when the region
   * '香港特别行政区' is chosen again, the choice is dropped without a request or a message.
   */
  private saveRegion(isPictureSaved: boolean) {
    const { regionName = '', shown } = this
    // Dropped as soon as it is saved: if the region is then refused, the next submit sends the
    // region alone.
    if (isPictureSaved) this.picture = null
    if (this.hasNewRegion && regionName !== shown.userRegion)
      this.service.doModifyNickName(shown.userPetname ?? '', regionName, () => this.finish())
    else if (isPictureSaved) this.finish()
    else this.hasNewRegion = false
  }
  private finish() {
    // The order of the spreads matters: the service updates the device's copy before it calls
    // back, so `stored` has the new values and must win over the old ones in `shown`.
    this.profile.data = { ...this.shown, ...this.service.stored }
    this.hasNewRegion = false
    this.message.broadcast({ content: text('saved', '修改个人信息成功！') })
  }
}

VumoModule()
  .group('vumo.helvaran.patients_group.personal_setting.controller')
  .type('controller')
  .name('PersonalSettingController')
  .params([
    'Router',
    'VumoMessageService',
    'PersonalSettingService',
    'PictureService',
    'IMDispatch',
    'IMUtilService',
  ])
  .action((...services) => new PersonalSettingController(...services))
  .build()
