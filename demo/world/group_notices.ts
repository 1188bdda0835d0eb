/*
 * Makes up the messages that the server of the patient groups has for an account. noticesFor
 * builds them from the user's first group, its doctor, another group and another person;
 * groupNoticesSince keeps that list for each user and returns those newer than a given time.
 */
import dayjs from 'dayjs'
import { store } from '../core/operations'
import type { Account } from './accounts'
import { groups, groupsOf } from './groups'
import { doctorBehind, everybody } from './people'

/** What the server of the patient groups has to tell an account. */
function noticesFor(userId: string) {
  // A user without a group gets no messages at all.
  const [own] = groupsOf(userId)
  if (!own) return []
  // Needs a group that the user has not joined, because its name and id go into a text below.
  // Members are keyed by "hvpa" and the user's id.
  const other = groups.value.find(({ members }) => ![...members.keys()].includes(`hvpa${userId}`))!
  const doctor = doctorBehind(own.owner)!
  const friend = everybody().find((person) => person.userId !== userId)!
  // The data is turned into JSON twice, so the reader has to parse MESSAGE_PARAMETER and then the
  // URL_DATA inside it.
  const link = (key: string, data: object) => ({
    URL_FLAG: '1',
    URL_NEW: key,
    MESSAGE_PARAMETER: JSON.stringify({ URL_DATA: JSON.stringify(data) }),
  })
  const texts: [type: number, title: string, text: string, link?: object][] = [
    [1, '欢迎加入患者群', `您已加入“${own.groupName}”，请先了解群里的约定。`, link('welcome_to_group', {})],
    [2, '群里有新公告', `“${own.groupName}”发布了新公告。`, link('group_chat', { groupId: own.groupId })],
    [
      2,
      '推荐给您的群',
      `“${other.groupName}”也许对您有帮助。`,
      link('group_chat', { groupId: other.groupId }),
    ],
    [3, '新的朋友', `${friend.userPetname}已添加您为好友。`, link('new_friends', {})],
    [
      4,
      '医生给您留言',
      `${doctor.DOCTOR_NAME}医生想了解您最近的血压。`,
      link('conversation', { userRole: 2, rlUser: own.owner, doctorName: doctor.DOCTOR_NAME }),
    ],
    [
      4,
      '好友给您留言',
      `${friend.userPetname}向您问好。`,
      link('conversation', { userRole: 1, userId: friend.userId }),
    ],
    [6, '群友点赞', '您分享的饮食记录得到了3个赞。'],
  ]
  // Each message is an hour older than the one before. The link is spread last so that its
  // URL_FLAG "1" replaces the default "0"; the message about praise has no link and keeps "0". Ids
  // run from 7001 to 7007 for every user.
  return texts.map(([MESSAGE_TYPE, MESSAGE_TITLE, MESSAGE_DESCRIPTION, target], place) => ({
    MESSAGE_ID: String(7001 + place),
    ...{ MESSAGE_TYPE, MESSAGE_TITLE, MESSAGE_DESCRIPTION, READ_FLAG: 0, URL_FLAG: '0', USER_ID: userId },
    CREATE_DATE: dayjs()
      .subtract(place + 1, 'hour')
      .format('YYYY/MM/DD HH:mm:ss'),
    ...target,
  }))
}

const known = store(() => new Map<string, ReturnType<typeof noticesFor>>())

/** Newer than a date, which the app writes with hyphens. */
export function groupNoticesSince({ record }: Account, date = '') {
  const { USER_ID } = record
  // The first list is kept, an empty one too. Built anew at each call, the messages would get
  // fresh times and keep coming back as new.
  const all = known.value.get(USER_ID) ?? noticesFor(USER_ID)
  known.value.set(USER_ID, all)
  // With hyphens on both sides the texts compare in order of time. An empty date returns
  // everything, and a message of exactly the given second is left out.
  return all.filter(({ CREATE_DATE }) => CREATE_DATE.replaceAll('/', '-') > date)
}
