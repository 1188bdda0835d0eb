import { beforeEach, expect, it } from 'vitest'
import type { ConnectOptions, HttpServiceBus } from '@/app/HttpServiceBus'
import { AppScope } from '@/vumo_framework/AppScope'
import { VumoCacheService } from '@/vumo_framework/VumoCacheService'
import { Current } from '@/common/Current'
import type { NoticeMessage } from '../messagecenter/notices'
import { PatientsGroupMessageService } from './PatientsGroupMessageService'

const caches = new VumoCacheService()
const appScope = new AppScope()
const sent: ConnectOptions[] = []
const http = { connect: (options: ConnectOptions) => sent.push(options) } as unknown as HttpServiceBus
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
