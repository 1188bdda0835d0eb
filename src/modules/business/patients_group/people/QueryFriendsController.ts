import { LoadedList } from '@/common/LoadedRecord'
import { ScrollArea } from '@/common/ScrollArea'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { ContractsListService, type FoundUser } from './ContractsListService'

/** Finds other patients by their nickname or phone number. */
export class QueryFriendsController extends Scope {
  words = ''
  /** What the rows were found by. */
  searched = ''
  private rows?: LoadedList<FoundUser>
  private readonly area = new ScrollArea(this)

  constructor(
    private readonly router: Router,
    private readonly service: ContractsListService,
    listeners: VumoListenerRegister,
  ) {
    super()
    // A remark may have been set meanwhile.
    listeners.regist({ when: 'ENTER', direction: 'back', action: () => this.found?.load() })
  }

  /** null before there was a search. */
  get found() {
    return (this.searched && this.rows) || null
  }

  /** The part of a nickname to point out: none in the name of the one whose number was typed. */
  get matched() {
    const [first, second] = this.found?.data ?? []
    return !second && first?.userPhone === this.searched ? '' : this.searched
  }

  search() {
    this.area.toTop()
    this.searched = this.words.trim()
    if (this.rows) this.rows.loadOther()
    else if (this.searched)
      this.rows = new LoadedList<FoundUser>(
        'person',
        (onReply, onError) => {
          if (this.searched) this.service.queryFriends(this.searched, onReply, onError)
          else onReply({ success: true, data: null })
        },
        { empty: textsOf('query_friends')('empty', '没有找到相关用户') },
      )
  }

  open({ userId }: FoundUser) {
    this.router.go('personal_home', { userId })
  }
}

VumoModule()
  .group('vumo.helvaran.patients_group.query_friends.controller')
  .type('controller')
  .name('QueryFriendsController')
  .params(['Router', 'ContractsListService', 'VumoListenerRegister'])
  .action((...services) => new QueryFriendsController(...services))
  .build()
