/*
 * Sends the shell's back event into a running test app and checks what each press closes, calls or
 * leaves. The first test piles up everything a press can close, then presses until the screen
 * itself goes; the others cover one-shot handlers, the way out from a home tab, and menus that go
 * with their screen. Presses act on whichever screen is current, so every test first moves to the
 * screen it needs.
 */
import { expect, it, vi } from 'vitest'
import { helvaranAppBootstrap } from '@/app/helvaranAppBootstrap'
import { startTestApp } from '@/app/testing'
import { SHELL_EVENTS } from '@/screen_framework/plugins'

const press = () => document.dispatchEvent(new Event(SHELL_EVENTS.back))

it('the back key closes one thing a press, from the top, before the screen is left', async () => {
  const app = startTestApp()
  // Gives the last press a screen to go back to.
  await app.go('login')
  const screen = await app.go('regist_user')
  const [message, views, listeners] = [
    app.get('VumoMessageService'),
    app.get('VumoViewService'),
    app.get('VumoListenerRegister'),
  ]
  const done: string[] = []
  let stays = true
  listeners.regist({
    focus: 'regist_user',
    when: 'HARDWARE_BACK',
    action: ({ stopAction }) => {
      done.push('screen')
      if (stays) stopAction()
    },
  })
  // Needs no wait for the template: the modal's place on the scope's stack is taken at once, and
  // `open` looks only at that.
  views.openModalFromUrl({ url: 'modules/business/login/index', scope: screen })
  listeners.once({
    when: 'HARDWARE_BACK',
    action: ({ stopAction }) => {
      done.push('one-shot')
      stopAction()
    },
  })
  message.actionsheet({ buttons: [{ text: '拍照' }], onClick: () => done.push('never') })
  message.confirm({ content: '?', onSelect: (isOk) => done.push(`popup ${isOk}`) })
  message.floatmenu({ data: [], event: { clientX: 0, clientY: 0 } })
  views.toggleSideMenu({ direction: 'RIGHT', status: true })

  const open = () => [
    views.isSideMenuOpened() && 'side menu',
    message.isFloatmenuShown() && 'float menu',
    message.isPopupShown() && 'popup',
    message.isActionsheetShown() && 'sheet',
    screen._vumo_framwwork_modal?.length && 'modal',
  ]
  for (const closed of ['side menu', 'float menu', 'popup', 'sheet']) {
    const before = open()
    press()
    expect(before.filter((one) => !open().includes(one))).toEqual([closed])
  }
  // Neither handler has heard the four presses so far, since closing something on top ends a press
  // before handlers are asked. The popup answers undefined, neither yes nor no.
  expect(done).toEqual(['popup undefined'])
  press()
  // The one-shot handler stops this press, so the modal below it is still there.
  expect([done.pop(), open().pop()]).toEqual(['one-shot', 'modal'])
  press()
  // The one-shot handler was used up by the press before, so this one reaches the modal and
  // empties the stack.
  expect(open().pop()).toBeFalsy()
  press()
  expect([done.pop(), app.router.name]).toEqual(['screen', 'regist_user'])
  // The screen's handler still runs but no longer stops the press, which then goes on to the
  // router.
  stays = false
  press()
  expect([done.pop(), app.router.name]).toEqual(['screen', 'login'])
})

it('a one-shot handler hears no press on another screen', async () => {
  const app = startTestApp()
  await app.go('login')
  const action = vi.fn()
  app.get('VumoListenerRegister').once({ when: 'HARDWARE_BACK', action })
  await app.go('regist_user')
  press()
  expect(app.router.name).toBe('login')
  expect(action).not.toHaveBeenCalled()
})

it('the back key leads from a tab to the home tab, and from there out of the app', async () => {
  vi.stubGlobal('pubplugin', { goHome: vi.fn() })
  vi.stubGlobal('app', { exitApp: vi.fn() })
  const { router, go, get, pass } = startTestApp()
  await go('login')
  await go('center->MAIN_TAB')
  press()
  expect(router.name).toBe('home->MAIN_TAB')
  press()
  expect(pubplugin.goHome).toHaveBeenCalledOnce()

  // Where an app asks first, the second press counts for 2 s.
  helvaranAppBootstrap.exitConfirm = true
  // This press opens a window of 2000 ms. After 2500 ms it has run out, so the next press only
  // opens another; the third comes 1500 ms later, within it, and exits.
  press()
  expect(get('Overlays').toast?.content).toBe('再按一次退出')
  await pass(2500)
  press()
  expect(app.exitApp).not.toHaveBeenCalled()
  await pass(1500)
  press()
  expect(app.exitApp).toHaveBeenCalledOnce()
  vi.unstubAllGlobals()
})

/**
 * Types for the stubbed globals. A local `app` would hide the second one, so the test above takes
 * its test app apart instead.
 */
declare const pubplugin: { goHome(): void }
declare const app: { exitApp(): void }

it('a menu goes with its screen, however that is left, and answers nothing', async () => {
  const app = startTestApp()
  await app.go('login')
  const [message, overlays] = [app.get('VumoMessageService'), app.get('Overlays')]
  // One spy serves all three menus, so an empty call list speaks for each of them.
  const onClick = vi.fn()
  message.actionsheet({ buttons: [{ text: '拍照' }], cancelButton: true, onClick })
  await app.go('regist_user')
  message.contextmenu({ menus: [], onSelect: onClick })
  await app.go('login')
  message.floatmenu({ data: [1], event: { clientX: 0, clientY: 0 }, onClick })
  await app.go('regist_user')
  expect([overlays.coversPage, onClick.mock.calls]).toEqual([false, []])
})
