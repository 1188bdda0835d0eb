import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { NameEditor } from '../NameEditor'
import { GroupDetailsService, type GroupInfo } from './GroupDetailsService'

const STATE = 'modify_group_card'

declare module '@/screen_framework/states' {
  interface Opened {
    /** The name that the user bears in the group. */
    modify_group_card: { group: Pick<GroupInfo, 'tid' | 'owner'>; groupCard: string }
  }
}

/** The name of the user in one group. */
export class ModifyGroupCardController extends NameEditor {
  private readonly group

  constructor(
    router: Router,
    message: VumoMessageService,
    private readonly details: GroupDetailsService,
  ) {
    const text = textsOf(STATE)
    const { group, groupCard } = router.opened(STATE)
    const texts = {
      title: text('title', '我的群名片'),
      label: text('label', '群名片'),
      placeholder: text('placeholder', '请输入群名片,最多可输入10个字符'),
      empty: text('empty', '群名片不能为空！'),
      saved: text('saved', '群名片修改成功！'),
    }
    super(router, message, texts, groupCard, 10)
    this.group = group
  }

  protected send(card: string) {
    if (this.group) return this.details.saveGroupCard(this.group, card, () => this.finish())
    // Opened by its address alone.
    this.message.broadcast({ content: textsOf(STATE)('noGroup', '请返回后重新选择群') })
  }
}

VumoModule()
  .group('vumo.helvaran.patients_group.modify_group_card.controller')
  .type('controller')
  .name('ModifyGroupCardController')
  .params(['Router', 'VumoMessageService', 'GroupDetailsService'])
  .action((...services) => new ModifyGroupCardController(...services))
  .build()
