import { fakeShell } from '../demo/shell'
import { expect, type Page, test } from './test'

const PHONE = '13800138000'

async function login(page: Page) {
  await page.getByLabel('手机号').fill(PHONE)
  await page.getByLabel('密码', { exact: true }).fill('demo123')
  await page.getByRole('button', { name: /^登\s*录$/ }).click()
}

test('a notice leads to its booking and counts as read from then on', async ({ page }) => {
  await page.goto('/?wx_forward=home&hospitalID=2101&businessType=0#/')
  await page.locator('#tabbar').waitFor()
  await page.evaluate(() => (location.hash = '/messagecenter'))
  await login(page)
  const notice = page.getByText('预约成功', { exact: true })
  await notice.click()
  await expect(page.getByRole('heading', { name: '预约详情' })).toBeVisible()
  await expect(page.getByText('心血管内科').first()).toBeVisible()
  await page.getByRole('button', { name: '返回' }).click()
  await expect(page.getByText('报告已出', { exact: true })).toBeVisible()
  await expect(notice).toHaveCount(0)
  await page.getByRole('tab', { name: '已读' }).click()
  await expect(notice).toBeVisible()
})

test('a notification that starts the app shows its reminder once the patient has logged in', async ({
  page,
}) => {
  await page.addInitScript(fakeShell, { platform: 'Android' })
  await page.goto('/', { waitUntil: 'commit' })
  await page.waitForFunction(() => 'jsInterface' in window)
  await page.evaluate(() => {
    const shell = window as unknown as { jsInterface: { clickStatusBarPushMessage(message: object): void } }
    shell.jsInterface.clickStatusBarPushMessage({
      URL: 'doctor',
      REMIND_MESSAGE: '请按时复诊',
      ILLNESS_SUIT: '低盐饮食',
    })
  })
  await login(page)
  await expect(page.getByText('低盐饮食')).toBeVisible()
  await page.getByRole('button', { name: '返回' }).click()
  await expect(page.locator('#tabbar')).toBeVisible()
})
