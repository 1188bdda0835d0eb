import { expect, test } from './test'

const doctor = 'hospitalID=2101&hospitalId=2101&deptCode=210101&doctorCode=2101011&UUID=Q1'

test("who scans a doctor's code without an account gives name and phone and gets to the doctor", async ({
  page,
}) => {
  await page.goto(`/?wx_forward=qrcode_skip_controller&businessType=1&openId=e2e-new&${doctor}#/`)
  const who = page.locator('[data-state=record_patient_idCard]')
  await expect(who.getByText('许怀瑾')).toBeVisible()
  await who.getByLabel('姓名').fill('冯小满')
  await who.getByLabel('身份证号').fill('999001199104150041')
  await who.getByRole('button', { name: '下一步' }).click()

  const phone = page.locator('[data-state=record_patient_number]')
  await phone.getByLabel('手机号').fill('13900139071')
  await phone.getByRole('button', { name: '获取验证码' }).click()
  await expect(phone.getByRole('button', { name: /剩余/ })).toBeDisabled()
  await phone.getByLabel('验证码').fill('123456')
  await phone.getByRole('button', { name: '提交' }).click()
  await expect(page.locator('[data-state=doctor_info]')).toBeVisible()

  // The forms are over; nothing leads back into them. A busy browser takes a while to leave them behind.
  await expect(page).toHaveURL(/doctor_info/)
  await page.goBack()
  await expect(page.locator('[data-state="home->MAIN_TAB"]')).toBeVisible()
})

test('a code lets its user in until somebody logs in by hand, and can be left', async ({ page }) => {
  await page.goto(`/?wx_forward=qrcode_skip_controller&businessType=3&openId=demo-open-id&${doctor}#/`)
  await expect(page.locator('[data-state=patient_card_recharge]')).toBeVisible()
  await expect(page).toHaveURL(/patient_card_recharge/)
  expect(page.url()).not.toContain('demo-open-id')
  await page.goBack()
  await expect(page.locator('[data-state="home->MAIN_TAB"]')).toBeVisible()

  await page.evaluate(() => (location.hash = '/login'))
  await page.getByLabel('手机号').fill('13800138001')
  await page.getByLabel('密码', { exact: true }).fill('demo123')
  await page.getByRole('button', { name: /^登\s*录$/ }).click()
  await expect(page.locator('[data-state="home->MAIN_TAB"]')).toBeVisible()
  await page.reload()
  await page.locator('#tabbar').getByText('个人中心').click()
  await expect(page.getByText('138****8001')).toBeVisible()
})
