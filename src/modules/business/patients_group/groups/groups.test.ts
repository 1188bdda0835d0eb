import { expect, it } from 'vitest'
import { startTestApp } from '@/app/testing'
import type { GroupEntry } from './GroupListService'

async function start() {
  const app = startTestApp({ stored: { hospitalInfo: { id: '2101', provinceCode: '110000' } } })
  app.get('LoginService').doLogin({ user: '13800138000', pwd: 'demo123' }, undefined)
  await app.pass()
  app.get('LoginService').getIMLoginInfo()
  await app.pass()
  return app
}

it('joins a group under the own name and leaves it again', async () => {
  const app = await start()
  const details = app.get('GroupDetailsService')
  let own: GroupEntry[] = []
  const count = async () => {
    app.get('GroupListService').getGroupListData(
      ({ data }) => (own = data ?? []),
      () => {},
    )
    await app.pass()
    return own.length
  }
  const before = await count()
  details.queryGroupInfo('66003', ({ tid = '', owner }) => details.doApplyJoinGroup({ tid, owner }, () => {}))
  await app.pass()
  expect(await count()).toBe(before + 1)
  expect(own.some(({ tid }) => tid === '66003')).toBe(true)
  details.doQuitGroup('66003', () => {})
  await app.pass()
  expect(await count()).toBe(before)
})
