/*
 * Checks that the emergency call still reaches the dialler when the servers refuse requests and no
 * position is known.
 */
import { expect, logIn, test } from './test'

test('an ambulance can be called with everything refused and no position', async ({ page }) => {
  await logIn(page)
  const body = JSON.stringify({ success: false, message: '服务器拒绝了请求' })
  // Set after the login, which needs real answers.
  await page.route(/\.jspx|hv_sufferers_circle/, (route) =>
    route.fulfill({ contentType: 'application/json', body }),
  )
  await page.evaluate(() => (location.hash = '/callAmbulance'))
  await page.getByRole('button', { name: '拨打 120' }).click()
  // Listening starts before the click, so the request cannot slip by.
  const dialled = page.waitForRequest(/^tel:/)
  await page.getByRole('dialog').getByRole('button', { name: '确定' }).click()
  expect((await dialled).url()).toBe('tel:120')
  await expect(page.getByText('没有获取到您的位置，请在电话中说明地点')).toBeVisible()
})
