import { expect, test } from './test'

test('a measure is entered and seen in the trend', async ({ page }) => {
  await page.goto('/?wx_forward=home&hospitalID=2101&businessType=0#/')
  await page.locator('#tabbar').waitFor()
  await page.evaluate(() => (location.hash = '/health_manage'))
  await page.getByLabel('手机号').fill('13800138000')
  await page.getByLabel('密码', { exact: true }).fill('demo123')
  await page.getByRole('button', { name: /^登\s*录$/ }).click()
  await page.getByRole('button', { name: '记录血压' }).click()

  const form = page.locator('[data-state=weight_add]')
  await form.getByLabel('收缩压').fill('118')
  await form.getByLabel('舒张压').fill('76')
  await form.getByLabel('心率').fill('68')
  await form.getByRole('button', { name: '保存' }).click()

  const trend = page.locator('[data-state=weight_manage]')
  await expect(trend).toContainText('118/76 mmHg')
  await expect(trend.getByText('118 mmHg', { exact: true }).last()).toBeInViewport()
  await page.getByRole('button', { name: '返回' }).click()
  await expect(page.locator('[data-state=health_manage]')).toContainText('118/76')
})
