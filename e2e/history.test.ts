import { expect, test, type Page } from './test'

const HOME = 'home->MAIN_TAB'

const type = (page: Page, address: string) =>
  page.evaluate((hash) => void (location.hash = hash), `#${address}`)

/** The one screen on show, and the address that the browser shows for it. */
async function shows(page: Page, state: string, address = `/${state}`) {
  await expect(page.locator('.view[data-state]:visible')).toHaveAttribute('data-state', state)
  await expect.poll(() => page.evaluate(() => decodeURI(location.hash))).toBe(`#${address}`)
}

test("the browser's buttons and typed addresses move through the app's screens", async ({ page }) => {
  await page.goto('/')
  await shows(page, HOME)
  await type(page, '/login')
  await shows(page, 'login')
  await type(page, '/regist')
  await shows(page, 'regist_user', '/regist')

  await page.goBack()
  await shows(page, 'login')
  await page.goForward()
  await shows(page, 'regist_user', '/regist')
  await page.evaluate(() => history.go(-2))
  await shows(page, HOME)

  // A gated screen leads to the login first, an unknown one home.
  await type(page, '/message->MAIN_TAB')
  await shows(page, 'login')
  await page.goBack()
  await shows(page, HOME)
  await type(page, '/regist')
  await type(page, '/nowhere')
  await shows(page, HOME)
})

test('the back button closes what lies over a screen before it leaves the screen', async ({ page }) => {
  await page.goto('/')
  await shows(page, HOME)
  await type(page, '/regist')
  await page.getByLabel('手机号').fill('13800138000')
  await page.getByRole('button', { name: '获取验证码' }).click()
  const question = page.getByText('您的账号已经注册过')
  await expect(question).toBeVisible()
  await page.goBack()
  await expect(question).toBeHidden()
  await shows(page, 'regist_user', '/regist')
  await page.goBack()
  await shows(page, HOME)
})

test('after a reload the back button leads through the screens before it, each once', async ({ page }) => {
  await page.goto('/')
  await shows(page, HOME)
  for (const [state, address] of [
    ['login', '/login'],
    ['regist_user', '/regist'],
    ['find_password', '/find_password'],
  ]) {
    await type(page, address)
    await shows(page, state, address)
  }
  await page.reload()
  await shows(page, 'find_password')
  await page.goBack()
  await shows(page, 'regist_user', '/regist')
  await page.goBack()
  await shows(page, 'login')
  await page.goForward()
  await shows(page, 'regist_user', '/regist')
  await page.goBack()
  await page.goBack()
  await shows(page, HOME)
  expect(await page.evaluate(() => history.state.at)).toBe(0)
})

test('a double tap on the back arrow goes back once', async ({ page }) => {
  await page.goto('/')
  await shows(page, HOME)
  await type(page, '/login')
  await shows(page, 'login')
  await type(page, '/find_password')
  await shows(page, 'find_password')
  await page.getByRole('button', { name: '返回' }).click({ trial: true })
  // The second tap comes while the screen moves, however slow the machine is.
  const browser = await page.context().newCDPSession(page)
  await browser.send('Animation.enable')
  await browser.send('Animation.setPlaybackRate', { playbackRate: 0.1 })
  await page.mouse.click(24, 24)
  await page.mouse.click(24, 24, { delay: 50 })
  // The screen has come to rest.
  await page.getByRole('button', { name: '返回' }).click({ trial: true })
  await shows(page, 'login')
})
