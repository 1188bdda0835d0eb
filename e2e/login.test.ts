import { expect, test, type Page } from './test'
import { widenIdNo } from '../src/common/identity'

/** The demo hospital takes it for every phone. */
const CODE = '123456'
/** People whom nobody has seen before, however often the tests run. */
const newPhone = () =>
  `139${String(Date.now()).slice(-6)}${test.info().parallelIndex}${test.info().line % 10}`
const newIdNo = () => {
  const [area, serial] = String(Date.now()).slice(-6).match(/\d{3}/g)!
  return widenIdNo(`999${area}900101${serial}`)
}

async function open(page: Page, path: string) {
  await page.goto('/')
  await expect(page.locator('#tabbar')).toBeVisible()
  await page.evaluate((hash) => (location.hash = hash), path)
}

/** The fields and buttons of the screen on show; others may be kept behind it. */
function screen(page: Page, state: string) {
  const view = page.locator(`[data-state="${state}"]`)
  return {
    view,
    fill: (label: string, text: string) => view.getByLabel(label, { exact: true }).fill(text),
    tap: (name: string) => view.getByRole('button', { name, exact: true }).click(),
  }
}

async function register(page: Page, phone: string, password: string) {
  await open(page, '/login')
  await screen(page, 'login').tap('注册')
  const { fill, tap } = screen(page, 'regist_user')
  await fill('手机号', phone)
  await tap('获取验证码')
  await fill('验证码', CODE)
  await fill('密码', password)
  await tap('注册并登录')
  await expect(page.locator('[data-state=account_authentication]')).toBeVisible()
}

const home = (page: Page) => expect(page.locator('#tabbar')).toBeVisible()

/** From a tab to the settings and out; ends on the login screen. */
async function logOut(page: Page) {
  await page.locator('#tabbar').getByText('个人中心').click()
  await screen(page, 'center->MAIN_TAB').tap('设置')
  await screen(page, 'set_up').tap('退出登录')
  await page.getByRole('dialog').getByRole('button', { name: '退出登录' }).click()
  await expect(page.locator('[data-state=login]')).toBeVisible()
}

test('a newcomer registers, gives a name, and is still logged in after a restart', async ({ page }) => {
  const phone = newPhone()
  await open(page, '/login')
  await screen(page, 'login').tap('注册')
  const regist = screen(page, 'regist_user')
  await regist.fill('手机号', phone)
  await regist.tap('获取验证码')
  await expect(regist.view.getByRole('button', { name: '剩余' })).toBeDisabled()

  // The code that came by SMS; a wrong one leaves the form as it was.
  await regist.fill('密码', 'secret1')
  await regist.fill('验证码', '000000')
  await regist.tap('注册并登录')
  await expect(regist.view.getByText('验证码错误，请重新输入')).toBeVisible()
  await expect(regist.view.getByLabel('验证码', { exact: true })).toBeFocused()
  const messages = await (await page.request.get('/demo/sms')).text()
  const [, code = ''] = new RegExp(`${phone}</td><td>\\D*(\\d{6})`).exec(messages) ?? []
  await regist.fill('验证码', code)
  await regist.tap('注册并登录')

  const account = screen(page, 'account_authentication')
  await account.fill('姓名', '林小满')
  await account.fill('身份证号', newIdNo().toLowerCase())
  await account.tap('保存')
  await home(page)

  await open(page, '/account_authentication')
  await expect(account.view.getByText('林小满')).toBeVisible()
  await account.tap('返回')

  // Nor does any screen that was open keep the name after the logout.
  await logOut(page)
  await expect(page.getByText('林小满')).toHaveCount(0)
  await screen(page, 'login').tap('返回')
  await home(page)
  await expect(page.getByText('林小满')).toHaveCount(0)
})

test('logs in by password and by code; what was refused stays filled in', async ({ page }) => {
  const phone = newPhone()
  await register(page, phone, 'secret1')
  await screen(page, 'account_authentication').tap('跳过')
  await logOut(page)

  // A screen that needs a login leads there and opens after it.
  await open(page, '/chang_phone')
  const login = screen(page, 'login')
  await login.fill('手机号', phone)
  await login.fill('密码', 'wrong99')
  await login.tap('登 录')
  await expect(login.view.getByText('用户名或密码错误')).toBeVisible()
  await expect(login.view.getByLabel('手机号', { exact: true })).toHaveValue(phone)
  await login.fill('密码', 'secret1')
  await expect(login.view.getByText('用户名或密码错误')).toBeHidden()
  await page.keyboard.press('Enter')
  await expect(page.locator('[data-state=change_phone]')).toBeVisible()
  await screen(page, 'change_phone').tap('返回')
  await logOut(page)

  // What was wrong before is no longer said once the account is locked.
  await login.fill('手机号', phone)
  await login.fill('密码', 'wrong99')
  for (const left of [4, 3, 2, 1]) {
    await login.tap('登 录')
    await expect(login.view.getByText(`还可以尝试${left}次`)).toBeVisible()
  }
  await login.tap('登 录')
  await expect(login.view.getByText('登录过于频繁')).toBeVisible()
  await expect(login.view.getByText('还可以尝试')).toBeHidden()

  await login.tap('验证码登录')
  await login.fill('手机号', phone)
  await login.tap('获取验证码')
  await login.fill('验证码', CODE)
  await login.tap('登 录')
  await home(page)
  await open(page, '/chang_phone')
  await expect(page.locator('[data-state=change_phone]')).toBeVisible()
})

test('recovers a forgotten password, then moves to another phone number', async ({ page }) => {
  const phone = newPhone()
  await register(page, phone, 'secret1')
  await screen(page, 'account_authentication').tap('跳过')
  await logOut(page)

  const login = screen(page, 'login')
  await login.fill('手机号', phone)
  await login.tap('忘记密码？')
  const recovery = screen(page, 'find_password')
  await recovery.tap('获取验证码')
  await recovery.fill('验证码', CODE)
  await recovery.fill('新密码', 'secret2')
  await recovery.tap('设置新密码')

  await expect(login.view.getByLabel('手机号', { exact: true })).toHaveValue(phone)
  await login.fill('密码', 'secret2')
  await login.tap('登 录')
  await home(page)

  await page.evaluate(() => (location.hash = '/chang_phone'))
  const change = screen(page, 'change_phone')
  const next = phone.replace(/^139/, '138')
  await change.fill('新手机号', next)
  await change.tap('获取验证码')
  await change.fill('验证码', CODE)
  await change.tap('确认更换')
  await expect(login.view.getByLabel('手机号', { exact: true })).toHaveValue(next)
  await login.fill('密码', 'secret2')
  await login.tap('登 录')
  await home(page)
})
