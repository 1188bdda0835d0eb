/*
 * Checks a hospital's element rules by clicking a real button that carries the directive. `show`
 * mounts it for a state, `choose` stores rules and has the delegate read them again, and `tap`
 * counts how often the button's own handler ran. They share `app`, `button` and `act`, so `show`
 * must come before `tap`, while rules may be chosen before or after it.
 */
import { createApp, h, nextTick, withDirectives } from 'vue'
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { startTestApp } from '@/app/testing'
import { View } from '@/screen_framework/router'
import ViewFrame from '@/screen_framework/ViewFrame.vue'
import { vumoActionHolderDirective, type ElementAction } from './VumoActionHolderDelegate'

const { CURR_HOSPITAL_VAH } = CACHE_CONSTANTS.STORAGE_CACHE

let app: ReturnType<typeof startTestApp>
let button: HTMLElement
const act = vi.fn()
const popup = () => app.get('Overlays').popup

/** The button "pay" on the screen of a state, whichever is on show. */
function show(state: string) {
  const screen = new View(app.router.states.get(state)!, {})
  const Pay = {
    render: () => withDirectives(h('button', { onClick: act }), [[vumoActionHolderDirective, 'pay']]),
  }
  const root = document.createElement('div')
  createApp({ render: () => h(ViewFrame, { view: screen }, () => h(Pay)) }).mount(root)
  button = root.querySelector('button')!
}

/** A hospital is chosen whose rules say this of the button "pay" on the home tab; null: it has none. */
async function choose(action: ElementAction | null) {
  // Two entries share one id and the item list holds a null, so the lookup must join the entries
  // and skip the gap.
  const rules = action && [
    { id: 'home#MAIN_TAB' },
    { id: 'home#MAIN_TAB', items: [null, { id: 'pay', action }] },
  ]
  app.get('CacheServiceBus').getStorageCache().set(CURR_HOSPITAL_VAH, rules)
  app.get('VumoActionHolderDelegate').refreshData()
  // The directive's effect restyles the button in Vue's next flush, not at once.
  await nextTick()
}

async function tap() {
  act.mockClear()
  button.click()
  // Outlasts the delay of 10 after which an agreed tap is repeated.
  await app.pass(20)
  return act.mock.calls.length
}

beforeEach(async () => {
  app = startTestApp()
  await app.pass()
})

describe('the rules of a hospital', () => {
  it('hold until another hospital is chosen, also for what is on show already', async () => {
    show('home->MAIN_TAB')
    await choose({ type: 'DISABLE', message: '暂停' })
    // Items are evaluated in order, so the popup is read after the tap that opens it.
    expect([button.style.opacity, await tap(), popup()?.spec.content]).toEqual(['0.5', 0, '暂停'])
    await choose({ type: 'HIDDEN' })
    expect(button.style).toMatchObject({ display: 'none', opacity: '' })
    await choose(null)
    expect([button.style.display, await tap()]).toEqual(['', 1])
  })

  it('hold for their screen only, also when it is built out of sight', async () => {
    await choose({ type: 'HIDDEN' })
    show('login')
    expect(button.style.display).toBe('')
    await app.go('login')
    // The button's state comes from the view around it, not from the router, which is at "login"
    // by now.
    show('home->MAIN_TAB')
    expect(button.style.display).toBe('none')
  })

  it.each([
    ['CONFIRM', undefined, 0],
    ['CONFIRM', false, 0],
    ['CONFIRM', true, 1],
    ['ALERT', true, 1],
  ])('%s: answered with %s the element acts %i times', async (type, answer, times) => {
    show('home->MAIN_TAB')
    await choose({ type, content: '须知' })
    expect(await tap()).toBe(0)
    expect(popup()?.spec.content).toBe('须知')
    app.get('Overlays').closePopup(answer)
    await app.pass(20)
    // Counts the repeated click too: with CONFIRM and true, the first tap gives 0 and the repeat
    // makes it 1.
    expect(act).toHaveBeenCalledTimes(times)
    // The next tap is asked about again.
    expect(await tap()).toBe(0)
  })
})
