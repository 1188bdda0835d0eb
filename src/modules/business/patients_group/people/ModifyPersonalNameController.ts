/*
 * Lets the shared name editor change the user's nickname. The constructor hands it the texts, the
 * present name and a limit of 10, and `send` then works in two steps: it asks whether the name is
 * taken, and saves it only after the answer. The editor is finished by the success of the save,
 * not by that of the question.
 */
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { NameEditor } from '../NameEditor'
import { PersonalSettingService } from './PersonalSettingService'

const STATE = 'modify_personal_name'

declare module '@/screen_framework/states' {
  interface Opened {
    modify_personal_name: { personalName: string }
  }
}

/** The user's name in the patient groups, which nobody else bears. */
export class ModifyPersonalNameController extends NameEditor {
  constructor(
    router: Router,
    message: VumoMessageService,
    private readonly service: PersonalSettingService,
  ) {
    // The texts are gathered in locals because `this` cannot be used before super() has run.
    const text = textsOf(STATE)
    const texts = {
      title: text('title', '修改昵称'),
      label: text('label', '昵称'),
      placeholder: text('placeholder', '请输入个人昵称,最多可输入10个字符'),
      empty: text('empty', '个人昵称不能为空！'),
      saved: text('saved', '个人昵称修改成功！'),
    }
    super(router, message, texts, router.opened(STATE).personalName, 10)
  }

  protected send(name: string) {
    // A taken name ends in a complaint and is not sent for saving.
    this.service.isExistsNickName(name, (isTaken) => {
      if (isTaken) this.complain(textsOf(STATE)('taken', '该昵称已存在，请重新设置！'))
      else this.service.doModifyNickName(name, '', () => this.finish())
    })
  }
}

VumoModule()
  .group('vumo.helvaran.patients_group.modify_personal_name.controller')
  .type('controller')
  .name('ModifyPersonalNameController')
  .params(['Router', 'VumoMessageService', 'PersonalSettingService'])
  .action((...services) => new ModifyPersonalNameController(...services))
  .build()
