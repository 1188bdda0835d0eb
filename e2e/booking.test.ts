/*
 * Tests booking in the browser, from choosing a slot to paying, including a slot lost to someone
 * quicker and a payment whose result cannot be fetched. The helper choose ends at the confirmation
 * and pay starts at the payment screen, so the tests add what lies between and after.
 */
import { expect, logIn, openDoctor, type Page, payAtTill, test } from './test'

/** Nobody else looks at the bookings of this patient. */
const BOOKER = '13800138050'

/** From the home page to the confirmation of a number. */
async function choose(page: Page, place: number, when: RegExp) {
  const doctor = await openDoctor(page, place)
  await doctor.getByRole('button', { name: when }).first().click()
}
/**
 * Tells slots apart by their label. In these tests TODAY leads to a button that says 确认挂号, LATER
 * to one that says 确认预约.
 */
const [TODAY, LATER] = [/昼夜.*余/, /上午.*余/]

/** Pays on the page of the pay type that is offered first. */
async function pay(page: Page, amount: string) {
  await page.getByRole('button', { name: `确认支付 ${amount}` }).click()
  await payAtTill(page)
}

test('an appointment is made from the department to the payment', async ({ page }) => {
  await logIn(page, BOOKER)
  await choose(page, 0, LATER)
  await expect(page.getByText('罗锦书')).toBeVisible()
  await page.getByRole('checkbox', { name: '购买病历本' }).click()
  // The double click must still end in a single payment screen.
  await page.getByRole('button', { name: '确认预约 ¥17.00' }).dblclick()
  await pay(page, '¥17.00')
  await page.getByRole('button', { name: '返回' }).click()
  await expect(page.getByText('预约成功', { exact: true })).toBeVisible()

  // The browser's own back button leads to no second booking.
  await expect(page).toHaveURL(/appointment_result/)
  // The URL was awaited first, because going back before the result page is in the history would
  // test another step.
  await page.goBack()
  await expect(page.locator('[data-state="zerede->MAIN_TAB"]')).toBeVisible()
  await expect(page.getByRole('button', { name: /^确认(预约|支付)/ })).toBeHidden()
})

test('a number of today is registered with money that the card holds', async ({ page }) => {
  await logIn(page, BOOKER)
  await choose(page, 0, TODAY)
  await page.getByRole('button', { name: '确认挂号 ¥15.00' }).click()
  await page.getByText('更多支付方式').click()
  // Paying from the card's balance involves no till, hence no call of pay here.
  await page.getByRole('radio', { name: /预交金支付/ }).click()
  await page.getByRole('button', { name: '确认支付 ¥15.00' }).click()
  await expect(page.getByText('挂号成功', { exact: true })).toBeVisible()
})

test('who was a moment too late for a number learns it, and takes another one', async ({ page, browser }) => {
  // No other test in this file uses this place, so they do not compete for its slots.
  const LAST = 2
  await logIn(page, BOOKER)
  await choose(page, LAST, LATER)
  await expect(page.getByRole('button', { name: /^确认预约/ })).toBeEnabled()

  // A page made by the browser itself gets its own context, so this second login leaves the first
  // one alone.
  const other = await browser.newPage()
  await logIn(other, '13800138004')
  await choose(other, LAST, LATER)
  await other.getByRole('button', { name: /^确认预约/ }).click()
  // Reaching the payment screen is enough to take the slot; the other patient does not pay.
  await expect(other.getByRole('heading', { name: '支付订单' })).toBeVisible()
  await other.close()

  await page.getByRole('button', { name: /^确认预约/ }).click()
  await expect(page.getByRole('main').getByText('该号源刚刚被约走')).toBeVisible()
  await page.getByRole('button', { name: '返回' }).click()
  await page.getByRole('button', { name: TODAY }).first().click()
  await expect(page.getByRole('button', { name: /^确认挂号/ })).toBeEnabled()
})

test('a payment that was cut off is found paid, and the booking stands', async ({ page }) => {
  await logIn(page, '13800138004')
  await choose(page, 1, LATER)
  await page.getByRole('dialog').getByText('08:00').first().click()
  await page.getByRole('button', { name: /^确认预约/ }).click()
  await pay(page, '¥15.00')
  const question = /op=payHandle/
  // The money has been paid by now; just the question about the result fails, until the route is
  // removed again.
  await page.route(question, (route) => route.fulfill({ status: 500 }))
  await page.getByRole('button', { name: '返回' }).click()
  await expect(page.getByText('支付结果正在确认中，请勿重复支付。')).toBeVisible()
  await page.unroute(question)
  await page.getByRole('button', { name: '查询支付结果' }).click()
  await expect(page.getByText('预约成功', { exact: true })).toBeVisible()
})
