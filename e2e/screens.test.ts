import { expect, test, type Browser } from '@playwright/test'
import { RouterConfig } from '../src/app/RouterConfig'
import { MESSAGE_SKIP_ROUTER_TABLE } from '../src/app/routes/MESSAGE_SKIP_ROUTER_TABLE'
import { StateRegistry } from '../src/screen_framework/states'

const registry = new StateRegistry()
registry.register(new RouterConfig().getTables())
// Two states have one address: the first answers it.
const states = registry.all.filter((state) => registry.atAddress(state.address) === state)
// Links of text messages are for somebody else and log the user out: they come last.
const isLink = ({ name }: { name: string }) => name in MESSAGE_SKIP_ROUTER_TABLE
const screens = [...states.filter((state) => !isLink(state)), ...states.filter(isLink)].map(
  ({ address, root }) => ({ address, screen: root.name }),
)

/** The app of a patient who has what screens ask for: a hospital, a login, a current patient and a card. */
async function openApp(browser: Browser) {
  const page = await browser.newPage()
  await page.goto('/?wx_forward=home&hospitalID=2101&businessType=0#/')
  await page.locator('#tabbar').waitFor()
  await page.evaluate(() => (location.hash = '/login'))
  await page.getByLabel('手机号').fill('13800138000')
  await page.getByLabel('密码', { exact: true }).fill('demo123')
  await page.getByRole('button', { name: /^登\s*录$/ }).click()
  await page.locator('#tabbar').waitFor()
  return page
}

interface Walk {
  wanted: typeof screens
  first: number
  step: number
}

/** Runs in the page: enters every so many-th screen and gives what is wrong with them. */
async function walk({ wanted, first, step }: Walk) {
  const faults: string[] = []
  const pass = (time: number) => new Promise((resolve) => setTimeout(resolve, time))
  const screenAt = new Map(wanted.map(({ address, screen }) => [address, screen]))
  const shown = () => document.querySelector<HTMLElement>('.screens > .view:not([style*="none"])')
  const isEmpty = () => !shown()?.innerText.trim() || !!shown()?.querySelector('.van-loading')
  /** A screen may lead on to another one, and the browser's history follows later. */
  const isSettled = () =>
    !!history.state && screenAt.get(decodeURIComponent(location.hash.slice(1))) === shown()?.dataset.state

  for (let at = first; at < wanted.length; at += step) {
    const { address, screen } = wanted[at]
    console.info(address)
    const moved = new Promise((resolve) => addEventListener('popstate', resolve, { once: true }))
    location.hash = address
    await moved
    await pass(0)
    const entered = shown()?.dataset.state
    if (entered !== screen) faults.push(`${address}: shows ${entered}`)
    const latest = Date.now() + 5000
    while ((isEmpty() || !isSettled()) && Date.now() < latest) await pass(10)
    if (isEmpty()) faults.push(`${address}: stays empty`)
  }
  return faults
}

test('every screen opens, shows something and causes no error', async ({ browser }) => {
  test.setTimeout(120_000)
  // Side by side it takes a few seconds.
  const step = 4
  const faults = await Promise.all(
    Array.from({ length: step }, async (_, first) => {
      const page = await openApp(browser)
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
      return [...(await page.evaluate(walk, { wanted: screens, first, step })), ...errors]
    }),
  )
  expect(faults.flat()).toEqual([])
})
