/*
 * Narrows a list of group members by typed words and hands the chosen one back to the opener. The
 * members and the `onChosen` callback come in with the screen's opening data, and `groups` filters
 * them anew on each read, so a search has only to store its words and scroll up.
 */
import { ScrollArea } from '@/common/ScrollArea'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { GroupMember } from '../groups/GroupDetailsService'
import { roleOf } from '../im/records'

/** A member by the name that the group knows. */
type NamedMember = GroupMember & { name: string }

declare module '@/screen_framework/states' {
  interface Opened {
    choose_at_members: { members: NamedMember[]; onChosen: (member: NamedMember) => void }
  }
}

/** Whom a message in a group mentions. */
export class ChooseAtMembersController extends Scope {
  searchKey = ''
  private readonly opened
  private readonly area = new ScrollArea(this)

  constructor(private readonly router: Router) {
    super()
    this.opened = router.opened('choose_at_members')
  }

  get groups() {
    // Words of nothing but blanks are trimmed away and match every name; letter case does not
    // count.
    const wanted = this.searchKey.trim().toLowerCase()
    const found = (this.opened.members ?? []).filter(({ name }) => name.toLowerCase().includes(wanted))
    const text = textsOf('choose_at_members')
    // Every role other than 2 goes under the second heading, and a group without a match drops out
    // together with its heading.
    return [
      { heading: text('doctors', '医生'), rows: found.filter(({ accid }) => roleOf(accid) === 2) },
      { heading: text('patients', '患者'), rows: found.filter(({ accid }) => roleOf(accid) !== 2) },
    ].filter(({ rows }) => rows.length)
  }
  isDoctor({ accid }: NamedMember) {
    return roleOf(accid) === 2
  }
  search(words: string) {
    this.searchKey = words
    this.area.toTop()
  }
  chooseMember(member: NamedMember) {
    // The callback runs before the way back, so the name is already in the text when the chat is
    // entered again.
    this.opened.onChosen?.(member)
    this.router.back()
  }
}

VumoModule()
  .group('vumo.helvaran.patients_group.choose_at_members.controller')
  .type('controller')
  .name('ChooseAtMembersController')
  .params(['Router'])
  .action((router) => new ChooseAtMembersController(router))
  .build()
