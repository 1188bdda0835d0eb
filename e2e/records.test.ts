import { expect, logIn, payAtTill, test } from './test'

test('a patient pays for one booking, gives another up and books the same doctor again', async ({ page }) => {
  await logIn(page)
  await page.getByRole('tab', { name: '个人中心' }).click()
  await page.getByRole('button', { name: '挂号记录' }).click()

  const bookings = page.locator('[data-state=appointment_regist_list]').getByRole('article')
  const unpaid = bookings.filter({ hasText: '待支付' })
  await expect(unpaid).toHaveCount(2)
  await expect(unpaid.first()).toContainText(/支付剩余时间 (\d+:)?\d+:\d\d/)
  await unpaid.first().getByRole('button', { name: '去支付 ¥50.00' }).click()
  await page.getByText('更多支付方式').click()
  await page.getByRole('radio', { name: '银联在线支付' }).click()
  await page.getByRole('button', { name: '确认支付 ¥50.00' }).click()
  await payAtTill(page)
  await page.getByRole('button', { name: '返回' }).click()
  await expect(page.getByRole('status').filter({ hasText: '预约成功' })).toBeVisible()
  await page.getByRole('button', { name: '全部预约' }).click()

  await expect(unpaid).toHaveCount(1)
  await unpaid.getByRole('button', { name: '取消订单' }).click()
  const question = page.getByRole('dialog')
  await expect(question).toContainText('是否取消该订单？')
  await question.getByRole('button', { name: '取消订单' }).click()
  await expect(question).toContainText('已取消')
  await question.getByRole('button').click()
  await expect(unpaid).toHaveCount(0)

  const given = bookings.filter({ hasText: '已退号' })
  await given.getByRole('button', { name: '再次预约' }).click()
  await page
    .getByRole('button', { name: /^约.*医生$/ })
    .first()
    .click()
  await expect(page.locator('[data-state=doctor_info]')).toContainText('预约最近的号')
})
