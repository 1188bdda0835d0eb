/*
 * Offers to save the survey's QR picture to the device's gallery. The view asks `canSave` whether
 * to offer it, and `saveImg` asks again before it opens an action sheet; the gallery then reports
 * back through one of two callbacks, each of which broadcasts a short message.
 */
import { Scope } from '@/screen_framework/scope'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { IMDispatch } from '../patients_group/im/IMDispatch'
import { IMUtilService } from '../patients_group/IMUtilService'

/** The national survey on the service of hospitals, reached by a QR code. */
export class ServiceSatisfactionController extends Scope {
  readonly picture = 'resource/images/hospital/commissionYC.png'
  /** The account's own code comes with the platform's pictures. */
  hasPicture = true

  constructor(
    private readonly message: VumoMessageService,
    private readonly i18n: VumoI18nService,
    private readonly device: IMUtilService,
    private readonly gallery: IMDispatch,
  ) {
    super()
  }

  get canSave() {
    return this.hasPicture && this.device.isDeviceAvailable()
  }

  saveImg() {
    if (!this.canSave) return
    const text = (key: string, chinese: string) => this.i18n.get(`patientsGroup.${key}`, chinese)
    // Returns a function, so the message goes out when the gallery calls back and not while the
    // arguments are being built.
    const tell = (content: string) => () => this.message.broadcast({ content })
    this.message.actionsheet({
      title: '',
      buttons: [{ text: text('savePhotosToLocal', '保存图片') }],
      cancelButton: true,
      // Only the save button, index 0, does anything. The picture's path is relative, so it is
      // resolved against the page's own address: a page in the folder app/ gives
      // app/resource/images/hospital/commissionYC.png.
      onClick: (index) =>
        index === 0 &&
        this.gallery.saveImgToGallery(
          new URL(this.picture, location.href).href,
          tell(text('savePhotoSuccess', '保存成功')),
          tell(text('savePhotoFailed', '保存失败，请重试！')),
        ),
    })
  }
}

VumoModule()
  .group('vumo.helvaran.home.service_satisfaction.controller')
  .type('controller')
  .name('ServiceSatisfactionController')
  .params(['VumoMessageService', 'VumoI18nService', 'IMUtilService', 'IMDispatch'])
  .action((...services) => new ServiceSatisfactionController(...services))
  .build()
