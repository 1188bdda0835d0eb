/*
 * Plays the messaging service for the app's kit and supplies the names and pictures of users and
 * groups. The kit sends every question to one operation, with the name of an entry in answers, the
 * account, the device and one further value; the entry passes them on to the world's messaging,
 * which holds the state. A second table, happenings, changes that state from outside, by request
 * or from the buttons of a small page.
 */
import type { KitScene } from '../../src/modules/business/patients_group/im/kit'
import { operation } from '../core/operations'
import { escapeHtml, page } from '../core/pages'
import { groupOf } from '../world/groups'
import * as service from '../world/messaging'
import { accountByPhone } from '../world/accounts'
import { friendshipsOf, patientAccount, personOf, profileOf } from '../world/people'
import { hospitalLogo } from '../world/pictures'

// What the server of the patient groups knows of messaging accounts, and the messaging service itself.

operation('third:userManage/getUsersYxInfo', '', ({ params, userId }) => {
  const accounts = JSON.parse(params.yxUsersArray ?? '[]') as string[]
  // Without a signed-in user there are no remarks, and the plain names are used.
  const remarks = userId && friendshipsOf(userId).remarks
  const named = accounts.map((account) => {
    const { nick, icon } = profileOf(service.bare(account))
    const remark = remarks && remarks.get(personOf(account)?.userId ?? '')
    // The user's own remark for somebody comes before that person's name; an empty remark counts
    // as none. The key is the account just as it was sent, so the app can look it up again.
    return [account, { userPetname: remark || nick, userPhoto: icon }]
  })
  return Object.fromEntries(named)
})
operation('third:group_manage/group/getYxGroupsInfo', '', ({ all, params }) => {
  // Ids of unknown groups are dropped, so the answer may hold fewer entries than were asked for.
  const found = all('yxGroupIds').flatMap((id) => groupOf(id) ?? [])
  const named = found.map(({ tid, groupName, quiet }) => {
    // 2 for a user who has silenced the group, 1 for everyone else.
    const muteTeam = quiet.has(params.yxUser ?? '') ? 2 : 1
    return [tid, { icon: hospitalLogo(groupName, '#1d8f86'), tname: groupName, muteTeam }]
  })
  return Object.fromEntries(named)
})

const PAGE = 100

interface History {
  scene: KitScene
  to: string
  limit?: number
  endTime?: number
  lastMsgId?: string
}

/** What the kit can ask; the first thing that each answer needs is who asks. */
const answers = {
  // All entries take account, device and one value in this order, since they are called without
  // knowing which one it is. An underscore marks what an entry does not need.
  connect: (account: string, device: string) => service.connect(account, device),
  disconnect: (_: string, device: string) => service.disconnect(device),
  news: (_: string, device: string) => service.newsFor(device),
  kick: (_: string, __: string, devices: string[]) => service.kick(devices),
  // from comes after the draft, so the sender is the asking account whatever the draft contains.
  send: (account: string, device: string, draft: Omit<service.Draft, 'from'>) =>
    service.send(device, { ...draft, from: account }),
  recall: (account: string, _: string, idServer: string) => service.recall(account, idServer),
  history: (account: string, _: string, { scene, to, limit = PAGE, endTime, lastMsgId }: History) => {
    const messages = service.messagesOf(account, scene, to)
    // Gives -1 when no last message is named or it is not in this conversation; the search then
    // starts from the newest message.
    const held = messages.findIndex(({ idServer }) => idServer === lastMsgId)
    // Only what lies before the last message held is kept, so a next page does not repeat it even
    // when several messages share one time. endTime itself is still included.
    const older = (held < 0 ? messages : messages.slice(0, held)).filter(
      ({ time }) => !endTime || time <= endTime,
    )
    // Takes the messages nearest the end and turns them round: of 250 with the usual limit,
    // numbers 250 down to 151.
    return older
      .slice(-limit)
      .reverse()
      .map((message) => service.seenBy(account, message))
  },
  sessions: (account: string) => service.sessionsOf(account),
  sync: (account: string, _: string, since: number) => service.syncFor(account, since),
  take: (account: string, _: string, had: [sessionId: string, time: number][]) =>
    had.forEach(([sessionId, time]) => service.take(account, sessionId, time)),
  look: (account: string, device: string, sessionId: string | null) =>
    service.look(account, device, sessionId),
  read: (account: string, _: string, sessionId: string) => service.read(account, sessionId),
  // The same call as read, with a further true.
  receipt: (account: string, _: string, sessionId: string) => service.read(account, sessionId, true),
  hide: (account: string, _: string, sessionId: string) => service.hide(account, sessionId),
}
export type Answers = typeof answers

operation('third:demo/messaging', '', ({ body }) => {
  const { ask, account, device, about } = JSON.parse(body) as {
    ask: keyof Answers
    account: string
    device: string
    about: never
  }
  // Checked before the question is looked at, so for an account that is cut off nothing reaches
  // the service, not even a connect, until it is restored.
  if (service.isCut(account)) return { isCut: true }
  // An entry that returns nothing answers null, because JSON would leave out an undefined field.
  return { answer: answers[ask](account, device, about) ?? null }
})

/** What can be made to happen to an account, from the page below and from tests. */
const happenings = {
  cut: ['断开网络', (account) => service.world.value.cut.add(account)],
  restore: ['恢复网络', (account) => service.world.value.cut.delete(account)],
  elsewhere: ['在其他设备登录', (account) => service.takeOver(account)],
  doctor: ['医生发来消息', (account) => service.writeAsDoctor(account)],
  picture: ['医生发来图片', (account) => service.writeAsDoctor(account, 'picture')],
  recall: ['医生撤回一条消息', (account) => service.writeAsDoctor(account, 'recall')],
  read: ['医生已读', (account) => service.readAsDoctor(account)],
  group: ['群里有三人发言', (account) => service.talkInGroup(account)],
  mention: ['群里有人@我', (account) => service.mentionInGroup(account)],
  mute: ['在群里被禁言', (account) => service.mute(account, true)],
  unmute: ['解除禁言', (account) => service.mute(account, false)],
  fill: ['与医生有 5000 条记录', (account) => service.fillUp(account, 5000)],
} satisfies Record<string, [label: string, act: (account: string) => unknown]>

operation('third:demo/messaging/happen', '', ({ params }) => {
  // The phone has to belong to an existing account, and what has to be a key of happenings.
  const account = patientAccount(accountByPhone(params.phone)!.record.USER_ID)
  const [, act] = happenings[params.what as keyof typeof happenings]
  // The result of the act is not passed on; the caller learns only that the request succeeded.
  act(account)
})

// The buttons are made from happenings, with the key as value and the label as text, so a new
// entry there appears here by itself. The script sends the key and the phone number to the
// operation above and shows whether it went well.
page(
  '/demo/messaging',
  () => `<p>账号 <input id="phone" value="13800138000"> <output id="done"></output></p>
    ${Object.entries(happenings)
      .map(([what, [label]]) => `<button value="${what}">${escapeHtml(label)}</button>`)
      .join('\n')}
    <p>医生会回复文字；消息里有“图”时回图片，有“撤回”时先发后撤回。群里每条消息都有人接话。</p>
    <style>button, input { font: inherit; padding: 8px 12px; margin: 4px 0 }</style>
    <script>onclick = async ({ target: { value, textContent } }) => {
      if (!textContent) return
      const about = new URLSearchParams({ what: value, phone: phone.value })
      const { ok } = await fetch('/hv_sufferers_circle/demo/messaging/happen?' + about)
      done.textContent = textContent + (ok ? '：已完成' : '：没有成功')
    }</script>`,
  '即时消息',
)
