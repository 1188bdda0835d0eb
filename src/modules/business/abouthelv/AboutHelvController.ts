/*
 * Holds what the screen about the app shows and does: version, hotline, web site, sharing and a QR
 * code of the download address. On creation it asks for the number of the text messages, draws the
 * code if there is an address and, except on iOS, asks the shell a little later whether a newer
 * version exists. That answer decides what `hasNewVersion` and `checkVersion` do. The registration
 * at the end hands in the services.
 */
import { AppConfig } from '@/app/AppConfig'
import { DeploymentConfig } from '@/app/DeploymentConfig'
import { isCode } from '@/common/flags'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoPhoneService } from '@/vumo_framework/device/VumoPhoneService'
import { VumoVersionCheckService } from '@/vumo_framework/device/VumoVersionCheckService'
import { VumoEnv } from '@/vumo_framework/VumoEnv'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { VumoUtilsService } from '@/vumo_framework/VumoUtilsService'
import { AboutHelvService } from './AboutHelvService'

const { APP_DOWNLOAD_URL, PRODUCT_PAGE, SERVICE_PHONE } = DeploymentConfig

/** The app itself: its version, and how to reach those who make it. */
export class AboutHelvController extends Scope {
  readonly version = AppConfig.VERSION
  readonly shareParams = [APP_DOWNLOAD_URL, '岚禾诊—移动互联时代的就医方式', '就医全流程，岚禾全搞定。']
  readonly hotline = SERVICE_PHONE
  readonly hasSite = !!PRODUCT_PAGE
  hasShareMenu = false
  /** 1: there is a newer one. */
  private versionState: number | string = 0
  /**
   * Empty until the service answers, and also when the answer has no number.
   */
  smsNumber = ''
  /** Where others get the app, as a picture. */
  code = ''
  private readonly text = textsOf('abouthelv')

  constructor(
    service: AboutHelvService,
    private readonly env: VumoEnv,
    private readonly versions: VumoVersionCheckService,
    private readonly message: VumoMessageService,
    private readonly phone: VumoPhoneService,
    private readonly router: Router,
    utils: VumoUtilsService,
  ) {
    super()
    service.getSms(({ data }) => (this.smsNumber = data ?? ''))
    if (APP_DOWNLOAD_URL) void this.drawCode()
    // On iOS the shell is not asked, so `versionState` stays 0.
    if (env.PLATFORM === 'ios') return
    const keep = (state: number | string) => (this.versionState = state)
    const timer = utils.delay({ action: () => versions.getShellVersionState(keep, () => {}), time: 100 })
    // Whoever leaves within the 100 milliseconds causes no request; one that has already left is
    // not called back.
    this.$onDestroy(() => utils.cancelDelay(timer))
  }

  /**
   * The shell may answer with 1 or "1"; `isCode` takes both.
   */
  get hasNewVersion() {
    return isCode(this.versionState, 1)
  }
  /**
   * State 0 means that nothing newer is known, which includes that no answer has come yet. Any
   * other state inside the shell leaves the check to the version service; outside it there is only
   * the message.
   */
  checkVersion() {
    if (this.env.IS_IN_DEVICE && !isCode(this.versionState, 0)) this.versions.checkVersionOnly()
    else this.message.broadcast({ content: this.text('newVersionTips', '已是最新版本！') })
  }

  /** Only the shell's plugins can. */
  get canShare() {
    return !!this.env.IS_IN_DEVICE
  }

  callHotline() {
    this.phone.callOnly(SERVICE_PHONE)
  }
  openSite() {
    this.router.go('other_web_url', { webUrl: PRODUCT_PAGE, name: this.text('appName', '岚禾诊') })
  }

  /** Who has the app needs no other. */
  readCode() {
    if (this.env.IS_IN_DEVICE) return
    const text = textsOf('commonText')
    this.message.confirm({
      title: text('warmTipMsg', '温馨提示'),
      content: text('selectCardMsg', '是否识别二维码'),
      okText: text('selectOk', '确定'),
      cancelText: text('selectCancel', '取消'),
      // Leaves the page for the download address; a refusal does nothing.
      onSelect: (isOk) => isOk && location.assign(APP_DOWNLOAD_URL),
    })
  }
  /**
   * The drawing code is loaded only when there is an address to draw. Until it arrives `code` is
   * empty, and the constructor does not wait for it.
   */
  private async drawCode() {
    const { qrCode } = await import('@/common/code_pictures')
    this.code = qrCode(APP_DOWNLOAD_URL)
  }
}

// The names must stand in the order of the constructor's parameters, as they are passed on by
// position.
VumoModule()
  .group('vumo.helvaran.abouthelv.controller')
  .type('controller')
  .name('AboutHelvController')
  .params([
    'AboutHelvService',
    'VumoEnv',
    'VumoVersionCheckService',
    'VumoMessageService',
    'VumoPhoneService',
    'Router',
    'VumoUtilsService',
  ])
  .action((...services) => new AboutHelvController(...services))
  .build()
