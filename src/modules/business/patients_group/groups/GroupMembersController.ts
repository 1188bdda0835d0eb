/*
 * Shows who is in a group, filters them by name and opens the chosen person's page. One request
 * brings doctors and patients, which `sections` turns into rows of one shape under headings.
 * `open` then tells the two kinds of row apart by which field is set. What was passed on opening
 * the screen gives the id to load and a title until the reply is there.
 */
import type { LoadedRecord } from '@/common/LoadedRecord'
import { Current } from '@/common/Current'
import { isOn, isSameId } from '@/common/flags'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { userIdOf } from '../im/records'
import { revisited } from '../revisited'
import {
  GroupDetailsService,
  type GroupDoctor,
  type GroupMembers,
  type GroupPatient,
} from './GroupDetailsService'

const STATE = 'group_members'
/** Above the letters stand the doctors. */
export const DOCTORS = '医'
/**
 * Spreading the string gives one entry per character, so there are 28: the doctors' sign, the 26
 * letters and "#".
 */
export const LETTERS = [DOCTORS, ...'ABCDEFGHIJKLMNOPQRSTUVWXYZ#']

/**
 * One row has either `doctor` or `patient`, never both; `text` is the name against which the typed
 * words are matched.
 */
interface MemberRow {
  text: string
  doctor?: GroupDoctor
  patient?: GroupPatient
}

/** Everybody in a group: the doctors first, then the patients by their letters. */
export class GroupMembersController extends Scope {
  readonly members: LoadedRecord<GroupMembers>
  /**
   * `sections` reads this each time it is asked, so a new search needs no request.
   */
  words = ''
  private readonly opened

  constructor(
    private readonly router: Router,
    private readonly current: Current,
    details: GroupDetailsService,
  ) {
    super()
    this.opened = router.opened(STATE)
    this.members = revisited<GroupMembers>((...answer) =>
      details.queryGroupMember(this.opened.groupId ?? '', ...answer),
    )
  }

  /**
   * The loaded record replaces the opening parameters as a whole, not field by field. A group "A"
   * with 12 members gives "A (12)"; without a name the title is empty.
   */
  get title() {
    const { groupName, memberCount } = this.members.data ?? this.opened
    return groupName ? `${groupName} (${memberCount ?? ''})` : ''
  }

  /** Those whose names hold what was typed. */
  get sections() {
    const { doctorList, patientList } = this.members.data ?? {}
    const doctors = (doctorList ?? []).map((doctor): MemberRow => ({ text: doctor.doctorName ?? '', doctor }))
    const sections = (patientList ?? []).map(({ showText, items }) => ({
      group: showText,
      items: items.map((patient): MemberRow => ({ text: patient.groupPetname ?? '', patient })),
    }))
    const words = this.words.trim()
    // Blank input matches every name, because each text includes the empty string. Otherwise " Li
    // " finds "Li Ming" but not "li ming", as only outer spaces are ignored. Sections left without
    // rows are dropped with their headings, the doctors' included.
    return [{ group: DOCTORS, items: doctors }, ...sections]
      .map(({ group, items }) => ({ group, items: items.filter(({ text }) => text.includes(words)) }))
      .filter(({ items }) => items.length)
  }

  /**
   * Doctors go to their own page with the whole record. A patient's id has to be derived from the
   * account first, and the user's own row leads to their settings rather than to a profile.
   */
  open({ doctor, patient }: MemberRow) {
    if (doctor) return void this.router.go('my_doctor_details', { doctorInfo: doctor })
    const userId = userIdOf(patient?.yxUser ?? '')
    if (isSameId(userId, this.current.user.USER_ID)) return void this.router.go('personal_setting')
    // Rows are made only from loaded data, so it is present here. The group is named to the
    // profile only if the user belongs to it.
    const { groupId, isInGroup } = this.members.data!
    this.router.go('personal_home', { userId, fromGroupId: isOn(isInGroup) ? groupId : undefined })
  }
}

VumoModule()
  .group('vumo.helvaran.patients_group.group_members.controller')
  .type('controller')
  .name('GroupMembersController')
  .params(['Router', 'Current', 'GroupDetailsService'])
  .action((...services) => new GroupMembersController(...services))
  .build()
