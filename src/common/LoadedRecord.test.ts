/*
 * Pins down how `LoadedRecord`, `LoadedList` and `PagedRows` treat answers that are late, refused,
 * lost or unreadable, and what happens when the person or hospital they belong to changes. Several
 * tests collect the reply callbacks in an array and call them by hand, so the test decides which
 * answer comes when. A new app with known ids is started before each test, and the `change`
 * helpers put other ids into its caches. Such a change empties at once, but asking anew waits
 * until `app.pass` lets time go by.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { setFault } from '@demo/core/operations'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { startTestApp } from '@/app/testing'
import { LoadedList, LoadedRecord, type OnReply } from './LoadedRecord'
import { type Owner, Question } from './owner'
import { PagedRows, type PageAnswer } from './PagedRows'
import { askAfresh, askLater } from './requests'

const { CURRENT_USER_RECORD, CURRENT_CUSTOM_PATIENT } = CACHE_CONSTANTS.MEMORY_CACHE

test('the newest request counts, whichever answer comes last', () => {
  const asked: { onReply: OnReply<string>; onError: () => void }[] = []
  const record = new LoadedRecord<string>('everybody', (onReply, onError) => asked.push({ onReply, onError }))
  // The constructor has already asked once, so this is the second request, and `asked[0]` holds
  // the callbacks of the first.
  record.load()
  asked[1].onReply({ success: true, data: 'new' })
  // The first request is no longer the newest: its reply must not replace 'new', nor its error
  // turn `ready` into `failed`.
  asked[0].onReply({ success: true, data: 'old' })
  asked[0].onError()
  expect(record).toMatchObject({ data: 'new', status: { state: 'ready' } })
})

test('a list without rows is no reason to go on waiting', () => {
  // The reply comes while the constructor still runs. An empty array is kept as `data` but counts
  // as empty, so the status ends as `empty` with the given text.
  const record = new LoadedRecord<string[]>('everybody', (onReply) => onReply({ success: true, data: [] }), {
    empty: '没有科室',
  })
  expect(record).toMatchObject({ data: [], status: { state: 'empty', text: '没有科室' } })
})

let app: ReturnType<typeof startTestApp>
beforeEach(async () => {
  // These ids are the starting point: hospital 2201, account 1, patient 1. Each helper in `change`
  // moves one of them to another value.
  app = startTestApp({ stored: { hospitalInfo: { id: '2201' } } })
  await app.go('set_up')
  const memory = app.get('CacheServiceBus').getMemoryCache()
  memory.set(CURRENT_USER_RECORD, { USER_ID: '1' })
  memory.set(CURRENT_CUSTOM_PATIENT, { USER_VS_ID: '1' })
})
/**
 * Functions, because `app` is replaced before each test and has to be looked up at the moment of
 * the change.
 */
const change = {
  account: () => app.get('CacheServiceBus').getMemoryCache().set(CURRENT_USER_RECORD, { USER_ID: '2' }),
  patient: () => app.get('CacheServiceBus').getMemoryCache().set(CURRENT_CUSTOM_PATIENT, { USER_VS_ID: '2' }),
  hospital: () => app.get('CacheServiceBus').getStorageCache().apply('hospitalInfo', 'id', '2203'),
}

// Each row names an owner and the changes that must empty what is theirs. The loop still tries all
// three changes for each owner, so a change that is not in the row is shown to leave everything
// alone.
test.each<[Owner, (keyof typeof change)[]]>([
  ['person', ['account', 'patient', 'hospital']],
  ['patient', ['account', 'patient']],
  ['account', ['account']],
  ['hospital', ['hospital']],
  ['everybody', []],
  ['opened', []],
])('what is the %s’s goes at once with a change of %j, and is asked for anew', async (owner, followed) => {
  for (const aspect of Object.keys(change) as (keyof typeof change)[]) {
    // New arrays for each aspect: records from earlier rounds may still react to a change, but
    // they cannot disturb these counts.
    const asked: { record: OnReply<string>[]; rows: PageAnswer<string>[] } = { record: [], rows: [] }
    const record = new LoadedRecord<string>(owner, (onReply) => asked.record.push(onReply))
    const list = new PagedRows<string>(owner, (_, answer) => asked.rows.push(answer))
    const unseen = new PagedRows<string>(owner, () => expect.fail('it is not in sight yet'))
    list.load()
    asked.record[0]({ success: true, data: 'theirs' })
    asked.rows[0].rows(['theirs'])
    // Leaves a second request open while 'theirs' stays in sight, so the change has an answer on
    // its way to deal with as well.
    record.load()
    change[aspect]()
    const isFollowed = followed.includes(aspect)
    // Checked before any time passes: nobody may see the former owner's data even for a moment.
    expect([aspect, record.data, list.rows]).toEqual([
      aspect,
      isFollowed ? null : 'theirs',
      isFollowed ? [] : ['theirs'],
    ])
    await app.pass()
    // After a followed change the request number has moved on, so this answer is dropped;
    // otherwise it is still the newest and replaces 'theirs'. The record has asked twice by hand
    // and once more if followed, which makes 3 or 2; the list once by hand, which makes 2 or 1.
    asked.record[1]({ success: true, data: 'late' })
    expect([aspect, record.data, asked.record.length, asked.rows.length]).toEqual([
      aspect,
      isFollowed ? null : 'late',
      isFollowed ? 3 : 2,
      isFollowed ? 2 : 1,
    ])
    // A list that has never asked has nothing to empty, so a change must not make it begin.
    expect(unseen.isNew).toBe(true)
    // Back to the starting ids, or the next aspect's change would set what is already there.
    app.get('CacheServiceBus').getMemoryCache().set(CURRENT_USER_RECORD, { USER_ID: '1' })
    app.get('CacheServiceBus').getMemoryCache().set(CURRENT_CUSTOM_PATIENT, { USER_VS_ID: '1' })
    app.get('CacheServiceBus').getStorageCache().apply('hospitalInfo', 'id', '2201')
  }
})

test('an id that comes as a number now is still the same', async () => {
  const record = new LoadedRecord<string>('person', (onReply) => onReply({ success: true, data: 'own' }))
  // Only the type differs, 1 instead of '1', so the record must neither be emptied nor asked for
  // again.
  app.get('CacheServiceBus').getMemoryCache().set(CURRENT_CUSTOM_PATIENT, { USER_VS_ID: 1 })
  expect(record.data).toBe('own')
})

test('a record behind another screen waits with asking until it is on show, and ends with its screen', async () => {
  let count = 0
  const record = new LoadedRecord<string>('person', () => count++)
  // Many screens look again whenever they are come back to: once is enough.
  app.get('VumoListenerRegister').regist({ when: 'ENTER', direction: 'back', action: () => record.load() })
  await app.go('clinicStopNotice')
  change.patient()
  await app.pass()
  expect(count).toBe(1)
  // Coming back gives two reasons to load: the changed patient and the listener above. Whichever
  // comes first, the other finds the work done, so the count goes from 1 to 2 and not to 3.
  app.router.back()
  await app.pass()
  expect(count).toBe(2)
  await app.go('clinicStopNotice')
  // Drops the screens kept behind this one, and the record ends with its screen: the change of
  // account no longer makes it ask.
  app.router.clearKept()
  change.account()
  app.router.back()
  await app.pass()
  expect(count).toBe(2)
})

test('a number to ask with goes with its owner, also on the way to another screen', () => {
  const question = new Question<{ number: string }>({ number: '0012' })
  const asked: unknown[] = []
  const ask = () => asked.push(question.fields.number)
  const record = new LoadedRecord<string>('person', ask, { question })
  change.patient()
  expect(question.fields).toEqual({})
  question.fields = { number: '0034' }
  change.hospital()
  record.clear()
  question.fields = { number: '0056' }
  change.account()
  new LoadedRecord<string>('everybody', ask, { question })
  // No time has passed, so no reload has run: the two entries come from the two constructors. The
  // second finds the number gone, although '0056' was set just before the account changed.
  expect(asked).toEqual(['0012', undefined])
})

test('what is on show never answers another question', () => {
  const question = new Question({ number: '1' })
  const replies: OnReply<string>[] = []
  const record = new LoadedRecord<string>('person', (onReply) => replies.push(onReply), { question })
  replies[0]({ success: true, data: 'of 1' })
  record.load()
  expect(record.data).toBe('of 1')
  // The fields are changed in place. That is noticed because `begin` compares them with the JSON
  // text kept from the last request, and clears the data before asking.
  question.fields.number = '2'
  record.load()
  expect(record.data).toBeNull()
})

test('only who asks for something newer is told that it was refused, once', async () => {
  let isRefused = false
  const record = new LoadedRecord<string>('everybody', (onReply) =>
    onReply(isRefused ? { success: false, message: '稍后再试', data: null } : { success: true, data: 'old' }),
  )
  isRefused = true
  const { overlays } = { overlays: app.get('Overlays') }
  // A plain reload that is refused keeps 'old' and says nothing; within `askAfresh` the same
  // refusal is told, as somebody is waiting for it.
  record.load()
  expect([record.data, overlays.toast?.content]).toEqual(['old', undefined])
  askAfresh(() => record.load())
  expect([record.data, overlays.toast?.content]).toEqual(['old', '稍后再试'])
})

test('a lost answer is told where nothing newer can be seen, else by what stands in its place', async () => {
  const overlays = app.get('Overlays')
  const ask = (onReply: OnReply<unknown>, onError: () => void) =>
    app
      .get('HttpServiceBus')
      .connect({ url: 'any', params: { op: 'any' }, showLoading: false, onSuccess: onReply, onError })
  setFault('any', 'fail')
  // The second way of asking starts only after a delay of 1000, which the `pass(1500)` calls
  // outlast.
  for (const load of [ask, (...answer: Parameters<typeof ask>) => askLater(() => ask(...answer), 1000)]) {
    const record = new LoadedRecord<unknown>('everybody', load)
    await app.pass(1500)
    expect([record.status.state, overlays.toast?.content]).toEqual(['failed', undefined])
    // Puts something in sight by hand. The first failure had an empty record, where the status
    // tells enough; now the old data would hide it, so a toast is due.
    record.data = 'old'
    record.load()
    await app.pass(1500)
    expect(overlays.toast?.content).toBe('加载失败，似乎网络出问题了！')
    overlays.toast = null
  }
})

test('a list may be absent; anything else cannot be read', () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const listOf = (data: unknown) =>
    new LoadedList<number>('everybody', (onReply) => onReply({ success: true, data: data as number[] }))
  // Null and '' read as an absent list, hence `empty`. An object or a non-empty string makes
  // reading throw, so `data` stays null and the state is `failed`.
  for (const [data, state, rows] of [
    [[1, 2], 'ready', [1, 2]],
    [[], 'empty', []],
    [null, 'empty', null],
    ['', 'empty', null],
    [{ rows: [1] }, 'failed', null],
    ['<html>', 'failed', null],
  ]) {
    const { data: read, status } = listOf(data)
    expect([read, status.state]).toEqual([rows, state])
  }
  vi.restoreAllMocks()
})
