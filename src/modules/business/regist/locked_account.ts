import { DeploymentConfig } from '@/app/DeploymentConfig'
import { textsOf } from '@/common/text'
import { injector } from '@/screen_framework/injector'
import { Scope } from '@/screen_framework/scope'
import '@/app/services/OperationMonitor'
import '@/vumo_framework/VumoMessageService'
import '@/vumo_framework/device/VumoPhoneService'

/** The account is on the black list; the notice about it can lead to the feedback. */
export class BlacklistNotice extends Scope {
  readonly blacklistDetail: string

  constructor(
    message = '',
    /** On which page the operation records count a tap on the link. */
    private readonly page: string,
  ) {
    super()
    this.blacklistDetail = message.replace('意见反馈', (link) => `<a onclick="gofeedback()">${link}</a>`)
  }

  gofeedback() {
    injector.get('VumoMessageService').closePopup()
    injector.get('OperationMonitor').record('abouthelv_feedback', this.page)
    injector.get('Router').go('abouthelv_feedback')
  }
}

/** Says over the screen why the account may not do this any more, and whom to turn to; `texts` has the screen's words. */
export function tellLocked(
  screen: Scope,
  message: string | undefined,
  { texts, page }: { texts: string; page: string },
) {
  const messages = injector.get('VumoMessageService')
  const text = textsOf(texts)
  messages.dialog({
    title: text('userError', '账号操作异常'),
    template: 'modules/business/regist/views/delay_views/blacklist_detail',
    scope: Scope.under(screen, () => new BlacklistNotice(message, page)),
    tapBgToClose: true,
    buttons: [
      { text: text('back', '返回'), click: () => messages.closePopup() },
      {
        text: text('callPhone', '拨打电话'),
        style: 'ok_button',
        click: () => injector.get('VumoPhoneService').callOnly(DeploymentConfig.SERVICE_PHONE),
      },
    ],
  })
}
