import { Current } from '@/common/Current'
import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { Router } from '@/screen_framework/router'
import { Live } from '@/screen_framework/scope'
import { FilterChainInvoker } from '@/vumo_framework/FilterChainInvoker'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** The code as pictures that the server draws. */
export interface CodeImages {
  QRCODE: string
  EANCODE: string
}

declare module '@/screen_framework/states' {
  interface Opened {
    /** What the code carries, as the hospital names it; the number of the card unless said otherwise. */
    my_qr_code: { qrCodeType?: string }
  }
}

/** The current patient's code for the terminals and counters of a hospital. */
export class QrCodeService extends Live {
  constructor(
    private readonly current: Current,
    private readonly http: HttpServiceBus,
    private readonly message: VumoMessageService,
    private readonly i18n: VumoI18nService,
    private readonly router: Router,
    private readonly filters: FilterChainInvoker,
  ) {
    super()
  }

  /** Opens the code once hospital, login and patient are there, and the card if the code carries one. */
  openQrCode() {
    this.filters.invokeChain({
      id: 'USER_LOGIN_AND_SELECT_HOSPITAL_AND_SELECT_CUSTOM_PATIENT_FILTER',
      token: 'center->MAIN_TAB',
      onFinash: () => this.getQrCode((type) => this.open(type)),
    })
  }

  /** What the current hospital wants the code to carry. */
  private getQrCode(onType: (type: string) => void) {
    const hospitalId = this.current.hospital.id
    this.http.connect<{ qrCodeType?: string } | undefined>({
      url: 'hospitalInform/action/HospitalinforActionC.jspx',
      params: { op: 'queryHospitalParam', hospitalId, paramName: 'qrCodeType' },
      refusal: 'TOAST',
      onSuccess: ({ data }) => onType(data?.qrCodeType || 'CARD_NO'),
      onError: () => this.tellFailure(),
    })
  }

  /** A refusal is shown here; a screen that ends with it shows the loading too. */
  getQrImage(
    hospitalId: string | undefined,
    patientId: string | undefined,
    qrCodeType: string,
    onImages: (images: CodeImages) => void,
    onFail?: () => void,
  ) {
    const fail = () => {
      this.tellFailure()
      onFail?.()
    }
    this.http.connect<CodeImages | undefined>({
      url: 'center/action/QrcodeAction.jspx',
      params: { op: 'queryQrcode', hospitaId: hospitalId, patientId: patientId ?? '', qrCodeType },
      showLoading: !onFail,
      onSuccess: ({ success, data }) => (success && data ? onImages(data) : fail()),
      onError: fail,
    })
  }

  /** Goes on once a card is chosen. */
  withCard(onFinash: () => void) {
    this.filters.invokeChain({
      id: 'USER_LOGIN_AND_SELECT_HOSPITAL_AND_SELECT_CUSTOM_PATIENT_AND_SELECT_CARD_FILTER',
      token: 'my_qr_code',
      onFinash,
    })
  }

  private open(type: string) {
    const show = () => void this.router.go('my_qr_code', { qrCodeType: type })
    if (/CARD_NO|PATIENT_ID/.test(type)) this.withCard(show)
    else show()
  }

  private tellFailure() {
    const content = this.i18n.get('comm_patient_detail.takeQrFail', '获取二维码失败！')
    this.message.broadcast({ content })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    QrCodeService: QrCodeService
  }
}

VumoModule()
  .group('vumo.helvaran.center.qr_code.service')
  .type('service')
  .name('QrCodeService')
  .params([
    'Current',
    'HttpServiceBus',
    'VumoMessageService',
    'VumoI18nService',
    'Router',
    'FilterChainInvoker',
  ])
  .action((...services) => new QrCodeService(...services))
  .build()
