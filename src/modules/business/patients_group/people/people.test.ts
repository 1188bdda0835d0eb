/*
 * Drives the screens about people through a started app and a demo server, from their controllers
 * instead of their views. Each test starts an app of its own, acts on a controller and lets
 * `app.pass()` run the pending work before it looks at the outcome. `shown` gives the controller
 * of the screen that is open at that moment, so it has to be asked again after each change of
 * screen.
 */
import { setFault } from '@demo/core/operations'
import { personOf } from '@demo/world/people'
import { expect, it, vi } from 'vitest'
import { startWithAccount } from '../testing'
import type { PersonalChatController } from '../chat/PersonalChatController'
import type { GroupDetailsController } from '../groups/GroupDetailsController'
import type { GroupMembersController } from '../groups/GroupMembersController'
import type { ModifyPersonalNameController } from './ModifyPersonalNameController'
import type { PatientsReportController } from './PatientsReportController'
import type { PersonalHomeController } from './PersonalHomeController'
import type { PersonalSettingController } from './PersonalSettingController'
import type { QueryFriendsController } from './QueryFriendsController'
import type { SetRemarkController } from './SetRemarkController'

/**
 * FIRST is found by the phone number and reported below; SECOND is a friend who starts out with a
 * remark.
 */
const [FIRST, SECOND] = ['810001', '810002']

it('goes from member to member until the second group, and step by step back', async () => {
  const { app, shown } = await startWithAccount()
  const openMember = async (name: string) => {
    const members = shown<GroupMembersController>()
    // The members are grouped in sections, so they are flattened before one is looked up by the
    // displayed name.
    members.open(members.sections.flatMap(({ items }) => items).find(({ text }) => text === name)!)
    await app.pass()
    return shown<PersonalHomeController>()
  }
  await app.go('group_members', { groupId: 'gg1001' })
  const first = await openMember('恩恩妈妈')
  first.openGroup(first.groups!.data!.at(-1)!)
  await app.pass()
  shown<GroupDetailsController>().goMembers()
  await app.pass()
  const second = await openMember('桂花糕')
  expect(second.user.data!.userPetname).toBe('桂花糕')
  // Null, not an empty list: at the end of the way the groups are never asked for, so nobody can
  // go on from here without end.
  expect(second.groups).toBeNull()

  // Each name is noted after the step back, so the second home screen, where the walk starts, is
  // not among them.
  const way = []
  while (app.router.behind) {
    app.router.back()
    await app.pass()
    way.push(app.router.name)
  }
  // Only the four steps between the two members matter; what lay behind the first list is left
  // out.
  expect(way.slice(0, 4)).toEqual(['group_members', 'group_details', 'personal_home', 'group_members'])
})

it('calls a friend by a remark, and by their nickname once that is emptied', async () => {
  const { app, shown } = await startWithAccount()
  // This controller stays in use while the editor opens and closes above it, and its person has to
  // be current after each return.
  const home = await app.go<PersonalHomeController>('personal_home', { userId: SECOND })
  const open = async () => {
    home.changeRemark()
    await app.pass()
    return shown<SetRemarkController>()
  }
  let editor = await open()
  // The field holds the remark unchanged, so there is nothing to save.
  expect([editor.name, editor.maySave]).toEqual(['同病房的桂花姐', false])
  editor.name = ''
  expect(editor.maySave).toBe(true)
  editor.save()
  await app.pass()
  expect(home.user.data!.remark).toBeFalsy()
  editor = await open()
  // The remark is gone, so the nickname is filled in, and it may be saved as a remark although
  // nobody typed it.
  expect([editor.name, editor.maySave]).toEqual(['八月桂花', true])
  editor.save()
  await app.pass()
  expect(home.user.data!.remark).toBe('八月桂花')

  // The talk with her, and back to it from her page.
  home.sendMessage()
  await app.pass()
  const chat = shown<PersonalChatController>()
  // Opened from the chat, so the chat is right behind this page and going back has to hand the
  // person over.
  const again = await app.go<PersonalHomeController>('personal_home', {
    userId: SECOND,
    fromGroupId: 'gg1001',
  })
  // Set through the service and not the editor, so no session is renamed and the new remark can
  // reach the chat only by way of this page.
  app.get('SetRemarkService').setRemark(again.user.data!, '桂花姐', () => again.user.load())
  await app.pass()
  app
    .get('VumoListenerRegister')
    .queryHandler('personal_home', 'HARDWARE_BACK')!
    .action({ stopAction() {} })
  await app.pass()
  // The chat must be the same controller as before, not a new one, and must show the new remark.
  expect([shown<PersonalChatController>() === chat, chat.receiverInfo.remark]).toEqual([true, '桂花姐'])
})

it('finds patients by a part of their nickname or by their whole number', async () => {
  const { app } = await startWithAccount()
  const screen = await app.go<QueryFriendsController>('query_friends')
  const find = async (words: string) => {
    screen.words = words
    screen.search()
    await app.pass()
    return [screen.found?.data?.map(({ userPetname }) => userPetname) ?? null, screen.matched]
  }
  // The blanks around the words are cut off, and with two people found the searched part is
  // pointed out.
  expect(await find(' 桂花 ')).toEqual([['八月桂花', '桂花糕'], '桂花'])
  // The only one found has exactly this number, so no part of the name is pointed out.
  expect(await find(personOf(FIRST)!.userPhone)).toEqual([['阿山'], ''])
  // Blanks alone are no search: the earlier rows disappear instead of staying under an empty
  // field.
  expect(await find('  ')).toEqual([null, ''])
})

it('reports somebody with what was chosen at that moment', async () => {
  const { app, toast } = await startWithAccount()
  const record = { reportedUserId: FIRST, formGroupId: 'gg1001' }
  const screen = await app.go<PatientsReportController>('patients_report', record)
  // hasOther is still false, so this text does not count and the first submit is turned down.
  screen.otherReason = '不再要说的'
  screen.submit()
  await app.pass()
  expect(toast()).toBe('举报内容不能为空！')
  // zzmg is toggled twice and so is off again; sxqz and ggsr remain.
  for (const reason of ['sxqz', 'zzmg', 'ggsr', 'zzmg'] as const) screen.toggle(reason)
  const asked: string[] = []
  // fetch is replaced only around submit, which reaches it before it returns. The real one is put
  // back at once, and the request still goes through it.
  const { fetch } = globalThis
  globalThis.fetch = (address, init) => {
    asked.push(decodeURIComponent(String(address)))
    return fetch(address, init)
  }
  screen.submit()
  globalThis.fetch = fetch
  await app.pass()
  // The fields stand in the order of the table, not of the toggling, and the text that was not
  // ticked is missing.
  expect(asked[0]).toContain(
    '{"sqds":"","zzmg":"","sxqz":"涉嫌欺诈","ggsr":"广告骚扰","blkb":"","otherReason":""}',
  )
  expect(toast()).toBe('举报成功！')
})

it('gives the user a nickname that nobody else bears', async () => {
  const { app, toast, shown } = await startWithAccount()
  const profile = await app.go<PersonalSettingController>('personal_setting')
  profile.changeName()
  await app.pass()
  const editor = shown<ModifyPersonalNameController>()
  editor.name = '大海'
  editor.save()
  await app.pass()
  // A taken name leaves the editor open, so another can be tried in it.
  expect([app.router.name, toast()]).toEqual(['modify_personal_name', '该昵称已存在，请重新设置！'])
  editor.name = '思远'
  editor.save()
  await app.pass()
  expect(profile.shown.userPetname).toBe('思远')
  // The copy on the device has to follow as well, since the profile shows it until the server
  // answers.
  expect(app.get('CacheServiceBus').getStorageCache().get('userActInfo')).toMatchObject({
    userPetname: '思远',
  })
})

it('never keeps the profile of the user before, however late it comes', async () => {
  const { app } = await startWithAccount()
  let arrive = (_: object) => {}
  // Only the next request is held back, with its success callback kept in `arrive`; the requests
  // of the login below go through as usual.
  vi.spyOn(app.get('HttpServiceBus'), 'connect').mockImplementationOnce(
    ({ onSuccess }) => (arrive = onSuccess as never),
  )
  app.get('PersonalSettingService').getPersonalSettingInfo(
    () => {},
    () => {},
  )
  app.get('LoginService').doLogin({ user: '13800138001', pwd: 'demo123' }, undefined)
  await app.pass()
  // The first user's answer comes only now, after somebody else has logged in.
  arrive({ success: true, data: { userPetname: '以前的人' } })
  expect(app.get('PersonalSettingService').stored.userPetname).not.toBe('以前的人')
})

it('keeps a chosen region until the server has it', async () => {
  const { app, toast } = await startWithAccount()
  const profile = await app.go<PersonalSettingController>('personal_setting')
  profile.chooseRegion([
    { value: '810000', text: '香港特别行政区' },
    { value: '810100', text: '香港岛' },
  ])
  setFault('userManage/user/accountinfo/update/userpetname', 'refuse')
  profile.submit()
  await app.pass()
  // A refusal leaves the choice unsaved but in place, so the same submit can simply be repeated.
  expect([toast(), profile.isChanged]).toEqual(['服务器拒绝了请求', true])
  setFault('userManage/user/accountinfo/update/userpetname', null)
  profile.submit()
  await app.pass()
  expect([toast(), profile.isChanged]).toEqual(['修改个人信息成功！', false])
  // Nothing is pending any more, so this name comes from the saved profile. Of the two levels
  // chosen, only the first is in it.
  expect(profile.regionName).toBe('香港特别行政区')
})
