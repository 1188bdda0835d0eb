import { Current } from '@/common/Current'
import { isSameId } from '@/common/flags'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { type CodeImages, QrCodeService } from './QrCodeService'

/** The current patient's code, as a screen or a page over one. */
export class QrCodeController extends Scope {
  userInfo: { name?: string; patientId?: string; cardNo?: string } = {}
  /** 0 the QR code, 1 the bar code. */
  activityClass: 0 | 1 = 0
  images: CodeImages | null = null
  isFailed = false
  private readonly qrCodeType: string

  constructor(
    private readonly current: Current,
    router: Router,
    listeners: VumoListenerRegister,
    private readonly service: QrCodeService,
  ) {
    super()
    this.qrCodeType = router.opened('my_qr_code').qrCodeType ?? 'CARD_NO'
    this.load()
    // The patient may have chosen another card since.
    listeners.regist({
      focus: 'my_qr_code',
      when: 'BEFORE_ENTER',
      direction: 'back',
      action: () => this.load(),
    })
  }

  load() {
    const patient = this.current.patient
    const card = this.current.card
    const hospital = this.current.hospital
    const { PATIENT_ID, CARD_NO } = card.USER_VS_ID ? card : {}
    const userInfo = { name: patient.OFTEN_NAME, patientId: PATIENT_ID, cardNo: CARD_NO }
    Object.assign(this, { userInfo, images: null, isFailed: false })
    this.service.getQrImage(
      hospital.id,
      PATIENT_ID,
      this.qrCodeType,
      (images) => {
        if (isSameId(this.userInfo.patientId, PATIENT_ID)) this.images = images
      },
      () => (this.isFailed = true),
    )
  }

  get picSrc() {
    return this.activityClass ? this.images?.EANCODE : this.images?.QRCODE
  }

  /** The bar code is always that of a card. */
  show(code: 0 | 1) {
    if (code) this.service.withCard(() => (this.activityClass = 1))
    else this.activityClass = 0
  }
}

VumoModule()
  .group('vumo.helvaran.center.qr_code.controller')
  .type('controller')
  .name('QrCodeController')
  .params(['Current', 'Router', 'VumoListenerRegister', 'QrCodeService'])
  .action((...services) => new QrCodeController(...services))
  .build()
