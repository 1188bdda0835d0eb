/*
 * Opens two tabs in one browser context, where they share storage and the log-in, and checks that
 * what one does reaches the other without harm. The cases are a log-off, a bill open in both tabs
 * and a reload after the other tab has changed patient and hospital. openTab makes the second tab,
 * and it is opened after logIn so that it starts with the person already known.
 */
import { expect, logIn, payAtTill, test, type Page } from './test'

/** Another tab of the same browser. */
async function openTab(page: Page, hospital: string) {
  // A page from the same context shares localStorage with the first; a new context would start
  // empty.
  const tab = await page.context().newPage()
  await tab.goto(`/?wx_forward=home&hospitalID=${hospital}&businessType=0#/`)
  await tab.locator('#tabbar').waitFor()
  return tab
}

/** What the device keeps of a person, whatever the page makes of it. */
const kept = (page: Page) =>
  page.evaluate(() => {
    // An empty frame has the origin of the page but a window of its own, so its localStorage is
    // untouched by anything the app has put over that of its own window.
    const frame = document.body.appendChild(document.createElement('iframe'))
    const { userId, _app1, searchHistories, localMessageData } = frame.contentWindow!.localStorage
    // The values are plain strings or undefined by now, so they outlive the frame.
    frame.remove()
    return { userId, _app1, searchHistories, localMessageData }
  })

test('after a log-off the other tab is nobody’s, and leaves the next person alone', async ({ page }) => {
  await logIn(page, '13800138003')
  const other = await openTab(page, '2101')
  await other.locator('#tabbar').getByText('个人中心').click()
  await other
    .getByRole('button', { name: /就诊者/ })
    .first()
    .click()
  const person = other.locator('[data-state=comm_patient_detail]')
  await expect(person.getByLabel('姓名')).toHaveValue('孙晓棠')

  await page.locator('#tabbar').getByText('个人中心').click()
  await page.getByRole('button', { name: '设置' }).click()
  await page.getByRole('button', { name: '退出登录' }).click()
  await page.getByRole('dialog').getByRole('button', { name: '退出登录' }).click()
  // Nothing is tapped in the other tab: it has to notice the log-off by itself.
  await expect(other.locator('[data-state=login]')).toBeVisible()
  await expect(person).toHaveCount(0)

  await logIn(page, '13800138001')
  const next = await kept(page)
  // Without this, two empty stores would be equal below and the test would pass with nobody logged
  // in.
  expect(next.userId).toBeTruthy()
  // Neither a screen nor a step back writes anything of the person before.
  await other.getByRole('button', { name: '返回' }).click()
  await other.locator('#tabbar').waitFor()
  expect(await kept(page)).toEqual(next)
})

test('what one tab pays the other does not pay too, neither meanwhile nor again', async ({ page }) => {
  await logIn(page, undefined, '2202')
  const other = await openTab(page, '2202')
  // Both tabs are brought to the confirm button before either pays, so that each has the same open
  // bill on show.
  for (const tab of [page, other]) {
    await tab.getByRole('button', { name: '门诊缴费' }).click()
    await tab.getByRole('radio').first().click()
    await tab.getByRole('button', { name: /结\s*算/ }).click()
    await tab.getByRole('button', { name: /^确认支付/ }).waitFor()
  }
  for (const tab of [page, other]) {
    await tab.getByText('更多支付方式').click()
    await tab.getByText('工商银行').click()
  }
  await page.getByRole('button', { name: /^确认支付/ }).click()
  // The till must be open in the first tab before the second one tries, or there would be no
  // payment under way to be refused for.
  await expect(page.frameLocator('iframe').getByText('已支付')).toBeVisible()
  await other.getByRole('button', { name: /^确认支付/ }).click()
  await expect(other.getByText('另一个页面正在支付这笔费用')).toBeVisible()
  await payAtTill(page)
  await page.getByRole('button', { name: '返回' }).click()
  await page.locator('[data-state=clinicPaid]').waitFor()
  // After the payment the button goes from the other tab too, so the bill can't be paid from there
  // a second time.
  await expect(other.getByRole('button', { name: /^确认支付/ })).toBeHidden()
})

test('a tab that is loaded anew acts for its own patient at its own hospital', async ({ page }) => {
  await logIn(page)
  const center = page.locator('[data-state="center->MAIN_TAB"]')
  await page.locator('#tabbar').getByText('个人中心').click()
  await expect(center).toContainText('陈思远当前就诊者')
  const other = await openTab(page, '2201')
  await other.locator('#tabbar').getByText('个人中心').click()
  await other.getByRole('button', { name: '切换', exact: true }).click()
  await other.locator('[data-state=custom_patient]').getByText('李桂兰').click()
  await expect(other.locator('[data-state="center->MAIN_TAB"]')).toContainText('李桂兰当前就诊者')

  // By now the other tab has chosen another patient and hospital, so a reload that took the latest
  // choice of the browser would show the wrong ones.
  await page.reload()
  await expect(center).toContainText('陈思远当前就诊者')
  await page.locator('#tabbar').getByText('就医').click()
  await expect(page.locator('[data-state="home->MAIN_TAB"]')).toContainText('北京澄湖医院')
})
