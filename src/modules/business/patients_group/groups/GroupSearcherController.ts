import { isOn } from '@/common/flags'
import { followPerson } from '@/common/follow_person'
import { LoadedRecord } from '@/common/LoadedRecord'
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
  /** null before there was a search. */
  found: LoadedRecord<GroupEntry[]> | null = null
  private readonly area = new ScrollArea(this)

  constructor(
    private readonly router: Router,
    private readonly service: GroupSearchService,
    private readonly people: PersonalHomeService,
    private readonly chats: ConversationService,
  ) {
    super()
    followPerson(this, { forget: () => (this.found = null), load: () => this.search() })
  }

  search() {
    this.area.toTop()
    const words = this.words.trim()
    const notFound = textsOf('group_search')('empty', '没有找到相关群组')
    this.found = words
      ? new LoadedRecord<GroupEntry[]>(
          'todo',
          (...answer) => this.service.searchGroupListData(words, ...answer),
          { empty: notFound },
        )
      : null
  }

  /** Members go on to the chat. */
  open({ groupId }: GroupEntry) {
    this.people.isInGroup(
      groupId,
      this.whileShown(({ isInGroup }) => {
        if (isOn(isInGroup)) this.chats.goConversation(groupId)
        else this.router.go('group_details', { groupId })
      }),
    )
  }
}

VumoModule()
  .group('vumo.helvaran.patients_group.group_search.controller')
  .type('controller')
  .name('GroupSearcherController')
  .params(['Router', 'GroupSearchService', 'PersonalHomeService', 'ConversationService'])
  .action((...services) => new GroupSearcherController(...services))
  .build()
