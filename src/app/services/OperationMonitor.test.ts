import { expect, it, vi } from 'vitest'
import { startTestApp } from '../testing'
import type { OperationRecord } from './OperationMonitor'

function start(stored = {}) {
  const app = startTestApp({ stored: { APP_UUID: 'U', hospitalInfo: { id: '7' }, ...stored } })
  const batches: OperationRecord[][] = []
  vi.spyOn(app.get('HttpServiceBus'), 'connect').mockImplementation(({ params }) => {
    if (params?.op === 'monitorRecords') batches.push(params.monitorRecords as OperationRecord[])
  })
  const elements = () => batches.map((batch) => batch.map((record) => record.ELEMENT_CODE).join(''))
  return { ...app, batches, elements, monitor: app.get('OperationMonitor') }
}
const pending = () => JSON.parse(localStorage.userOperationRecords ?? '{"value":[]}').value.length

it('sends five records together, and at once when asked to', async () => {
  const { monitor, elements, pass } = start()
  for (const element of 'abcdefg') monitor.record(element)
  await pass(100)
  expect([pending(), elements()]).toEqual([2, []])
  await pass(3000)
  expect(elements()).toEqual(['abcde'])
  monitor.record('h', 'page', true)
  await pass(3100)
  expect([pending(), elements()]).toEqual([0, ['abcde', 'fgh']])
})

it('notes who tapped and where, though the tap leads on', async () => {
  const { monitor, batches, pass, router, get } = start()
  const memory = get('CacheServiceBus').getMemoryCache()
  monitor.record('queue')
  router.go('login')
  memory.set('currentUserRecord', { USER_ID: '3' })
  monitor.record('login', undefined, true)
  await pass(3100)
  expect(batches[0]).toMatchObject([
    { PAGE_CODE: 'home->MAIN_TAB', UUID: 'U', HOSPITAL_ID: '7' },
    { PAGE_CODE: 'login', USER_ID: '3' },
  ])
  expect(batches[0][1].UUID).toBeUndefined()
  expect(batches[0][0].OPERATE_TIME).toMatch(/^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d$/)
})

it('sends what the last run of the app left', async () => {
  const { elements, pass } = start({ userOperationRecords: [{ ELEMENT_CODE: 'x' }] })
  await pass(3100)
  expect([pending(), elements()]).toEqual([0, ['x']])
})
