import { expect, test, type Page } from './test'
import { fakeShell } from '../demo/shell'

const tapNotification = (page: Page, message: object) =>
  page.evaluate(
    (tapped) =>
      (
        window as unknown as { jsInterface: { clickStatusBarPushMessage(message: object): void } }
      ).jsInterface.clickStatusBarPushMessage(tapped),
    message,
  )

test('runs in a phone shell whose plugins come late', async ({ page }) => {
  await page.addInitScript(fakeShell, { platform: 'Android' })
  await page.goto('/')
  await expect(page.locator('#tabbar')).toBeVisible()
  const calls = () => page.evaluate(() => window.shellCalls?.map(([name]) => name))
  await expect.poll(calls).toContain('splashscreen.hide')

  // A tapped notification opens its screen; the back key leads home, and from there out of the app.
  await tapNotification(page, { router: 'multiple_city_list' })
  await expect(page.locator('[data-state=multiple_city_list]')).toBeVisible()
  await page.keyboard.press('Escape')
  await expect(page.locator('#tabbar')).toBeVisible()
  await page.keyboard.press('Escape')
  expect(await calls()).toContain('pubplugin.goHome')
})

test('a notification may be of any kind, right after the start', async ({ page }) => {
  await page.addInitScript(fakeShell, { platform: 'Android' })
  await page.goto('/')
  await expect(page.locator('#tabbar')).toBeVisible()
  // None of these screens has been here to bring its code along.
  const routers = [
    'message->MAIN_TAB',
    'paid_record',
    'rush_clinic_detail',
    'treatment_plan_push',
    'unified_push',
  ]
  for (const router of routers) await tapNotification(page, { router, param: '{}' })
})

test('who calls before the script of the app has come is answered then', async ({ page }) => {
  let arrive = () => {}
  const arrival = new Promise<void>((done) => (arrive = done))
  await page.route('**/assets/index-*.js', async (route) => {
    await arrival
    await route.continue()
  })
  await page.goto('/', { waitUntil: 'commit' })
  await page.waitForFunction(() => 'jsInterface' in window)
  await tapNotification(page, { router: 'multiple_city_list' })
  arrive()
  await expect(page.locator('[data-state=multiple_city_list]')).toBeVisible()
})
