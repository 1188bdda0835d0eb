/*
 * Answers requests about patient groups: finding them, showing one with its members, joining,
 * leaving, muting, renaming and reading notices. Every handler works on the shared group objects,
 * where members maps an account to its name in that group and quiet holds the accounts that muted
 * it. Lists send groups through row, while handlers for one group mostly fetch it through asked,
 * or through ownGroup when the user must already belong to it. Changes are made in place, so the
 * next request sees them.
 */
import { type Call, operation, Refusal } from '../core/operations'
import { ownAccount } from '../world/accounts'
import { sexOf } from '../world/departments'
import { type DemoGroup, groupOf, groups, groupsIn, groupsOf } from '../world/groups'
import { doctorBehind, nameIn, patientAccount, personOf, profileOf } from '../world/people'
import { groupNoticesSince } from '../world/group_notices'
import { spellingOf } from '../world/spelling'

/**
 * The operation's name is part of this path, so the second argument of operation stays empty.
 */
const GROUPS = 'third:groupmanage/'

/**
 * Only the number of members goes into a list, not the members themselves.
 */
const row = ({ groupId, tid, groupName, groupLabel, members }: DemoGroup) => ({
  groupId,
  tid,
  groupName,
  groupLabel,
  groupMemberCounts: members.size,
})
/**
 * Members are keyed by this account, not by USER_ID, so every lookup in members or quiet has to go
 * through it.
 */
const own = (call: Call) => patientAccount(ownAccount(call).record.USER_ID)

/**
 * Refuses an unknown or missing ID, so callers can use the result without a check.
 */
function asked(id?: string) {
  const group = groupOf(id)
  if (!group) throw new Refusal('该群组已解散')
  return group
}
/** The asked group, of which the user is a member; they speak for nobody else. */
function ownGroup(call: Call, id?: string, account = own(call)) {
  // An unknown group is refused first, then a foreign account, then a user who hasn't joined. When
  // the caller passes no account, the default is the user's own and the second test passes.
  const group = asked(id)
  if (account !== own(call)) throw new Refusal('无权操作')
  if (!group.members.has(account)) throw new Refusal('您还不是该群成员')
  return { group, account }
}

operation(`${GROUPS}groupListByUser`, '', (call) =>
  groupsOf(ownAccount(call, call.params.userId).record.USER_ID).map(row),
)
operation(`${GROUPS}groupListByUserId`, '', ({ params }) => groupsOf(params.userId).map(row))
operation(`${GROUPS}recommendGroup`, '', ({ params }) => ({
  groupInfs: groupsIn(params.provinceCode, params.cityCode).map(row),
}))
operation(`${GROUPS}queryGroup`, '', ({ params }) => ({
  groupInfs: groups.value
    .filter(({ hospitalId, deptCode }) => hospitalId === params.hospitalId && deptCode === params.deptCode)
    .map(row),
}))
// Name and label are searched as one text. A missing key becomes '', which every text includes, so
// the whole province is listed.
operation(`${GROUPS}group/search`, '', ({ params }) => ({
  groupSearchList: groupsIn(params.provinceCode)
    .filter(({ groupName, groupLabel }) => (groupName + groupLabel).includes(params.searchKey ?? ''))
    .map(row),
}))

operation(`${GROUPS}groupinfo`, '', (call) => {
  const group = groupOf(call.params.groupId)
  // Unlike the other handlers, this one answers an unknown group with an empty object instead of a
  // refusal.
  if (!group) return {}
  const { tid, groupName, owner, announcements, members, quiet } = group
  const account = own(call)
  // Someone who isn't a member gets an empty name here and isInGroup 0.
  const card = members.get(account) ?? ''
  return {
    tid: Number(tid),
    tname: groupName,
    owner,
    announcement: announcements[0]?.title ?? '',
    members: [...members].map(([accid, nick]) => ({ accid, nick, user: profileOf(accid) })),
    groupPetName: card,
    userGroupPetname: card,
    isInGroup: members.has(account) ? 1 : 0,
    muteTeam: quiet.has(account) ? 2 : 1,
  }
})

/**
 * The first capital of the spelling, so ZHANG goes under Z; a name whose spelling begins otherwise
 * goes under '#'.
 */
const letterOf = (name: string) => /^[A-Z]/.exec(spellingOf(name))?.[0] ?? '#'
operation(`${GROUPS}groupMember`, '', (call) => {
  const { groupId, groupName, members } = asked(call.params.groupId)
  // Accounts with no doctor behind them yield an empty list, which flatMap drops.
  const doctors = [...members.keys()].flatMap((account) => doctorBehind(account) ?? [])
  const patients = [...members]
    .filter(([account]) => !doctorBehind(account))
    .map(([yxUser, groupPetname]) => ({ yxUser, groupPetname }))
  // Letters come from the patients present, so no section is empty. '#' sorts before 'A', so it
  // can only be at the front: Z, #, A become #, A, Z and then A, Z, #.
  const letters = [...new Set(patients.map(({ groupPetname }) => letterOf(groupPetname)))].sort()
  // Names that begin with no letter come last.
  if (letters[0] === '#') letters.push(letters.shift()!)
  return {
    groupId,
    groupName,
    memberCount: members.size,
    isInGroup: members.has(own(call)),
    doctorList: doctors.map((doctor) => ({
      yxUser: `hvdr${doctor.DOCTOR_CODE}`,
      userRole: 2,
      doctorName: doctor.DOCTOR_NAME,
      doctorTitle: doctor.DOCTOR_TITLE,
      doctorSex: sexOf(doctor),
      doctorCode: doctor.DOCTOR_CODE,
      deptCode: doctor.DEPT_CODE,
      deptName: doctor.DEPT_NAME,
      hospitalId: doctor.HOSPITAL_ID,
    })),
    patientList: letters.map((showText) => ({
      showText,
      items: patients.filter(({ groupPetname }) => letterOf(groupPetname) === showText),
    })),
  }
})

operation(`${GROUPS}declared/query`, '', ({ params }) => ({
  declaredList: asked(params.groupId).announcements,
}))

operation(`${GROUPS}isInGroup`, '', (call) => {
  const { tid, members } = asked(call.params.groupId)
  return { isInGroup: members.has(own(call)), groupProterties: tid }
})
operation('third:group_manage/group/joinGroupYx', '', (call) => {
  const { members } = asked(call.params.tid)
  const account = own(call)
  // The client names the account it chats with, which must be that of the logged-in user.
  if (account !== call.params.yxUser) throw new Refusal('请重新登录后再加入')
  // Joining again sets the name in the group back to the profile's nick.
  members.set(account, profileOf(account).nick)
  return { msg: '加群成功，请文明交流' }
})
operation(`${GROUPS}removeFromGroup`, '', (call) => {
  const { group, account } = ownGroup(call, call.params.groupId, call.params.yxUser)
  group.members.delete(account)
})
operation(`${GROUPS}isNotice`, '', (call) => {
  const { group, account } = ownGroup(call, call.params.tid, call.params.accid)
  // '1' turns notices on again; any other value mutes the group.
  if (call.params.ope === '1') group.quiet.delete(account)
  else group.quiet.add(account)
})

operation(`${GROUPS}updateUserGroupPetname`, '', (call) => {
  const { group, account } = ownGroup(call, call.params.groupId)
  group.members.set(account, nameIn(call.params.userGroupPetname))
})
/** The own name, and that in every group. */
operation(`${GROUPS}updateUserGroupPetnameAll`, '', (call) => {
  // The person's own name changes first, then the entry in each group, since groups keep their own
  // copy of it.
  const { USER_ID } = ownAccount(call).record
  const name = nameIn(call.params.newPetname)
  personOf(USER_ID)!.userPetname = name
  for (const { members } of groupsOf(USER_ID)) members.set(patientAccount(USER_ID), name)
})

operation('third:messageController/getMessageList', '', (call) =>
  groupNoticesSince(ownAccount(call), call.params.userLastDate),
)
// Counts what getMessageList would return for the same date, so number and list agree.
operation('third:messageController/getMessageNum', '', (call) => ({
  MsgNum: groupNoticesSince(ownAccount(call), call.params.userLastDate).length,
}))
