/*
 * Checks the message service against real overlays, whose fields stand in for what the user would
 * see and do. Popups, toasts and action sheets each have one place, so most tests open a second
 * one and look at what became of the first. Fake timers drive the toast's time and the loading of
 * templates.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { Overlays } from '@/screen_framework/overlays'
import type { ScreenLoader } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoI18nService } from './VumoI18nService'
import { VumoMessageService } from './VumoMessageService'
import { VumoUtilsService } from './VumoUtilsService'

class Screen extends Scope {}

let overlays: Overlays
let message: VumoMessageService
/**
 * The content of the open popup, or null when none is open.
 */
const shown = () => (overlays.isPopupShown ? overlays.popup!.spec.content : null)

beforeEach(() => {
  vi.useFakeTimers()
  overlays = new Overlays()
  message = new VumoMessageService(overlays, new VumoI18nService(), new VumoUtilsService(), () => ({}))
})
afterEach(() => void vi.useRealTimers())

describe('one popup at a time', () => {
  it('closes the open one first, whose caller hears of it before the new one stands', () => {
    const heard: unknown[] = []
    // The callback also records what is shown while it runs; null proves that the old popup is
    // gone and the new one not yet open.
    message.message({ content: 'notice', onOk: () => heard.push(['notice', shown()]) })
    message.confirm({ content: 'question', onSelect: (isOk) => heard.push(['question', isOk]) })
    expect(heard).toEqual([['notice', null]])
    message.message({ content: 'last' })
    // Closed by another popup, the question was neither confirmed nor refused, so onSelect gets
    // undefined and not false.
    expect(heard[1]).toEqual(['question', undefined])
    expect(shown()).toBe('last')
  })

  it('holds when closing one opens yet another, or fails', () => {
    const complaint = vi.spyOn(console, 'error').mockImplementation(() => {})
    const between = vi.fn()
    message.message({
      content: 'first',
      // Closing 'first' opens 'between' and then throws. The call for 'last' must close 'between'
      // too and still open its own popup, with the error going to the console.
      onOk: () => {
        message.message({ content: 'between', onOk: between })
        throw new Error('a caller that fails')
      },
    })
    message.message({ content: 'last' })
    expect(between).toHaveBeenCalledOnce()
    expect(shown()).toBe('last')
    expect(complaint).toHaveBeenCalledOnce()
    complaint.mockRestore()
  })

  it('is not disturbed by a dialog that is refused, nor by the end of another screen', () => {
    const [mine, other] = [new Screen(), new Screen()]
    // The notice replaces this dialog at once, so the later end of `other` has nothing left to
    // close.
    message.dialog({ template: 'a', scope: other, buttons: [] })
    message.message({ content: 'notice' })
    const buttons = ['a', 'b', 'c', 'd'].map((text) => ({ text }))
    // Four buttons are refused before the open popup is touched, so the notice must survive the
    // error.
    expect(() => message.dialog({ template: 'a', scope: mine, buttons })).toThrow('按钮不能超过三个')
    other.$destroy()
    expect(shown()).toBe('notice')
    // The same four buttons are accepted with direction '|'.
    message.dialog({ template: 'a', scope: mine, buttons, direction: '|' })
    expect(message.isPopupShown()).toBe(true)
    // The dialog belongs to `mine` and closes when that scope is destroyed.
    mine.$destroy()
    expect(message.isPopupShown()).toBe(false)
  })
})

it('a dialog shows its buttons with what they answer, and can be loaded again', async () => {
  const complaint = vi.spyOn(console, 'error').mockImplementation(() => {})
  // The first load fails and the second succeeds, so one popup passes through loading, failed and
  // ready.
  const load = vi.fn<ScreenLoader>().mockRejectedValueOnce(new Error('offline')).mockResolvedValueOnce({})
  message = new VumoMessageService(overlays, new VumoI18nService(), new VumoUtilsService(), load)
  message.confirm({ template: 'a' })
  const popup = overlays.popup!
  // A popup counts as shown while its template is still loading.
  expect([popup.state, message.isPopupShown()]).toEqual(['loading', true])
  await vi.advanceTimersByTimeAsync(0)
  expect(popup.state).toBe('failed')
  // fill() loads the template again in the same popup; nothing has to be reopened.
  popup.fill()
  await vi.advanceTimersByTimeAsync(0)
  expect(popup).toMatchObject({ state: 'ready', template: {} })
  complaint.mockRestore()
})

it('hands over an entered text on OK only', () => {
  const onFinash = vi.fn()
  // false is a refusal and undefined a close without an answer; neither may hand over the text.
  for (const isOk of [false, undefined, true]) {
    message.input({ onFinash })
    overlays.popup!.text = 'typed'
    overlays.closePopup(isOk)
  }
  expect(onFinash).toHaveBeenCalledExactlyOnceWith('typed')
})

it('a later toast takes the place and the time of the one before', async () => {
  message.broadcast({ content: 'first' })
  await vi.advanceTimersByTimeAsync(1000)
  message.broadcast({ content: 'second' })
  // This is 5900 ms after the first toast but 4900 ms after the second, so a timer left from the
  // first would already have closed it. Another 200 ms ends the second.
  await vi.advanceTimersByTimeAsync(4900)
  expect(overlays.toast?.content).toBe('second')
  await vi.advanceTimersByTimeAsync(200)
  expect(overlays.toast).toBeNull()
})

// Success without a text shows no toast, success with one shows it, and a failure without a text
// gets the general sentence.
it.each([
  [true, '', undefined],
  [true, '已取消', '已取消'],
  [false, '', '暂时无法办理，请稍后再试'],
])('an answer without a word is a refusal only when it is one: %s %j', (success, text, shown) => {
  message.outcome({ success, message: text })
  expect(overlays.toast?.content).toBe(shown)
})

it('an action sheet that has answered is closed, and an old one does not close the new one', () => {
  const onClick = vi.fn()
  const hide = message.actionsheet({ buttons: [{ text: 'a' }], cancelButton: true, onClick })
  overlays.closeSheet(-1)
  expect([onClick.mock.calls, message.isActionsheetShown()]).toEqual([[[-1]], false])
  message.actionsheet({ buttons: [] })
  // `hide` belongs to the first sheet, which is already closed, so calling it must leave the
  // second one open.
  hide()
  expect(message.isActionsheetShown()).toBe(true)
})
