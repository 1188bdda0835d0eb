/*
 * Follows money through the app: a bill shared with the insurance, a deposit for a stay, a top-up
 * of a visit card and a refund. Three of the journeys end in pay, which confirms the order, pays
 * at the till and steps back to the app; the refund has no till. Each test logs in at a hospital
 * or with a phone number whose demo data fit its case.
 */
import { expect, logIn, payAtTill, test, type Page } from './test'

/** Pays the order on show at the till that it opens. */
async function pay(page: Page, amount: string, { asksFirst = false } = {}) {
  await page.getByRole('button', { name: `确认支付 ${amount}` }).click()
  if (asksFirst) await page.getByRole('button', { name: '继续支付' }).click()
  await payAtTill(page)
  await page.getByRole('button', { name: '返回' }).click()
}

test('the insurance pays its part of a bill, the patient the rest, and the bill says where to go', async ({
  page,
}) => {
  // An undefined phone takes the default of logIn, so that only the hospital differs.
  await logIn(page, undefined, '2301')
  await page.getByRole('button', { name: '门诊缴费' }).click()
  await page.getByRole('radio', { name: /西药/ }).click()
  await page.getByRole('button', { name: '去支付' }).click()
  await page.getByRole('button', { name: '医保支付' }).click()
  await page.getByRole('button', { name: '获取验证码' }).click()
  await page.getByLabel('验证码', { exact: true }).fill('123456')
  await page.getByLabel('医保密码').fill('888888')
  // Just the part the insurance leaves over goes through the till.
  await pay(page, '¥22.40')

  // The insurance takes its time.
  const paid = page.locator('[data-state=clinicPaid]')
  await expect(paid.getByText('正在处理')).toBeVisible()
  // Each round goes back to the list, opens the paid bills and looks for five seconds. If the bill
  // is still being worked on, toPass starts again from the back button, so the steps have to end
  // where they can begin.
  await expect(async () => {
    await paid.getByRole('button', { name: '返回' }).click()
    await page.getByRole('button', { name: '已缴' }).click()
    await expect(paid.getByText('支付成功')).toBeVisible({ timeout: 5000 })
  }).toPass()
  await paid.getByRole('button', { name: '查看详情' }).first().click()
  await expect(page.getByText('西药房3号窗口')).toBeVisible()
})

test('a deposit goes to the stay that was named', async ({ page }) => {
  await logIn(page, undefined, '2201')
  await page.getByRole('button', { name: '住院缴费' }).click()
  await page.getByLabel('住院号').fill('330099')
  await page.getByRole('button', { name: '查询' }).click()
  await page.getByRole('button', { name: '充值预交金' }).click()

  const form = page.locator('[data-state=perpaid_pay_info]')
  await expect(form).toContainText('杭州云麓医院')
  await expect(form).toContainText('330099')
  await form.getByLabel('充值金额').fill('500.25')
  await form.getByRole('button', { name: '去支付' }).click()
  // Here a question comes between the confirm button and the till, and has to be answered before
  // the frame opens.
  await pay(page, '¥500.25', { asksFirst: true })
  await expect(page.locator('[data-state=perpaid_record]').getByText('¥500.25')).toBeVisible()
})

test('a visit card is topped up, and has the money', async ({ page }) => {
  await logIn(page, '13800138020')
  await page.getByRole('button', { name: '就诊卡充值' }).click()
  await page.getByRole('button', { name: '充值', exact: true }).click()
  await page.getByLabel('充值金额').fill('80.5')
  await page.getByRole('button', { name: '去支付' }).click()
  await pay(page, '¥80.50')
  await expect(page.getByText('充值成功')).toBeVisible()
  await page.getByRole('button', { name: '返回' }).click()
  // The top-up of 80.50 has been added to the 100.00 that were on the card, which gives 180.50.
  await expect(page.getByText('¥180.50')).toBeVisible()
})

test('the money on a card is asked back, and can be followed on its way', async ({ page }) => {
  await logIn(page)
  await page.getByRole('button', { name: '就诊卡充值' }).click()
  await page.getByRole('button', { name: '申请退费' }).click()
  const form = page.locator('[data-state=patient_card_refund]')
  // The button that led here has the same name, so the search is kept to this screen.
  await form.getByRole('button', { name: '申请退费' }).click()
  await page.getByRole('dialog').getByRole('button', { name: '确定' }).click()
  const records = page.locator('[data-state=patient_card_records]')
  // Matches rows that begin with the refund words and a sum. With the words cut off, the sum is
  // looked for again on the detail screen.
  const part = records.getByText(/^退回 ¥/).last()
  // What is left on the card depends on what it has paid for.
  const amount = (await part.innerText()).replace('退回 ', '')
  await part.click()
  const way = page.locator('[data-state=refund_detail]')
  await expect(way.getByText(amount)).toBeVisible()
  await expect(way.getByText('退款到账')).toBeVisible()
})
