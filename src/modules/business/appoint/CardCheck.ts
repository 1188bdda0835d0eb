import { injector } from '@/screen_framework/injector'
import { Scope } from '@/screen_framework/scope'
import '@/vumo_framework/VumoMessageService'
import '../login/RsaUtilService'

/** Has the patient prove a visit card by its password. */
export class CardCheck extends Scope {
  password = ''

  constructor(
    public number: string,
    /** Undefined: the number is not kept for the next time. */
    public isRemembered?: boolean,
  ) {
    super()
  }

  /** The password comes encrypted; null when the patient gave up. */
  ask(title: string) {
    const message = injector.get('VumoMessageService')
    const text = (key: string, chinese: string) => injector.get('VumoI18nService').get(key, chinese)
    return new Promise<{ number: string; password: string } | null>((resolve) => {
      const confirm = () => {
        const [number, password] = [this.number.trim(), this.password]
        if (!number || !password)
          return message.broadcast({
            content: text('appoint_confirm.notEmptyCard', '就诊卡号或密码不能为空'),
            duration: 3000,
          })
        resolve({ number, password: injector.get('RsaUtilService').getRsaResult(password) })
        message.closePopup()
      }
      message.dialog({
        title,
        template: 'modules/business/appoint/views/delay_views/isVerifyMedicalCard',
        scope: this,
        buttons: [
          { text: text('commonText.cancelMsg', '取消'), click: () => message.closePopup() },
          { text: text('commonText.ensureMsg', '确定'), style: 'ok_button', click: confirm },
        ],
        onClose: () => resolve(null),
      })
    })
  }
}
