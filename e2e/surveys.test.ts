/*
 * Rates a past visit after entering with a phone number and a message code, then checks that the
 * rating is kept. The path runs from the card record to the visit that awaits a rating, through
 * the form, and back to the same list, where the visit must now count as rated.
 */
import { expect, test } from './test'

test('a visit is rated with the code of a text message, without an account', async ({ page }) => {
  await page.goto('/?wx_forward=home&hospitalID=2101&businessType=0#/')
  await page.locator('#tabbar').waitFor()
  await page.evaluate(() => (location.hash = '/sms_quick_evaluate'))
  await page.getByLabel('手机号').fill('13800138000')
  await page.getByLabel('验证码').fill('602318')
  await page.getByRole('button', { name: '评价就诊' }).click()
  await page
    .locator('[data-state=sp_medical_record]')
    .getByRole('button', { name: /北京澄湖医院/ })
    .click()
  await page
    .locator('[data-state=sp_clinic_hos_record]')
    .getByRole('button', { name: /待评价/ })
    .click()

  // Without exact, the name would also match longer ones that contain it.
  await page.getByRole('button', { name: '一般', exact: true }).click()
  await page.getByRole('button', { name: '等候时间较长' }).click()
  await page.getByLabel('评论').fill('等了一个半小时')
  await page.getByRole('button', { name: '提交评价' }).click()
  await expect(page.getByRole('dialog')).toContainText('您已成功完成对医生的评价！')
  await page.getByRole('button', { name: '我知道了' }).click()
  // The comment is read from the evaluation screen after the dialog closes, not from the dialog.
  await expect(page.locator('[data-state=sp_evaluate]')).toContainText('等了一个半小时')
  await page.getByRole('button', { name: '返回' }).click()
  await expect(page.locator('[data-state=sp_clinic_hos_record]')).toContainText('已评价')
})
