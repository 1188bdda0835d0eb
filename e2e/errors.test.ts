import { expect, test } from './test'

test('each error that nobody caught reaches the monitoring agent once, and the app goes on', async ({
  page,
}) => {
  const all: string[] = []
  page.on('request', (request) => {
    if (request.url().endsWith('monitorController/request.next')) all.push(request.postDataJSON().msg)
  })
  // The agent listens from the moment on when it has its settings. Where they come too late for it, as on a busy
  // machine, it does without that page.
  await expect(async () => {
    await page.goto('/')
    await page.locator('#tabbar').waitFor()
    const throwEarly = () =>
      page.evaluate(
        () =>
          void setTimeout(() => {
            throw new Error('early')
          }),
      )
    await expect.poll(() => throwEarly().then(() => all), { timeout: 10_000 }).toContain('early')
  }).toPass()
  const reports = () => all.filter((message) => message !== 'early')
  await page.evaluate(() => {
    setTimeout(() => {
      throw new Error('timer')
    })
    void Promise.reject(new Error('promise'))
    // A touch without fingers: the app's own handler fails.
    document.querySelector('.van-pull-refresh__track')!.dispatchEvent(new Event('touchstart'))
  })
  await expect.poll(reports).toHaveLength(3)
  await page.getByRole('tab').last().click()
  await expect(page.locator('[data-state="center->MAIN_TAB"]')).toBeVisible()
  expect(reports()).toHaveLength(3)
  expect(reports()).toEqual(expect.arrayContaining(['timer', 'promise']))
})

test('a screen whose code does not arrive says so, and opens once the network is back', async ({ page }) => {
  await page.goto('/')
  await page.locator('#tabbar').waitFor()
  // The list of the screens follows the first one, and is there once another one has been opened.
  await page.evaluate(() => (location.hash = '#/multiple_city_list'))
  await page.getByText('杭州市').waitFor()
  await page.goBack()
  await page.locator('#tabbar').waitFor()
  await page.context().setOffline(true)
  await page.evaluate(() => (location.hash = '#/login'))
  const login = page.locator('[data-state=login]')
  await expect(login.getByText('网络已断开')).toBeVisible()
  await login.getByRole('button', { name: '返回' }).first().click()
  await expect(page.locator('#tabbar')).toBeVisible()

  await page.evaluate(() => (location.hash = '#/login'))
  await login.getByText('网络已断开').waitFor()
  await page.context().setOffline(false)
  await login.getByRole('button', { name: '重新加载' }).click()
  await expect(page.getByLabel('手机号')).toBeVisible()
})

for (const [refused, refuse] of [
  [
    'the device store',
    () => {
      const get = () => {
        throw new DOMException('refused', 'SecurityError')
      }
      for (const name of ['localStorage', 'sessionStorage'])
        Object.defineProperty(window, name, { configurable: true, get })
    },
  ],
  [
    'whatever is asked of that store',
    () => {
      for (const name of ['getItem', 'setItem', 'removeItem', 'clear', 'key'] as const)
        Storage.prototype[name] = () => {
          throw new DOMException('refused', 'InvalidStateError')
        }
    },
  ],
] as const)
  test(`the app opens where the browser refuses it ${refused}`, async ({ page }) => {
    await page.addInitScript(refuse)
    await page.goto('/')
    await page.getByRole('button', { name: '选择医院' }).click()
    await expect(page.getByText('杭州市')).toBeVisible()
    expect(
      await page.evaluate(() => localStorage.getItem(localStorage.key(localStorage.length - 1)!)),
    ).toBeTruthy()
  })

test('a device store that gets full keeps nobody from choosing a hospital', async ({ page }) => {
  await page.goto('/')
  await page.getByRole('button', { name: '选择医院' }).waitFor()
  await page.evaluate(() => {
    const frame = document.body.appendChild(document.createElement('iframe'))
    const store = frame.contentWindow!.localStorage
    for (let size = 1 << 20, at = 0; size; at++)
      try {
        store.setItem(`filling${at}`, 'x'.repeat(size))
      } catch {
        size >>= 1
      }
    frame.remove()
  })
  await page.getByRole('button', { name: '选择医院' }).click()
  await page.getByText('朝阳区').click()
  await page.getByText('北京澄湖医院').click()
  await expect(page.locator('[data-state="home->MAIN_TAB"]').getByText('北京澄湖医院')).toBeVisible()
})

test('a word that is too long for the screen breaks', async ({ page }) => {
  const name = 'Wwwwwwwwwwwwwww'.repeat(6)
  await page.route(/queryHospitalIntroduceActionC/, (route) =>
    route.fulfill({ json: { success: true, data: { HOSPITAL_NAME: name, ADV_HOSPITAL_INTRO: name } } }),
  )
  await page.goto('/?wx_forward=home&hospitalID=2101&businessType=0#/')
  await page.getByRole('button', { name: '北京澄湖医院' }).first().waitFor()
  await page.evaluate(() => (location.hash = '#/hospital_introduce'))
  const screen = page.locator('[data-state=hospital_introduce]')
  await screen.getByText(name).first().waitFor()
  expect(await screen.evaluate(({ scrollWidth, clientWidth }) => scrollWidth - clientWidth)).toBe(0)
})
