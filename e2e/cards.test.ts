/*
 * Follows a patient who asks for the visit code at a hospital where a card is needed first. The
 * wish has to survive the login and the adding of a card, and the code must appear at the end
 * without being asked for again.
 */
import { expect, test } from './test'

test('who shows the code at a new hospital adds a card first, and gets to the code', async ({ page }) => {
  await page.goto('/?wx_forward=home&hospitalID=2501&businessType=0#/')
  await page.getByRole('tab', { name: '个人中心' }).click()
  await page.getByRole('button', { name: '就诊码' }).click()

  // Tying the locators to one screen's data-state keeps like-named controls elsewhere from
  // matching.
  const login = page.locator('[data-state=login]')
  await login.getByLabel('手机号').fill('13800138000')
  await login.getByLabel('密码', { exact: true }).fill('demo123')
  await login.getByRole('button', { name: /^登\s*录$/ }).click()
  await page.getByText('该项业务需要您先添加就诊卡信息').waitFor()
  await page.getByRole('button', { name: '前往添加' }).click()

  const choice = page.locator('[data-state=patient_card_select]')
  await choice.getByRole('button', { name: '添加就诊卡' }).click()
  const form = page.locator('[data-state=patient_card_add]')
  await form.getByText('卡类型').click()
  await page.getByRole('radio', { name: '社保卡' }).click()
  // Too short for the rule of one letter and eight digits, so the form must refuse it; A20260001
  // below fits.
  await form.getByLabel('卡号').fill('123')
  await form.getByRole('button', { name: '添加', exact: true }).click()
  await form.getByText('社保卡号是1位字母加8位数字').waitFor()
  await form.getByLabel('卡号').fill('A20260001')
  await form.getByRole('button', { name: '添加', exact: true }).click()

  await choice.getByRole('button', { name: /A20260001/ }).click()
  await page.getByRole('button', { name: '使用此卡' }).click()
  const code = page.getByRole('img', { name: '出示给医院扫描的码' })
  await expect(code).toBeVisible()
  // A tiny image would also count as visible, so the width is checked as well.
  expect((await code.boundingBox())!.width).toBeGreaterThan(280)
  // The way back is set once the screens of the card have been left.
  await expect(page).not.toHaveURL(/patient_card/)
  await page.goBack()
  await expect(page.locator('#tabbar')).toBeVisible()
})
