import { expect, test } from '@playwright/test'
import { fakeShell } from '../demo/shell'

test('runs in a phone shell whose plugins come late', async ({ page }) => {
  await page.addInitScript(fakeShell, { platform: 'Android' })
  await page.goto('/')
  await expect(page.locator('#tabbar')).toBeVisible()
  const calls = () => page.evaluate(() => window.shellCalls?.map(([name]) => name))
  await expect.poll(calls).toContain('splashscreen.hide')

  // A tapped notification opens its screen; the back key leads home, and from there out of the app.
  await page.evaluate(() =>
    (
      window as unknown as { jsInterface: { clickStatusBarPushMessage(message: object): void } }
    ).jsInterface.clickStatusBarPushMessage({ router: 'hospital_selector' }),
  )
  await expect(page.locator('[data-state=hospital_selector]')).toBeVisible()
  await page.keyboard.press('Escape')
  await expect(page.locator('#tabbar')).toBeVisible()
  await page.keyboard.press('Escape')
  expect(await calls()).toContain('pubplugin.goHome')
})
