import { Current } from '@/common/Current'
import { LoadedRecord } from '@/common/LoadedRecord'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { type CodeImages, QrCodeService } from './QrCodeService'

/** The current patient's code, as a screen or a page over one. */
export class QrCodeController extends Scope {
  /** 0 the QR code, 1 the bar code. */
  activityClass: 0 | 1 = 0
  private readonly code: LoadedRecord<CodeImages>

  constructor(
    private readonly current: Current,
    router: Router,
    listeners: VumoListenerRegister,
    private readonly service: QrCodeService,
  ) {
    super()
    const { qrCodeType = 'CARD_NO' } = router.opened('my_qr_code')
    this.code = new LoadedRecord('person', (onReply, onError) =>
      service.getQrImage(
        current.hospital.id,
        this.userInfo.patientId,
        qrCodeType,
        (data) => onReply({ success: true, data }),
        onError,
      ),
    )
    // The patient may have chosen another card since.
    listeners.regist({
      focus: 'my_qr_code',
      when: 'BEFORE_ENTER',
      direction: 'back',
      action: () => this.code.loadOther(),
    })
  }

  get userInfo() {
    const { patient, card } = this.current
    const { PATIENT_ID, CARD_NO } = card.USER_VS_ID ? card : {}
    return { name: patient.OFTEN_NAME, patientId: PATIENT_ID, cardNo: CARD_NO }
  }
  get images() {
    return this.code.data
  }
  get isFailed() {
    return this.code.status.state === 'failed'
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
