import { expect, logIn, type Page, test } from './test'

/** The text message that the hospital has sent to this account, as the page of entries lists it. */
async function linkFor(page: Page, title: string) {
  await page.goto('/demo/entries')
  return (await page.getByRole('link', { name: title, exact: true }).getAttribute('href'))!
}

async function logInByPassword(page: Page, phone: string) {
  await page.goto('/#/')
  await page.locator('#tabbar').waitFor()
  await page.evaluate(() => (location.hash = '/login'))
  await page.getByLabel('手机号').fill(phone)
  await page.getByLabel('密码', { exact: true }).fill('demo123')
  await page.getByRole('button', { name: /^登\s*录$/ }).click()
  await expect(page.locator('[data-state="home->MAIN_TAB"]')).toBeVisible()
}

test("a forwarded text message takes nobody's account or writing away, unless they want it to", async ({
  page,
  context,
}) => {
  const link = await linkFor(page, '业务短信，直接登录')
  await logInByPassword(page, '13800138003')
  await page.evaluate(() => (location.hash = '/abouthelv/newFeedback'))
  await page.getByRole('button', { name: '我要提问' }).click()
  const text = page.locator('textarea').last()
  await text.fill('候诊区太冷')

  const opened = await context.newPage()
  const home = opened.locator('[data-state="home->MAIN_TAB"]')
  const question = opened.getByText('此链接属于138****8000，您正在使用138****8003')
  await opened.goto(link)
  await expect(question).toBeVisible()
  await opened.getByRole('button', { name: '取消' }).click()
  await expect(home).toBeVisible()
  await opened.reload()
  await opened.locator('#tabbar').getByText('个人中心').click()
  await expect(opened.getByText('138****8003', { exact: true })).toBeVisible()
  await expect(text).toHaveValue('候诊区太冷')

  await opened.goto('about:blank')
  await opened.goto(link)
  await expect(question).toBeVisible()
  await opened.getByRole('button', { name: '切换账号' }).click()
  await expect(home).toBeVisible()
  await opened.locator('#tabbar').getByText('个人中心').click()
  await expect(opened.getByText('138****8000', { exact: true })).toBeVisible()
  await expect(page.getByLabel('手机号')).toBeVisible()
})

test('the code of somebody else’s message, declined, leaves the account and its hospital as they were', async ({
  page,
}) => {
  const link = await linkFor(page, '业务短信，需要提取码')
  await logIn(page, '13800138003', '2201')
  await page.goto('about:blank')
  await page.goto(link)
  await page.getByLabel('提取码').fill('1234')
  await page.getByRole('button', { name: '确定' }).click()
  await page.getByRole('dialog').getByRole('button', { name: '取消' }).click()
  await expect(page.locator('[data-state="home->MAIN_TAB"]')).toContainText('杭州云麓医院')
  await page.locator('#tabbar').getByText('个人中心').click()
  await expect(page.getByText('138****8003', { exact: true })).toBeVisible()
})
