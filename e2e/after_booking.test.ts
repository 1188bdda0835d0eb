/*
 * Tests two paths around a booking in the browser: a visitor registers in the middle of one, and a
 * patient cancels one from its record. Both open the doctor at place 0 and pick a morning slot.
 */
import { expect, logIn, openDoctor, test } from './test'

test('who has no account gets one on the way to the booking', async ({ page }) => {
  await page.goto('/?wx_forward=home&hospitalID=2101&businessType=0#/')
  await page.locator('#tabbar').waitFor()
  const doctor = await openDoctor(page, 0)
  await doctor
    .getByRole('button', { name: /上午.*余/ })
    .first()
    .click()
  await page.getByLabel('姓名').fill('钱小满')
  await page.getByLabel('身份证号').fill('110101199003078937')
  await page.getByLabel('手机号').fill('13900000310')
  await page.getByRole('button', { name: '获取验证码' }).click()
  await expect(page.getByText('验证码已发送')).toBeVisible()
  await page.getByLabel('验证码').first().fill('123456')
  await page.getByRole('button', { name: '下一步' }).click()
  // Label matching accepts parts of a label, so without exact this would also hit 确认密码.
  await page.getByLabel('密码', { exact: true }).fill('secret1')
  await page.getByLabel('确认密码').fill('secret1')
  await page.getByRole('button', { name: '继续预约' }).click()
  await expect(page.getByRole('heading', { name: '确认预约信息' })).toBeVisible()
  await expect(page.getByText('钱小满')).toBeVisible()
  // Going back from the confirmation must lead to the doctor, not into the registration forms just
  // completed.
  await page.getByRole('button', { name: '返回' }).click()
  await expect(page.getByRole('heading', { name: '医生主页' })).toBeVisible()
})

test('a booking to be paid later is turned down from its record', async ({ page }) => {
  await logIn(page, '13800138004')
  const doctor = await openDoctor(page, 0)
  // The second day is paid at the hospital.
  await doctor
    .getByRole('button', { name: /上午.*余/ })
    .nth(1)
    .click()
  await page.getByRole('button', { name: /^确认预约/ }).click()
  await expect(page.getByText('预约成功', { exact: true })).toBeVisible()
  await page.getByText('预约详情').click()
  await page.getByRole('button', { name: '取消预约' }).click()
  // The dialog's button has the same name as the one that opened it, so the search is limited to
  // the dialog.
  await page.getByRole('dialog').getByRole('button', { name: '取消预约' }).click()
  await expect(page.getByRole('main').getByText('已取消', { exact: true })).toBeVisible()
})
