/*
 * Lets users look one another up by id, by search or in their list of friends, edit how they
 * appear, set remarks and report somebody. Whatever is told of another person is built by known,
 * which joins that person's own data with the caller's remark and friendship, so the same person
 * can read differently to two callers.
 */
import { type Call, operation, Refusal } from '../core/operations'
import { ownAccount } from '../world/accounts'
import { groupOf } from '../world/groups'
import { everybody, friendshipsOf, nameIn, type Person, personOf } from '../world/people'
import { keepPhoto } from '../world/photos'

const ACCOUNT = 'third:userManage/user/accountinfo/'

const ownId = (call: Call) => ownAccount(call).record.USER_ID
/** Somebody as the user knows them. */
function known(call: Call, person: Person) {
  const { friends, remarks } = friendshipsOf(ownId(call))
  const { userId, scUserId, yxUser, userPetname, userPhoto, sex, userRegion } = person
  // The fields are listed one by one, which keeps userPhone out; only the search adds it, and only
  // if it was typed in full.
  return {
    ...{ userId, scUserId, yxUser, rlUser: yxUser, userPetname, userPhoto, sex, userRegion },
    remark: remarks.get(userId) ?? '',
    isMyFriend: friends.includes(userId) ? 1 : 0,
  }
}

operation(`${ACCOUNT}single`, '', (call) => {
  const person = personOf(call.params.userId)
  if (!person) throw new Refusal('该用户不存在')
  return { userInfo: known(call, person) }
})

/** By a part of the nickname or by the whole phone number. */
operation(`${ACCOUNT}search`, '', (call) => {
  const { text = '' } = call.params
  const { remarks } = friendshipsOf(ownId(call))
  // The test for text matters because every string includes the empty one: without it an empty
  // search would list everybody. A search for 138 matches nicknames and the caller's remarks, but
  // no phone that merely begins so.
  const found = everybody().filter(
    ({ userId, userPetname, userPhone }) =>
      userId !== ownId(call) &&
      text &&
      (userPhone === text || userPetname.includes(text) || remarks.get(userId)?.includes(text)),
  )
  return {
    userList: found.map((person) => ({
      ...known(call, person),
      // Nobody learns a number that they did not know.
      userPhone: person.userPhone === text ? text : '',
    })),
  }
})

const ownPerson = (call: Call) => personOf(ownId(call))!
// Compares by identity, so personOf must return the very objects that everybody lists. The user's
// present nickname then does not count as taken.
operation(`${ACCOUNT}checkPetname`, '', (call) => ({
  result: everybody().some(
    (person) => person !== ownPerson(call) && person.userPetname === call.params.userPetname,
  ),
}))
operation(`${ACCOUNT}update/userpetname`, '', (call) => {
  ownAccount(call, call.params.USER_ID)
  const { userPetname, userRegion } = call.params
  const person = ownPerson(call)
  // Empty values are skipped, so name and region can be sent separately.
  if (userPetname) person.userPetname = nameIn(userPetname)
  if (userRegion) person.userRegion = userRegion
})
operation(`${ACCOUNT}update/userphoto`, '', async ({ params, file }) => {
  const person = personOf(params.USER_ID)
  if (!person) throw new Refusal('请先登录')
  person.userPhoto = await keepPhoto(file, `${person.userPetname}的头像`)
  return { userPhoto: person.userPhoto }
})

operation('third:userAtten/getUserNewFriend', '', (call) => ({
  friendList: friendshipsOf(ownId(call)).friends.map((id) => known(call, personOf(id)!)),
}))
operation('third:userAtten/remark/set', '', (call) => {
  const friend = personOf(call.params.scFriendId)
  if (!friend || personOf(call.params.scUserId)?.userId !== ownId(call)) throw new Refusal('该用户不存在')
  // Stored under userId, the key by which known reads it, whatever id the request used for the
  // friend.
  friendshipsOf(ownId(call)).remarks.set(friend.userId, call.params.remark ?? '')
})

operation('third:groupmanage/report', '', (call) => {
  const { reportedUserId, groupId, reportContent = '{}' } = call.params
  if (!personOf(reportedUserId) || (groupId && !groupOf(groupId))) throw new Refusal('举报对象不存在')
  // The content is JSON text of an object and needs one value that is not empty: both {} and an
  // object of empty strings are refused.
  if (!Object.values<string>(JSON.parse(reportContent)).some(Boolean)) throw new Refusal('举报内容不能为空！')
})
