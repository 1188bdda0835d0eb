import { expect, logIn, test } from './test'

const at = (hospital: string) => `/?wx_forward=home&hospitalID=${hospital}&businessType=0#/`

test("a hospital's rules hide, stop and explain modules of the home tab", async ({ page }) => {
  await page.goto(at('2401'))
  const home = page.locator('[data-state="home->MAIN_TAB"]')
  await expect(home.getByText('温州松屿眼科医院')).toBeVisible()
  await expect(home.getByText('院内布局')).toBeHidden()

  await home.getByRole('button', { name: '预约挂号' }).click()
  await page.getByText('今日号源已约满').waitFor()
  await page.getByRole('button', { name: '确定' }).click()
  await expect(home).toBeVisible()

  await home.getByRole('button', { name: '停诊通知' }).click()
  await expect(page.locator('[data-state=clinicStopNotice]').getByText('眼科')).toBeVisible()
  await page.getByRole('button', { name: '返回' }).click()

  // Read first, then led on.
  await home.getByRole('button', { name: '报告查询' }).click()
  await page.getByText('检查报告一般在检查后两小时内出具').waitFor()
  await page.getByRole('button', { name: '确定' }).click()
  await expect(home).toBeHidden()
})

test('notices count down, are deleted and lead on; their button can be moved', async ({ page }) => {
  await logIn(page)

  const bell = page.getByRole('button', { name: '就诊提醒' })
  await bell.hover()
  await page.mouse.down()
  await page.mouse.move(320, 520, { steps: 5 })
  await page.mouse.up()
  await expect.poll(() => bell.boundingBox()).toMatchObject({ x: 335, y: 500 })

  await bell.click()
  await expect(page.getByText('陈思远的就诊提醒')).toBeVisible()
  const notices = page.locator('.notice')
  await expect(notices).toHaveCount(3)
  const time = page.locator('.notice-time span')
  await expect(time).toHaveText(/^\d+:\d\d$/)
  const before = await time.textContent()
  await expect(time).not.toHaveText(before!)

  await notices.nth(2).getByRole('button', { name: '删除' }).click()
  await page.locator('.dialog').getByRole('button', { name: '删除' }).click()
  await expect(notices).toHaveCount(2)
  await notices.nth(1).getByRole('button', { name: '查看' }).click()
  await expect(page.locator('[data-state=appointment_regist_detil]')).toBeVisible()
})

test('with no screen behind, the back button closes what is open, one thing a press', async ({ page }) => {
  await logIn(page)
  // Nothing that is closing is still to be seen.
  await page.emulateMedia({ reducedMotion: 'reduce' })
  await page.getByRole('button', { name: '就诊提醒' }).click()
  const notices = page.getByText('陈思远的就诊提醒')
  await page.locator('.notice').first().getByRole('button', { name: '删除' }).click()
  const question = page.locator('.dialog')
  await expect(question).toBeVisible()

  // To a browser Escape is the back button, unless the page has used the key itself.
  await page.keyboard.press('Escape')
  await expect(question).toBeHidden()
  await expect(notices).toBeVisible()
  await page.evaluate(() => (document.activeElement as HTMLElement).blur())
  await page.keyboard.press('Escape')
  await expect(notices).toBeHidden()
})

test('with no screen behind, Escape takes nothing that is written on a page over the screen', async ({
  page,
}) => {
  await logIn(page)
  await page.goto('about:blank')
  await page.goto('/?wx_forward=custom_patient#/')
  await page.getByRole('button', { name: '添加就诊者' }).click()
  const name = page.locator('.modal').getByLabel('姓名')
  await name.fill('王小明')
  await page.keyboard.press('Escape')
  // Whatever the key has closed is gone by then.
  await page.evaluate(() => new Promise((done) => requestAnimationFrame(() => requestAnimationFrame(done))))
  await expect(name).toHaveValue('王小明')
})

test('the buttons over the home tab hide no word and no icon of what one comes for', async ({ page }) => {
  await logIn(page)
  const buttons = page.locator('.home-bell, .home-offer')
  await expect(buttons).toHaveCount(2)
  const findHidden = () =>
    buttons.evaluateAll((all) => {
      const range = document.createRange()
      const boxes = all.map((button) => button.getBoundingClientRect())
      const isHidden = (part: Element) => {
        range.selectNodeContents(part)
        const { left, right, top, bottom } = range.getBoundingClientRect()
        return boxes.some(
          (box) => left < box.right && right > box.left && top < box.bottom && bottom > box.top,
        )
      }
      return [...document.querySelectorAll('.module > span')].filter(isHidden).map((part) => part.outerHTML)
    })
  for (const [width, text] of [
    [375, 100],
    [320, 100],
    [320, 140],
    [375, 140],
    [768, 140],
  ]) {
    await page.setViewportSize({ width, height: 667 })
    await page.addStyleTag({ content: `html { text-size-adjust: ${text}% }` })
    // What still slides in lies elsewhere.
    for (const button of await buttons.all()) await button.click({ trial: true })
    expect(await findHidden(), `${width} px, ${text} %`).toEqual([])
  }
})

test('a screen says its name while its code is on its way', async ({ page }) => {
  await logIn(page)
  let arrive = () => {}
  const arrival = new Promise<void>((resolve) => (arrive = resolve))
  await page.route('**/assets/*.js', async (route) => {
    if (!route.request().url().includes('screen-titles')) await arrival
    await route.continue()
  })
  await page.evaluate(() => (location.hash = '/abouthelv'))
  const screen = page.locator('[data-state=abouthelv]')
  await expect(screen.getByRole('heading', { name: '关于' })).toBeVisible()
  await expect(screen.getByText('加载中')).toBeVisible()
  arrive()
  await expect(screen.getByText('加载中')).toBeHidden()
  await expect(screen.getByRole('heading', { name: '关于' })).toBeVisible()
})
