import { expect, test } from './test'

test('a patient looks up when a doctor sees patients and what a medicine costs', async ({ page }) => {
  await page.goto('/?wx_forward=home&hospitalID=2201&businessType=0#/')
  await page.getByRole('button', { name: '医生排班' }).click()
  await page.getByPlaceholder('搜索科室关键词').fill('xxgnk')
  await page.getByText('心血管内科').click()

  const doctors = page.locator('.doctors button')
  await expect(doctors.first()).toHaveAttribute('aria-pressed', 'true')
  const [pages, weeks] = [0, 1].map((index) => page.getByRole('button', { name: '下一页' }).nth(index))
  await weeks.click()
  await expect(page.locator('.week-strip').nth(1)).toBeInViewport()
  await pages.click()
  await doctors.nth(9).click()
  await expect(doctors.nth(9)).toHaveAttribute('aria-pressed', 'true')
  await expect(page.locator('.week-strip').first()).toBeInViewport()
  await page.goBack()
  await page.goBack()

  await page.getByRole('button', { name: '价格公示' }).click()
  await page.getByPlaceholder('请输入药品名称或药品拼音').fill('amxl')
  await page.getByRole('button', { name: '阿莫西林胶囊' }).click()
  await expect(page.getByText('¥9.95')).toBeVisible()
})
