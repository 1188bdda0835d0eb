/*
 * Runs the feedback screens and the customer service number against the demo operations, with
 * faults injected by operation name. The feedback tests open the list and the form, submit, let
 * time pass with app.pass(), and then look at the router, the list and the draft. A fault is set
 * to null again before the retry that should succeed.
 */
import { setFault } from '@demo/core/operations'
import { systemParams } from '@demo/operations/system'
import { expect, it, vi } from 'vitest'
import { DeploymentConfig } from '@/app/DeploymentConfig'
import { startAtHospital } from '../appointment/testing'
import type { FeedbackController } from './FeedbackController'
import type { NewFeedbackController } from './NewFeedbackController'

// Codes may be strings or numbers. STATUS 1 outranks LOCK_STATUS 1: the first row has both and
// reads as replied.
it.each([
  [{ STATUS: '1', LOCK_STATUS: '1' }, '已回复'],
  [{ STATUS: 0, LOCK_STATUS: 1 }, '处理中'],
  [{}, '未回复'],
])('feedback with %j is "%s"', async (suggestion, text) => {
  const app = await startAtHospital('2101')
  expect(app.get('AboutHelvService').statusText(suggestion)).toBe(text)
})

it('what could not be sent stays written; what was sent stands in the list', async () => {
  const app = await startAtHospital('2101')
  const list = await app.go<NewFeedbackController>('abouthelv_feedback')
  await app.pass()
  expect(list.suggestData.data).toHaveLength(1)
  list.ask()
  await app.pass()
  await app.pass()
  const form = app.router.shown!.scope as FeedbackController
  form.suggest.EditText = '字再大一点'
  setFault('suggestC', 'refuse')
  form.submit()
  await app.pass()
  expect(app.get('Overlays').toast?.content).toBe('提交失败！')
  expect(form.suggest.EditText).toBe('字再大一点')
  setFault('suggestC', null)
  form.submit()
  // The second submit comes while the first is under way; the list below gains one entry, not two.
  form.submit()
  await app.pass()
  await app.pass()
  expect(app.router.name).toBe('abouthelv_feedback')
  // slice(1) drops the entry that was there at the start and leaves what this test added.
  expect(list.suggestData.data?.map(({ INFO }) => INFO).slice(1)).toEqual(['字再大一点'])
  expect(form.suggest.EditText).toBe('')
})

it('feedback whose answer got lost is not sent once more; another one is', async () => {
  const app = await startAtHospital('2101')
  const list = await app.go<NewFeedbackController>('abouthelv_feedback')
  const form = await app.go<FeedbackController>('abouthelv_newFeedback')
  const texts = () => list.suggestData.data?.map(({ INFO }) => INFO).slice(1)
  form.suggest.EditText = '字再大一点'
  setFault('suggestC', 'lose')
  // With the list failing too, nothing can tell whether the lost feedback arrived, so the form has
  // to keep the text.
  setFault('querySuggestByUser', 'fail')
  form.submit()
  await app.pass(10_000)
  expect([app.router.name, form.suggest.EditText]).toEqual(['abouthelv_newFeedback', '字再大一点'])
  setFault('suggestC', null)
  setFault('querySuggestByUser', null)
  form.submit()
  await app.pass(10_000)
  expect([app.router.name, texts(), form.suggest.EditText]).toEqual([
    'abouthelv_feedback',
    ['字再大一点'],
    '',
  ])
})

it('knows how to reach the customer service even when the server does not say it', async () => {
  const app = await startAtHospital('2101')
  const service = app.get('AboutHelvService')
  const onNumber = vi.fn()
  service.getNetParams(onNumber)
  await app.pass()
  // A blank server value must not wipe what the service already holds, though the callback still
  // gets ''.
  systemParams.value.CUSTOMER_NUMBERS = ''
  systemParams.value.SERVICE_TIME = ''
  service.getNetParams(onNumber)
  await app.pass()
  expect(service).toMatchObject({ customerNumbers: '400-000-0000', SERVICE_TIME: '8:00~23:00' })
  setFault('querySysParams', 'fail')
  service.getNetParams(onNumber)
  await app.pass()
  expect(onNumber.mock.calls).toEqual([['400-000-0000'], [''], [DeploymentConfig.SERVICE_PHONE]])
})
