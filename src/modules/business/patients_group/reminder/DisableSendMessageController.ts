import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** What a notice says of who may not write in a group for now. */
interface PostingBan {
  groupId?: string
  groupName?: string
  /** Why, and for how long. */
  content?: string
}

declare module '@/screen_framework/states' {
  interface Opened {
    disable_send_message: { disableSendMsgParams?: object }
  }
}

/** Tells a member of a group that they may not write there. */
export class DisableSendMessageController extends Scope {
  readonly data: PostingBan

  constructor(private readonly router: Router) {
    super()
    this.data = router.opened('disable_send_message').disableSendMsgParams ?? {}
  }

  goGroupDetails(groupId: string) {
    this.router.go('group_details', { groupId })
  }
}

VumoModule()
  .group('vumo.helvaran.patients_group.disable_send_message.controller')
  .type('controller')
  .name('DisableSendMessageController')
  .params(['Router'])
  .action((router) => new DisableSendMessageController(router))
  .build()
