import dayjs from 'dayjs'
import { beforeEach, expect, it } from 'vitest'
import type { ConnectOptions, HttpServiceBus } from '@/app/HttpServiceBus'
import { AppScope } from '@/vumo_framework/AppScope'
import { VumoCacheService } from '@/vumo_framework/VumoCacheService'
import { Current } from '@/common/Current'
import { forgetStored } from '@/common/person'
import type { NoticeMessage, NoticeStore } from '../messagecenter/notices'
import { PatientsGroupMessageService } from './PatientsGroupMessageService'

const caches = new VumoCacheService()
const appScope = new AppScope()
const sent: ConnectOptions[] = []
const http = {
  connect: (options: ConnectOptions) => sent.push(options),
  inBackground: (ask: () => void) => ask(),
} as unknown as HttpServiceBus
const service = new PatientsGroupMessageService(new Current(caches, appScope), http, caches, appScope)

const notice = (fields: Partial<NoticeMessage>): NoticeMessage => ({
  ...{ MESSAGE_ID: '1', MESSAGE_SOURCE: 1, MESSAGE_TYPE: 1, READ_FLAG: 0, USER_ID: 'u1', USER_VS_ID: 'p1' },
  ...fields,
})

beforeEach(() => {
  sent.length = 0
  caches.getMemoryCache().set('currentUserRecord', { USER_ID: 'u1' })
  caches.getMemoryCache().set('currentCustomPatient', { USER_VS_ID: 'p1' })
  caches.getStorageCache().set('localMessageData', {
    UNREAD_MESSAGE_DATA: [
      notice({}),
      notice({ USER_VS_ID: 'p2' }),
      notice({ USER_VS_ID: 'p2', MESSAGE_TYPE: '50', USER_ID: 'u2' }),
    ],
    WELCOME_MESSAGE_DATA: [
      notice({ USER_VS_ID: '-1', MESSAGE_TYPE: '14' }),
      notice({ USER_VS_ID: '-1', MESSAGE_TYPE: '14', READ_FLAG: '1' }),
    ],
    LAST_DATE: { p1: '2024-05-03 10:00:00' },
  })
})

it('counts the unread notices of the current patient and account, then those on the servers', () => {
  let isDone = false
  service.loadUnreadMessageNum(() => (isDone = true))
  expect(appScope.unreadMessageCount).toBe(2)
  expect(sent[0].params).toMatchObject({ LAST_DATE: '2024-05-03 10:00:00', USER_LAST_DATE: undefined })

  sent[0].onSuccess?.({ success: true, data: { messageWindowNum: 0, messageCenterNum: '3' } })
  expect(appScope.unreadMessageCount).toBe(5)
  sent[1].onSuccess?.({ success: true, data: { MsgNum: 4 } })
  expect(appScope.unreadMessageCount).toBe(9)
  expect(isDone).toBe(true)
})

it('keeps the count when the message centre refuses, and goes on without it when it is out of reach', () => {
  service.loadUnreadMessageNum()
  sent[0].onSuccess?.({ success: false, data: null })
  expect(appScope.unreadMessageCount).toBe(2)
  expect(sent).toHaveLength(1)

  sent[0].onError?.('NETWORK_ERROR')
  sent[1].onSuccess?.({ success: true, data: { MsgNum: 4 } })
  expect(appScope.unreadMessageCount).toBe(6)
})

const rows = (...list: Partial<NoticeMessage>[]) =>
  list.map((row) => notice({ MESSAGE_SOURCE: undefined, ...row }))
const kept = () => caches.getStorageCache().get<NoticeStore>('localMessageData')!

it('keeps what two servers send under the same id, and for each how far it has got', () => {
  caches.getStorageCache().set('localMessageData', { COMM_LAST_DATE: { u1: '2026-01-05 00:00:00' } })
  let shown: NoticeMessage[] = []
  service.queryMessages(false, (notices) => (shown = notices))
  const centre = rows(
    { MESSAGE_ID: '7', CREATE_DATE: '2026-01-02 10:00:00' },
    { MESSAGE_ID: '8', READ_FLAG: 1 },
  )
  sent[0].onSuccess?.({ success: true, data: { rows: centre } })
  // The date of the other server says nothing of this one.
  expect(sent[1].params).toEqual({ userLastDate: undefined })
  const groups = rows(
    { MESSAGE_ID: '7', MESSAGE_TYPE: 3, USER_VS_ID: 'p2', CREATE_DATE: '2026/01/03 10:00:00' },
    { MESSAGE_ID: '9', MESSAGE_TYPE: 1, USER_VS_ID: 'p2', CREATE_DATE: '2026/01/01 10:00:00' },
  )
  sent[1].onSuccess?.({ success: true, data: groups })
  expect(shown.map(({ MESSAGE_ID, MESSAGE_SOURCE }) => [MESSAGE_ID, MESSAGE_SOURCE])).toEqual([
    ...[
      ['9', 2],
      ['7', 2],
      ['7', 1],
      ['8', 1],
    ],
  ])
  expect(appScope.unreadMessageCount).toBe(3)
  expect(kept()).toMatchObject({
    COMM_LAST_DATE: { u1: '2026-01-05 00:00:00' },
    GROUP_LAST_DATE: { u1: '2026-01-03 10:00:00' },
  })
})

it('lets a welcome be read and unread where it is, and deleted after a week', () => {
  const [welcome] = kept().WELCOME_MESSAGE_DATA!
  appScope.unreadMessageCount = 2
  service.updateStatus(welcome, 1)
  expect(kept().WELCOME_MESSAGE_DATA!.map(({ READ_FLAG }) => Number(READ_FLAG))).toEqual([1, 1])
  expect(appScope.unreadMessageCount).toBe(1)
  const ageOf = (days: number) => ({
    ...welcome,
    CREATE_DATE: dayjs().subtract(days, 'day').format('YYYY-MM-DD HH:mm:ss'),
  })
  expect([6, 7].map((days) => service.canDelete(ageOf(days)))).toEqual([false, true])
})

it('shows what the device has when no server can be reached, and says so when that is nothing', () => {
  const heard: unknown[] = []
  const ask = () => {
    sent.length = 0
    service.queryMessages(
      false,
      (notices) => heard.push(notices.length),
      () => heard.push('failed'),
    )
    sent[0].onError?.('NETWORK_ERROR')
    sent[1].onError?.('NETWORK_ERROR')
  }
  ask()
  caches.getStorageCache().remove('localMessageData')
  ask()
  expect(heard).toEqual([3, 'failed'])
})

it('keeps no texts after a log-off, and shows the notices again once the servers have sent them anew', () => {
  const diagnosis = { MESSAGE_TITLE: '诊断：慢性肾炎', CREATE_DATE: '2026-01-02 10:00:00' }
  caches.getStorageCache().set('localMessageData', {
    UNREAD_MESSAGE_DATA: [
      notice(diagnosis),
      notice({ MESSAGE_ID: '2' }),
      notice({ MESSAGE_ID: '3', USER_VS_ID: 'p2' }),
    ],
    READ_MESSAGE_DATA: [notice({ ...diagnosis, MESSAGE_ID: '4', MESSAGE_SOURCE: 2, READ_FLAG: 1 })],
    LAST_DATE: { p1: '2026-01-03 10:00:00' },
  })
  forgetStored(caches)
  expect(JSON.stringify(kept())).not.toContain('诊断')
  expect([service.queryLocalMessage(), service.newest]).toEqual([[], undefined])

  const shown: string[][] = []
  const ask = () =>
    service.queryMessages(false, (notices) => shown.push(notices.map((row) => row.MESSAGE_ID)))
  caches.getMemoryCache().set('currentUserRecord', { USER_ID: 'u1' })
  caches.getMemoryCache().set('currentCustomPatient', { USER_VS_ID: 'p1' })
  ask()
  expect(sent[0].params).toMatchObject({ LAST_DATE: undefined })
  const deleted = { MESSAGE_ID: '5', CREATE_DATE: '2026-01-01 10:00:00' }
  const fresh = { MESSAGE_ID: '6', CREATE_DATE: '2026-01-04 10:00:00' }
  sent[0].onSuccess?.({ success: true, data: { rows: rows(diagnosis, deleted, fresh) } })
  sent[1].onSuccess?.({ success: true, data: rows({ ...diagnosis, MESSAGE_ID: '4' }) })
  expect(shown).toEqual([['6', '1', '4']])
  expect(kept().READ_MESSAGE_DATA).toMatchObject([{ MESSAGE_ID: '4', READ_FLAG: 1, ...diagnosis }])
  // The other patient's wait for their own question.
  expect(kept().UNREAD_MESSAGE_DATA).toContainEqual(
    expect.objectContaining({ MESSAGE_ID: '3', isBare: true }),
  )

  ask()
  expect(sent[2].params).toMatchObject({ LAST_DATE: fresh.CREATE_DATE })
})

it('keeps nothing that comes after the log-off', () => {
  service.queryMessages(false, () => {})
  forgetStored(caches)
  sent[0].onSuccess?.({ success: true, data: { rows: rows({ MESSAGE_ID: '9', MESSAGE_TITLE: '诊断' }) } })
  expect(JSON.stringify(kept())).not.toContain('诊断')
})

it.each([
  ['come without a date', ['7', '7']],
  ['cannot be read', 'failed'],
])('answers when notices %s', (_, expected) => {
  caches.getStorageCache().set('localMessageData', {})
  const rows = [notice({ MESSAGE_ID: '7', CREATE_DATE: null as never })]
  let heard: unknown
  service.queryMessages(
    false,
    (notices) => (heard = notices.map(({ MESSAGE_ID }) => MESSAGE_ID)),
    () => (heard = 'failed'),
  )
  for (const [at, data] of [{ rows }, rows].entries())
    if (expected === 'failed') sent[at].onError?.('RESPONSE_SYNTAX_ERROR')
    else sent[at].onSuccess?.({ success: true, data })
  expect(heard).toEqual(expected)
})
