import { isOn } from '@/common/flags'
import { LoadedList } from '@/common/LoadedRecord'
import { ScrollArea } from '@/common/ScrollArea'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { ConversationService } from '../chat/ConversationService'
import { PersonalHomeService } from '../people/PersonalHomeService'
import type { GroupEntry } from './GroupListService'
import { GroupSearchService } from './GroupSearchService'

/** Finds groups by a word. */
export class GroupSearcherController extends Scope {
  words = ''
  /** What the rows were found by. */
  private searched = ''
  private rows?: LoadedList<GroupEntry>
  private readonly area = new ScrollArea(this)

  constructor(
    private readonly router: Router,
    private readonly service: GroupSearchService,
    private readonly people: PersonalHomeService,
    private readonly chats: ConversationService,
  ) {
    super()
  }

  /** null before there was a search. */
  get found() {
    return (this.searched && this.rows) || null
  }

  search() {
    this.area.toTop()
    this.searched = this.words.trim()
    if (this.rows) this.rows.loadOther()
    else if (this.searched)
      this.rows = new LoadedList<GroupEntry>(
        'person',
        (onReply, onError) => {
          if (this.searched) this.service.searchGroupListData(this.searched, onReply, onError)
          else onReply({ success: true, data: null })
        },
        { empty: textsOf('group_search')('empty', '没有找到相关群组') },
      )
  }

  /** Members go on to the chat. */
  open({ groupId }: GroupEntry) {
    this.people.isInGroup(groupId, ({ isInGroup }) => {
      if (isOn(isInGroup)) this.chats.goConversation(groupId)
      else this.router.go('group_details', { groupId })
    })
  }
}

VumoModule()
  .group('vumo.helvaran.patients_group.group_search.controller')
  .type('controller')
  .name('GroupSearcherController')
  .params(['Router', 'GroupSearchService', 'PersonalHomeService', 'ConversationService'])
  .action((...services) => new GroupSearcherController(...services))
  .build()
