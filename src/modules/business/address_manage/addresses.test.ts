/*
 * Plays the address book and its two forms against the demo operations, with faults that refuse,
 * lose or hang a request. openList() starts at a hospital with the book loaded, and shown() gives
 * the controller of the screen that stands after a navigation. The tests then watch the router,
 * the toast and the list.
 */
import { setFault } from '@demo/core/operations'
import { expect, it } from 'vitest'
import { arrowOf } from '@/common/navigation'
import { startAtHospital } from '../appointment/testing'
import type { AddAddressController } from './AddAddressController'
import type { AddressManageController } from './AddressManageController'
import type { EditAddressController } from './EditAddressController'

type App = Awaited<ReturnType<typeof startAtHospital>>
const names = ({ addresses }: AddressManageController) => addresses.data?.map(({ NAME }) => NAME)
/**
 * Gives undefined when no address is marked as used.
 */
const current = (screen: AddressManageController) =>
  screen.addresses.data?.find((address) => screen.isCurrent(address))?.NAME

async function openList() {
  const app = await startAtHospital('2101')
  const list = await app.go<AddressManageController>('address_manage', { ROUTER: 'center' })
  await app.pass()
  return { app, list }
}
/**
 * Call it after the action that navigates. S is the caller's word: the scope is cast, not checked.
 */
async function shown<S>(app: App) {
  await app.pass()
  await app.pass()
  return app.router.shown!.scope as S
}
/**
 * Two levels and no county, so the form has to cope with a region shorter than three.
 */
const hongKong = [
  { value: '810000', text: '香港特别行政区' },
  { value: '810100', text: '香港岛' },
]

it('a new address stands in the list, and is used when its owner says so', async () => {
  const { app, list } = await openList()
  list.add()
  const form = await shown<AddAddressController>(app)
  expect(form.range.COUNTY).toContain('110105')
  Object.assign(form.address, { NAME: '王小满', DETIL_ADDRESS: '中环1号', PHONE_NUMBER: ' +8613900000001 ' })
  form.save()
  // Name, detail and phone are filled in, so the missing region is the first problem found.
  expect(app.get('Overlays').toast).toMatchObject({ content: '区域选择不能为空！', field: 'region' })
  form.region = hongKong
  form.isCurrent = true
  form.save()
  // Comes while the first save is under way and is ignored; the list below gains one address.
  form.save()
  const after = await shown<AddressManageController>(app)
  expect(names(after)).toEqual(['陈思远', '李桂兰', '王小满'])
  expect(current(after)).toBe('王小满')
  expect(after.addresses.data![2]).toMatchObject({
    ADDRESS: '香港特别行政区',
    PHONE_NUMBER: '+8613900000001',
  })
  // Going back must not bring up the form that is done with.
  app.router.back()
  expect(app.router.name).not.toBe('add_address')
})

it('a new address whose answer got lost is in the book once', async () => {
  const { app, list } = await openList()
  list.add()
  const form = await shown<AddAddressController>(app)
  Object.assign(form.address, { NAME: '王小满', DETIL_ADDRESS: '中环1号', PHONE_NUMBER: '13900000001' })
  form.region = hongKong
  setFault('addUserReceiveAddress', 'lose')
  // With the book unreadable too, the form cannot find out what happened, so it says so, stays
  // open and can be sent again.
  setFault('queryUserReceiveAddressList', 'fail')
  form.save()
  await app.pass(1000)
  expect([app.router.name, form.sending.isBusy]).toEqual(['add_address', false])
  expect(app.get('Overlays').toast?.content).toContain('还不知道地址是否已保存')
  setFault('addUserReceiveAddress', null)
  setFault('queryUserReceiveAddressList', null)
  form.save()
  // The first request had arrived, so the retry must end with one new entry, not two.
  expect(names(await shown<AddressManageController>(app))).toEqual(['陈思远', '李桂兰', '王小满'])
})

it('the book is left only once the hospital knows which address is chosen', async () => {
  const { app, list } = await openList()
  // A hanging request keeps the sending slot taken, which is what holds the user on this screen.
  setFault('changeUserCurrentReceiveAddress', 'hang')
  list.choose(list.addresses.data![1])
  const { name } = app.router
  arrowOf(app.router.shown)!()
  await app.pass()
  expect([app.router.name, app.get('Overlays').toast?.content]).toEqual([name, '正在保存，请稍候'])
  // After a minute the hanging request no longer blocks, and the same arrow leaves the book.
  await app.pass(60_000)
  arrowOf(app.router.shown)!()
  await app.pass()
  expect(app.router.name).not.toBe(name)
})

// The empty string fails as a missing number, the others on their format; both problems point at
// the phone field.
it.each(['12345678901', '1390000000', '1|900000001', ''])('refuses the number "%s"', async (number) => {
  const { app, list } = await openList()
  list.edit(list.addresses.data![0])
  const form = await shown<EditAddressController>(app)
  form.address.PHONE_NUMBER = number
  form.save()
  expect(app.get('Overlays').toast?.field).toBe('phone')
})

it('an address of an order leads back to the order', async () => {
  const { app, list } = await openList()
  const editAddressModel = list.addresses.data![0]
  let isSaved = false
  const form = await app.go<EditAddressController>('edit_address', {
    editAddressModel,
    onSaved: () => (isSaved = true),
  })
  form.address.NAME = '陈远'
  form.save()
  await app.pass()
  // The passed onSaved takes the place of the way to the address book, so the router has not
  // moved.
  expect([isSaved, app.router.name]).toEqual([true, 'edit_address'])
})

it('another one is used only once the server agrees', async () => {
  const { app, list } = await openList()
  setFault('changeUserCurrentReceiveAddress', 'refuse')
  list.choose(list.addresses.data![1])
  await app.pass()
  // After a refusal the flag must still be where it was.
  expect(current(list)).toBe('陈思远')
  setFault('changeUserCurrentReceiveAddress', null)
  list.choose(list.addresses.data![1])
  await app.pass()
  expect(current(list)).toBe('李桂兰')
})
