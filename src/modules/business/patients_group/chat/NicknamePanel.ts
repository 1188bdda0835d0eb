import { Sending } from '@/common/Sending'
import { textsOf } from '@/common/text'
import { injector } from '@/screen_framework/injector'
import { Scope } from '@/screen_framework/scope'
import '@/vumo_framework/VumoMessageService'
import { nameFault } from '../NameEditor'

/** Asks, before somebody shows in a group under their real name, whether they want to. */
export class NicknamePanel extends Scope {
  fault = ''
  private readonly old: string
  private readonly sending = new Sending()
  private readonly text = textsOf('group_members')

  constructor(
    public name: string,
    /** Calls `onDone` when the name is changed. */
    private readonly save: (name: string, onDone: () => void) => void,
  ) {
    super()
    this.old = name
  }

  /** `onEnd` runs however the panel closes. */
  open(onEnd: () => void) {
    injector.get('VumoMessageService').dialog({
      title: this.text('Title', '请修改或确认您的昵称'),
      template: 'modules/business/patients_group/views/modify_nickName',
      scope: this,
      tapBgToClose: true,
      buttons: [{ text: this.text('send', '确定'), style: 'ok_button', click: () => this.confirm() }],
      onClose: onEnd,
    })
  }

  private confirm() {
    const name = this.name.trim()
    const close = () => injector.get('VumoMessageService').closePopup()
    if (name === this.old) return close()
    this.fault = name ? nameFault(name) : this.text('empty', '昵称不能为空！')
    if (this.fault) return
    this.sending.start(() => this.save(name, close))
  }
}
