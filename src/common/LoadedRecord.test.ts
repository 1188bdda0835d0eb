import { expect, test } from 'vitest'
import { LoadedRecord, type OnReply } from './LoadedRecord'

test('the newest request counts, whichever answer comes last', () => {
  const asked: { onReply: OnReply<string>; onError: () => void }[] = []
  const record = new LoadedRecord<string>((onReply, onError) => asked.push({ onReply, onError }))
  record.load()
  asked[1].onReply({ success: true, data: 'new' })
  asked[0].onReply({ success: true, data: 'old' })
  asked[0].onError()
  expect(record).toMatchObject({ data: 'new', status: { state: 'ready' } })
})

test.each([[[]], [[null as never]]])('a list without rows is no reason to go on waiting: %j', (data) => {
  const record = new LoadedRecord<string[]>((onReply) => onReply({ success: true, data }), '没有科室')
  expect(record).toMatchObject({ data: [], status: { state: 'empty', text: '没有科室' } })
})
