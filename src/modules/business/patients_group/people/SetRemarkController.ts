/*
 * Edits what the user calls a friend, on top of the shared name editor. The field starts with the
 * remark, or with the nickname if there is none, and an emptied field may be saved to remove the
 * remark. After a success the friend's entry among the chat sessions is renamed before the editor
 * finishes.
 */
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { SessionListService } from '../im/SessionListService'
import { NameEditor } from '../NameEditor'
import type { GroupUser } from './PersonalHomeService'
import { SetRemarkService } from './SetRemarkService'

const STATE = 'set_remark'

declare module '@/screen_framework/states' {
  interface Opened {
    set_remark: { friendInfo: GroupUser }
  }
}

/** What the user calls a friend; nothing: their nickname. */
export class SetRemarkController extends NameEditor {
  private readonly friend

  constructor(
    router: Router,
    message: VumoMessageService,
    private readonly service: SetRemarkService,
    private readonly sessions: SessionListService,
  ) {
    // Locals, because `this` is not available before super().
    const text = textsOf(STATE)
    const { friendInfo } = router.opened(STATE)
    const texts = {
      title: text('title', '设置备注'),
      label: text('label', '备注名'),
      placeholder: text('placeholder', '添加备注名'),
    }
    super(router, message, texts, friendInfo?.remark ?? '')
    this.friend = friendInfo
    // Filled in after super(), so `old` still stands for the missing remark. The nickname then
    // differs from it and can be saved as a remark right away.
    this.name ||= friendInfo?.userPetname ?? ''
  }

  override get maySave() {
    // With the old remark 'A', the name 'A' cannot be saved, while 'B' and an empty name can.
    return !!this.friend && (!this.name || this.name !== this.old)
  }

  protected send(remark: string) {
    const { friend } = this
    if (!friend) return
    this.service.setRemark(friend, remark, () => {
      // Without a remark the session falls back to the nickname. A friend without a messaging
      // account has no session to rename.
      if (friend.yxUser) this.sessions.change(friend.yxUser, { petname: remark || friend.userPetname })
      this.finish()
    })
  }
}

VumoModule()
  .group('vumo.helvaran.patients_group.set_remark.controller')
  .type('controller')
  .name('SetRemarkController')
  .params(['Router', 'VumoMessageService', 'SetRemarkService', 'SessionListService'])
  .action((...services) => new SetRemarkController(...services))
  .build()
