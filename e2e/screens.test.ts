import { expect, test, type Page } from '@playwright/test'
import { DOCTOR_STATES } from '../src/app/FilterConfig'
import { RouterConfig } from '../src/app/RouterConfig'
import { MESSAGE_SKIP_ROUTER_TABLE } from '../src/app/routes/MESSAGE_SKIP_ROUTER_TABLE'
import { StateRegistry } from '../src/screen_framework/states'
import { prepareBarriers } from './test'

const registry = new StateRegistry()
registry.register(new RouterConfig().getTables())
// Two states have one address: the first answers it.
const states = registry.all.filter((state) => registry.atAddress(state.address) === state)
// Links of text messages are for somebody else and log the user out: they come last.
const isLink = ({ name }: { name: string }) => name in MESSAGE_SKIP_ROUTER_TABLE
const isDoctors = ({ name }: { name: string }) => DOCTOR_STATES.includes(name)
const named = (some: typeof states) => some.map(({ address, root }) => ({ address, screen: root.name }))
const screens = named([
  ...states.filter((state) => !isLink(state) && !isDoctors(state)),
  ...states.filter(isLink),
])

/** The app of a patient who has what screens ask for: a hospital, a login, a current patient and a card. */
async function logIn(page: Page) {
  await page.goto('/?wx_forward=home&hospitalID=2101&businessType=0#/')
  await page.locator('#tabbar').waitFor()
  await page.evaluate(() => (location.hash = '/login'))
  await page.getByLabel('手机号').fill('13800138000')
  await page.getByLabel('密码', { exact: true }).fill('demo123')
  await page.getByRole('button', { name: /^登\s*录$/ }).click()
  await page.locator('#tabbar').waitFor()
}

/** Runs in the page: enters the screens one after the other and gives what is wrong with them. */
async function walk(wanted: typeof screens) {
  const faults: string[] = []
  const pass = (time: number) => new Promise((resolve) => setTimeout(resolve, time))
  const screenAt = new Map(wanted.map(({ address, screen }) => [address, screen]))
  const shown = () => document.querySelector<HTMLElement>('.screens > .view:not([style*="none"])')
  const isEmpty = () => !shown()?.innerText.trim() || !!shown()?.querySelector('.van-loading')
  /** A screen may lead on to another one, and the browser's history follows later. */
  const isSettled = () => {
    const screen = screenAt.get(decodeURIComponent(location.hash.slice(1)))
    return !!history.state && (!screen || screen === shown()?.dataset.state)
  }

  for (const { address, screen } of wanted) {
    console.info(address)
    const moved = new Promise((resolve) => addEventListener('popstate', resolve, { once: true }))
    location.hash = address
    await moved
    await pass(0)
    const entered = shown()?.dataset.state
    if (entered !== screen) faults.push(`${address}: shows ${entered}`)
    // Only a screen that is broken takes so long, however busy the machine.
    const latest = Date.now() + 60_000
    while ((isEmpty() || !isSettled()) && Date.now() < latest) await pass(10)
    if (isEmpty()) faults.push(`${address}: stays empty`)
    for (const barrier of await window.findBarriers()) faults.push(`${address}: ${barrier}`)
  }
  return faults
}

// Side by side, each in one page that goes from screen to screen.
test.describe.configure({ mode: 'parallel' })
const SHARES = 8
for (let share = 0; share < SHARES; share++)
  test(`screens ${share + 1}/${SHARES} open, show something, cause no error and can be used by everybody`, async ({
    page,
  }) => {
    await logIn(page)
    await check(
      page,
      screens.filter((_, at) => at % SHARES === share),
    )
  })

test('so do those of doctors', async ({ page }) => {
  await logIn(page)
  await page.evaluate(() => (location.hash = '/doctor_login'))
  await page.getByRole('button', { name: '先体验一下' }).click()
  await page.getByRole('heading', { name: '医生工作台' }).waitFor()
  await check(page, named(states.filter(isDoctors)))
})

async function check(page: Page, wanted: typeof screens) {
  test.setTimeout(1_200_000)
  const errors: string[] = []
  let address = ''
  page.on('pageerror', (error) => errors.push(`${address}: ${error}`))
  page.on('console', (message) => {
    const text = message.text()
    if (message.type() === 'info') address = text
    // Pages and pictures of others are not there.
    else if (message.type() === 'error' && !text.startsWith('Failed to load resource'))
      errors.push(`${address}: ${text}`)
  })
  await prepareBarriers(page)
  expect([...(await page.evaluate(walk, wanted)), ...errors]).toEqual([])
}
