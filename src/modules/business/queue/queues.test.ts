import { setFault } from '@demo/core/operations'
import { accounts } from '@demo/world/accounts'
import { patientRow } from '@demo/world/patients'
import { expect, it, vi } from 'vitest'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { startTestApp } from '@/app/testing'
import { startAtHospital } from '../appointment/testing'
import { PatientCalls } from './call_patient'
import type { QueueClinicController } from './QueueClinicController'
import type { QueueDeptInfoController } from './QueueDeptInfoController'
import type { QueueSelectDeptController } from './QueueSelectDeptController'
import { crowdOf, type QueueDeptRow } from './QueueSelectDeptService'
import { type QueueRow, showQueue, waitOf } from './queue_rows'

const OWN = 'getUserQueueList'

async function start(id: string, state = 'new_queue_clinic') {
  const app = await startAtHospital(id)
  return { app, screen: await app.go<QueueClinicController>(state) }
}

it('counts down who is before the patient, and calls them when it is their turn', async () => {
  const { app, screen } = await start('2101')
  const first = () => screen.queues!.data![0]
  expect([first().count, first().standing]).toEqual(['剩余6人', 'waiting'])
  const vibrate = vi.fn()
  Object.assign(navigator, { vibrate })
  await app.pass(60_000)
  expect(first().count).toBe('剩余4人')
  await app.pass(120_000)
  expect(first()).toMatchObject({ count: '剩余0人', standing: 'called' })
  expect(app.get('Overlays').popup?.spec.content).toContain('轮到您了')
  expect(vibrate).toHaveBeenCalledOnce()
  await app.pass(60_000)
  expect(first()).toMatchObject({ count: '已过号', isMoving: false })
  expect(app.get('Overlays').popup?.spec.content).toContain('您的号已叫过，如未就诊请马上到分诊台')
})

/** At each look the patient may stand elsewhere; "read" is a tap on the call. */
it.each<[string, (number | 'read' | 'back' | 'other')[], string, number]>([
  ['is passed between two looks', [1, -1], '已叫过', 1],
  ['was called, and is passed before anybody read it', [0, -1], '已叫过', 2],
  ['is with the doctor', [0, 'read', -1], '', 1],
  ['is with the doctor, having closed the call with the back key', [0, 'back', -1], '', 1],
  ['was called under something else that opened', [0, 'other', -1], '已叫过', 2],
  ['was told to be next, and is passed', [0.5, 'read', -1], '已叫过', 2],
  ['had passed before the first look', [-1], '', 0],
  ['queues once more', [0, 3], '', 1],
  ['is called again after that', [0, 'read', -1, 3, 0], '轮到您了', 2],
])('tells who %s', async (_, looks, told, times) => {
  const app = startTestApp()
  const message = app.get('VumoMessageService')
  const vibrate = vi.fn()
  Object.assign(navigator, { vibrate })
  const calls = new PatientCalls(message)
  for (const ahead of looks) {
    if (ahead === 'read') app.get('Overlays').closePopup(true)
    else if (ahead === 'back') message.closePopup()
    else if (ahead === 'other') message.message({ content: '其他' })
    else {
      const row = { PATIENT_NUMBER: 9, CURRENT_CALL_NUMBER: 9 - ahead, REMAINING_NUMBER: Math.floor(ahead) }
      calls.look([showQueue(row, 'queue_clinic')])
    }
    await Promise.resolve()
  }
  const content = app.get('Overlays').popup?.spec.content ?? ''
  if (told) expect(content).toContain(told)
  else expect(content).toBe('')
  expect(vibrate).toHaveBeenCalledTimes(times)
})

it('keeps an unread call true when the hospital leaves out who did not come', async () => {
  const app = startTestApp()
  const calls = new PatientCalls(app.get('VumoMessageService'))
  calls.look([showQueue({ PATIENT_NUMBER: 9, CURRENT_CALL_NUMBER: 9, REMAINING_NUMBER: 0 }, 'queue_clinic')])
  calls.look([])
  expect(app.get('Overlays').popup?.spec.content).toContain('已叫过')
})

it('keeps the last state without a line, and asks nobody once the screen was left', async () => {
  const { app, screen } = await start('2101')
  const { updatedAt } = screen
  setFault(OWN, 'fail')
  await app.pass(60_000)
  expect(screen.queues!.data).toHaveLength(2)
  expect([screen.isStale, screen.updatedAt]).toEqual([true, updatedAt])
  await app.go('price')
  setFault(OWN, null)
  await app.pass(600_000)
  expect(screen.updatedAt).toBe(updatedAt)
  app.router.back()
  await app.pass()
  expect(screen.updatedAt).toBeGreaterThan(updatedAt)
})

it('looks again soon when an answer did not come while the patient is near', async () => {
  const { app, screen } = await start('2101')
  await app.pass(60_000)
  expect(screen.queues!.data![0].ahead).toBeLessThan(5)
  setFault(OWN, 'fail')
  screen.refresh()
  await app.pass()
  expect([screen.isStale, screen.untilNext.left]).toEqual([true, 60])
})

it.each([
  ['2203', '您的预约挂号已经成功，排队系统正在进行排队处理，请稍候'],
  ['2301', '您的预约挂号已经成功，该科室需要在医院分诊台查看排队信息'],
  ['2601', '您今天没有待就诊的记录，请就诊当天查看'],
])('says why there is no queue at hospital %s', async (id, why) => {
  const { screen } = await start(id, 'queue_clinic')
  expect([screen.queues!.status.state, screen.emptyText]).toEqual(['empty', why])
})

it('a department that belongs to another hospital, or to none, has no queues', async () => {
  const app = await startAtHospital('2101')
  const dept = { DEPT_CODE: '210101', DEPT_NAME: '心血管内科' }
  const screen = await app.go<QueueDeptInfoController>('new_queue_dept_info', { dept })
  await app.pass()
  expect([screen.deptName, screen.queues.data!.length]).toEqual(['心血管内科', 4])
  app.get('CacheServiceBus').getStorageCache().set('hospitalInfo', { id: '2201', name: '' })
  await app.pass()
  expect([screen.deptName, screen.queues.status.state]).toEqual(['', 'empty'])
  const byAddress = await app.go<QueueDeptInfoController>('queue_dept_info')
  expect(byAddress.queues.status.state).toBe('empty')
})

it('asks who waits before it shows their queues', async () => {
  const app = await startAtHospital('2201')
  const screen = await app.go<QueueSelectDeptController>('queue')
  expect(screen.departments.data!.map(({ group }) => group).slice(0, 3)).toEqual(['C', 'E', 'F'])
  // Only now: what the app still loads may choose a patient again.
  app.get('CacheServiceBus').getMemoryCache().remove(CACHE_CONSTANTS.MEMORY_CACHE.CURRENT_CUSTOM_PATIENT)
  screen.goMyQueues()
  expect(app.get('VumoMessageService').isPopupShown()).toBe(true)
})

it.each<[Parameters<typeof showQueue>[1], QueueRow, string, boolean]>([
  ['queue_clinic', { REMAINING_NUMBER: -1, CURRENT_CALL_NUMBER: 7 }, '已过号', false],
  ['queue_clinic', { REMAINING_NUMBER: null, CURRENT_CALL_NUMBER: 7 }, '......', true],
  ['queue_clinic', { REMAINING_NUMBER: '0', CURRENT_CALL_NUMBER: '' }, '剩余0人', false],
  ['queue_dept_info', { QUEUE_LAST_NUMBER: 25, CURRENT_CALL_NUMBER: '' }, '共25人', false],
  ['queue_dept_info', { QUEUE_LAST_NUMBER: 25, QUEUE_COUNT: 3, TYPE: 1 }, '共3人', false],
  ['queue_dept_info', { QUEUE_LAST_NUMBER: 5, CURRENT_CALL_NUMBER: 7 }, '......', true],
  [
    'new_queue_dept_info',
    { PATIENT_NUMBER: '', REMAINING_NUMBER: 3, CURRENT_CALL_NUMBER: 1 },
    '......',
    true,
  ],
  [
    'new_queue_dept_info',
    { PATIENT_NUMBER: 5, REMAINING_NUMBER: -1, CURRENT_CALL_NUMBER: 9 },
    '已过号',
    false,
  ],
])('on %s %o reads %s', (state, row, count, isMoving) => {
  startTestApp()
  expect(showQueue(row, state)).toMatchObject({ count, isMoving })
})

it.each<[QueueRow, number]>([
  [{ TYPE: 0, PATIENT_NUMBER: 30, CURRENT_CALL_NUMBER: 25, WAIT_TIME: 4 }, 20],
  [{ TYPE: 0, PATIENT_NUMBER: 30, CURRENT_CALL_NUMBER: '35', WAIT_TIME: '4' }, 20],
  [{ TYPE: 1, QUEUE_COUNT: 3, WAIT_TIME: 5 }, 15],
  [{ PATIENT_NUMBER: 30, CURRENT_CALL_NUMBER: 25, WAIT_TIME: 'null' }, 0],
])('%o waits %i minutes', (row, minutes) => expect(waitOf(row)).toBe(minutes))

it.each<[QueueDeptRow, ReturnType<typeof crowdOf>]>([
  [{ TYPE: '1' }, 'danger'],
  [{ TYPE: -2 }, 'success'],
  [{ TYPE: 3, AVERAGE_TIME: 70 }, null],
  [{ AVERAGE_TIME: 60 }, 'success'],
  [{ AVERAGE_TIME: '61' }, 'danger'],
  [{ AVERAGE_TIME: '?' }, null],
  [{ HAS_QUEUE: 0 }, null],
  [{ HAS_QUEUE: '0', AVERAGE_TIME: 5 }, 'plain'],
])('%o is %s', (row, tone) => expect(crowdOf(row)).toBe(tone))

it('calls nobody because of an answer that was overtaken, and shows no queue of the patient before', async () => {
  const app = await startAtHospital('2101')
  const ask = vi.spyOn(app.get('QueueClinicService'), 'myQueueInfo')
  const screen = await app.go<QueueClinicController>('new_queue_clinic')
  screen.refresh()
  await app.pass()
  const turn = showQueue(
    { PATIENT_NUMBER: 9, CURRENT_CALL_NUMBER: 9, REMAINING_NUMBER: 0 },
    'new_queue_clinic',
  )
  ask.mock.calls[0][1]({ success: true, data: [turn] })
  expect(app.get('Overlays').popup).toBeFalsy()

  await app.go('price')
  app.get('CustomPatientService').makeCurrent(patientRow(accounts.value[0].patients[1], '2101'), 'chosen')
  setFault(OWN, 'hang')
  app.router.back()
  await app.pass()
  expect([app.router.name, screen.queues!.data]).toEqual(['new_queue_clinic', null])
})

it('a late answer about the patient before says nothing of the next one', async () => {
  const app = await startAtHospital('2101')
  const answers: ((resultCode: string) => void)[] = []
  vi.spyOn(app.get('HttpServiceBus'), 'connect').mockImplementation(({ params, onSuccess }) => {
    if (params?.op === OWN) answers.push((resultCode) => onSuccess?.({ success: true, resultCode } as never))
  })
  const screen = await app.go<QueueClinicController>('new_queue_clinic')
  app.get('CustomPatientService').makeCurrent(patientRow(accounts.value[0].patients[1], '2101'), 'chosen')
  await app.pass()
  const [late, own] = answers
  own('00012')
  late('00011')
  expect(screen.emptyText).toContain('您今天没有待就诊的记录')
})
