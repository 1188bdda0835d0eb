import { setFault } from '@demo/core/operations'
import { groupOf } from '@demo/world/groups'
import { expect, it } from 'vitest'
import type { DepartmentScreen } from '@/common/DepartmentScreen'
import { startWithAccount } from '../testing'
import type { GroupDetailsController } from './GroupDetailsController'
import type { GroupListController } from './GroupListController'
import type { GroupMembersController } from './GroupMembersController'
import type { GroupSearcherController } from './GroupSearcherController'
import type { ModifyGroupCardController } from './ModifyGroupCardController'
import type { SearchGroupListController } from './SearchGroupListController'

const [OWN, OTHER] = ['gg1001', 'gg1003']

it('joins a group that was searched for and leaves it again, back to where it was found', async () => {
  const { app, toast, answer, shown } = await startWithAccount()
  const search = await app.go<GroupSearcherController>('group_search')
  search.words = ' 糖 '
  search.search()
  await app.pass()
  search.open(search.found!.data![0])
  await app.pass()
  expect(app.router.name).toBe('group_details')
  shown<GroupDetailsController>().joinGroup()
  await app.pass()
  expect([app.router.name, toast()]).toEqual(['conversation', '加群成功，请文明交流'])

  app.router.back()
  await app.pass()
  const details = shown<GroupDetailsController>()
  expect(details.isMember).toBe(true)
  details.quitGroup()
  await answer(true)
  expect(details.isMember).toBe(false)
  expect(groupOf(OTHER)!.members.size).toBe(14)
})

it('goes by what the server has done when the answer is lost', async () => {
  const { app, answer, shown } = await startWithAccount()
  const details = await app.go<GroupDetailsController>('group_details', { groupId: OTHER })
  setFault('group_manage/group/joinGroupYx', 'lose')
  details.joinGroup()
  await app.pass(1000)
  expect(app.router.name).toBe('conversation')
  app.router.back()
  await app.pass()
  setFault('groupmanage/removeFromGroup', 'lose')
  shown<GroupDetailsController>().quitGroup()
  await answer(true)
  await app.pass(1000)
  expect(shown<GroupDetailsController>().isMember).toBe(false)
})

it('leads members from the search right into the chat', async () => {
  const { app } = await startWithAccount()
  const search = await app.go<GroupSearcherController>('group_search')
  search.words = '高血压'
  search.search()
  await app.pass()
  search.open(search.found!.data![0])
  await app.pass()
  expect(app.router.name).toBe('conversation')
})

/** What lies behind the details, whether the user leaves the group there, and where back leads. */
const ways: [behind: string[], group: string, quits: boolean, to: string][] = [
  [['search_group_list'], OTHER, false, 'search_group_list'],
  [['home->MAIN_TAB'], OTHER, false, 'group_list'],
  [['home->MAIN_TAB'], OWN, false, 'conversation'],
  [['search_group_list', 'conversation'], OWN, false, 'conversation'],
  [['search_group_list', 'conversation'], OWN, true, 'search_group_list'],
]
it.each(ways)('leads back from the details: %s, %s', async (behind, groupId, quits, to) => {
  const { app, answer } = await startWithAccount()
  for (const state of behind) await app.go(state)
  const details = await app.go<GroupDetailsController>('group_details', { groupId })
  if (quits) {
    details.quitGroup()
    await answer(true)
  }
  app
    .get('VumoListenerRegister')
    .queryHandler('group_details', 'HARDWARE_BACK')!
    .action({ stopAction() {} })
  await app.pass()
  expect(app.router.name).toBe(to)
})

it('turns the switch back when the server refuses', async () => {
  const { app } = await startWithAccount()
  const details = await app.go<GroupDetailsController>('group_details', { groupId: OWN })
  setFault('groupmanage/isNotice', 'refuse')
  details.switchNotices(false)
  expect(details.hasNotices).toBe(false)
  await app.pass()
  expect(details.hasNotices).toBe(true)
})

it('changes the name in the group that was shown', async () => {
  const { app, toast, shown } = await startWithAccount()
  const details = await app.go<GroupDetailsController>('group_details', { groupId: OWN })
  details.goCard()
  await app.pass()
  const editor = shown<ModifyGroupCardController>()
  for (const [name, complaint] of [
    [' ', '群名片不能为空！'],
    ['思远<b>', '请勿输入中文、英文、数字和空格之外的内容！'],
  ]) {
    editor.name = name
    editor.save()
    await app.pass()
    expect([app.router.name, toast()]).toEqual(['modify_group_card', complaint])
  }
  editor.name = '思远 2'
  editor.save()
  await app.pass()
  expect([app.router.name, details.card]).toEqual(['group_details', '思远 2'])
})

it('leaves an old name with other characters as it is', async () => {
  const { app, toast } = await startWithAccount()
  const record = { group: { tid: '66001' }, groupCard: '老陈（心内科）' }
  const editor = await app.go<ModifyGroupCardController>('modify_group_card', record)
  editor.save()
  expect(toast()).toBe('群名片修改成功！')
})

it('finds groups by hospital and department', async () => {
  const { app, shown } = await startWithAccount()
  const finder = await app.go<SearchGroupListController>('search_group_list')
  const city = { CITY_CODE: '110105', CITY_NAME: '朝阳区', PROVINCE_CODE: '110000', PROVINCE_NAME: '北京市' }
  app.get('CacheServiceBus').getStorageCache().set('lastProvinceCityInfo', city)
  finder.selectHospitalDept()
  await app.pass()
  app.router.opened('hospital_selector').onChosen!({} as never)
  await app.pass()
  expect(shown<DepartmentScreen>().hasTriage).toBe(false)
  app.router.opened('appointment').onChosen!({ DEPT_CODE: groupOf(OWN)!.deptCode })
  await app.pass()
  expect(app.router.name).toBe('recommend_group')
  expect(shown<GroupListController>().groups.data!.map(({ groupId }) => groupId)).toEqual([OWN, 'gg1004'])
})

it('finds members by a part of their names and opens each in their own way', async () => {
  const { app } = await startWithAccount()
  const names = (screen: GroupMembersController) =>
    screen.sections.map(({ group, items }) => [group, ...items.map(({ text }) => text)])
  const screen = await app.go<GroupMembersController>('group_members', { groupId: OWN })
  screen.words = '桂花'
  expect(names(screen)).toEqual([
    ['B', '八月桂花'],
    ['G', '桂花糕'],
  ])
  screen.words = '思远'
  screen.open(screen.sections[0].items[0])
  expect(app.router.name).toBe('personal_setting')
  screen.words = ''
  screen.open(screen.sections[0].items[0])
  expect(app.router.name).toBe('my_doctor_details')
})
