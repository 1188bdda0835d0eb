/*
 * Checks what the list of stopped clinics does when the server refuses: rows that are there stay,
 * and a refusal is not mistaken for an empty list. The stored hospital decides which notices the
 * demo gives.
 */
import { setFault } from '@demo/core/operations'
import { expect, it } from 'vitest'
import { startTestApp } from '@/app/testing'
import { askAfresh } from '@/common/requests'
import type { NoticeController } from './NoticeController'

const OP = 'queryStoppingNoticeActionC'

async function start(id = '2201') {
  const app = startTestApp({ stored: { hospitalInfo: { id } } })
  await app.pass()
  return app
}

it('keeps the list when it is refused the next time, and says so', async () => {
  const app = await start()
  const screen = await app.go<NoticeController>('clinicStopNotice')
  expect(screen.allNotices.data!.length).toBeGreaterThan(1)
  setFault(OP, 'refuse')
  // The refresh has to reach the server for the fault to show, hence `askAfresh`.
  askAfresh(() => screen.onRefresh())
  await app.pass()
  expect(screen.allNotices.data!.length).toBeGreaterThan(1)
  expect(app.get('Overlays').toast?.content).toBe('服务器拒绝了请求')
})

it('tells a refusal from a hospital without notices', async () => {
  const app = await start('2203')
  setFault(OP, 'refuse')
  const screen = await app.go<NoticeController>('clinicStopNotice')
  expect(screen.allNotices.status).toMatchObject({ state: 'refused', text: '服务器拒绝了请求' })
  // Same page and same hospital: without the fault, the next load has to turn `refused` into
  // `empty`.
  setFault(OP, null)
  screen.allNotices.load()
  await app.pass()
  expect(screen.allNotices.status).toEqual({ state: 'empty', text: '暂无停诊信息' })
})
