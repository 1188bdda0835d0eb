import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { ServerResult } from '@/app/HttpServiceBusService'
import type { CardInfo, HospitalInfo } from '@/common/records'
import type { Router } from '@/screen_framework/router'
import { Live } from '@/screen_framework/scope'
import { FilterChainInvoker } from '@/vumo_framework/FilterChainInvoker'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** The current patient's code for the terminals and counters of a hospital. */
export class QrCodeService extends Live {
  /** What the code carries, as the hospital names it. */
  qrCodeType = 'CARD_NO'

  constructor(
    private readonly http: HttpServiceBus,
    private readonly caches: CacheServiceBus,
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
      onFinash: () => {
        const hospital = this.caches
          .getStorageCache()
          .get<HospitalInfo>(CACHE_CONSTANTS.STORAGE_CACHE.HOSPITAL_INFO)
        this.getQrCode(
          hospital?.id,
          ({ success, data }) => success && this.open(data?.qrCodeType || 'CARD_NO'),
        )
      },
    })
  }

  getQrCode(
    hospitalId: string | undefined,
    onReply: (reply: ServerResult<{ qrCodeType?: string } | undefined>) => void,
  ) {
    this.http.connect<{ qrCodeType?: string } | undefined>({
      url: 'hospitalInform/action/HospitalinforActionC.jspx',
      params: { op: 'queryHospitalParam', hospitalId, paramName: 'qrCodeType' },
      onSuccess: onReply,
      onError: () =>
        this.message.broadcast({
          content: this.i18n.get('comm_patient_detail.takeQrFail', '获取二维码失败！'),
        }),
    })
  }

  private open(type: string) {
    const { CURRENT_CARD_INFO } = CACHE_CONSTANTS.MEMORY_CACHE
    const needsCard = /CARD_NO|PATIENT_ID/.test(type)
    if (needsCard && !this.caches.getMemoryCache().get<CardInfo>(CURRENT_CARD_INFO)?.USER_VS_ID)
      return this.offerCards()
    this.qrCodeType = type
    this.router.go('my_qr_code')
  }

  private offerCards() {
    this.message.confirm({
      title: this.i18n.get('commonText.warmTipMsg', '温馨提示'),
      content: this.i18n.get('commonText.selectCardMsg', '该项业务需要您先添加就诊卡信息'),
      okText: this.i18n.get('commonText.selectOk', '前往添加'),
      cancelText: this.i18n.get('commonText.selectCancel', '以后再说'),
      onSelect: (isOk) => isOk && this.router.go('patient_card_select'),
    })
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
    'HttpServiceBus',
    'CacheServiceBus',
    'VumoMessageService',
    'VumoI18nService',
    'Router',
    'FilterChainInvoker',
  ])
  .action((...services) => new QrCodeService(...services))
  .build()
