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

test('an offer over the home tab hides no word of what one comes for', async ({ page }) => {
  await logIn(page)
  const offer = (await page.locator('.home-offer > img').boundingBox())!
  const hidden = await page.locator('.module--large > span:not(.module__icon)').evaluateAll((texts, box) => {
    const range = document.createRange()
    return texts
      .filter((text) => {
        range.selectNodeContents(text)
        const { left, right, top, bottom } = range.getBoundingClientRect()
        return left < box.x + box.width && right > box.x && top < box.y + box.height && bottom > box.y
      })
      .map(({ textContent }) => textContent)
  }, offer)
  expect(hidden).toEqual([])
})
