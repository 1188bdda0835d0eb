/*
 * Tries the widgets on a small page of their own, without the app's screens: pickers, calendar,
 * name list, slides, panels, sharing and form pieces. One server is started for the tests and
 * closed after them. open loads the part of the page that a test names and returns its shared
 * handles. What a widget reports lands as a row in the page's output, and the tests compare those
 * rows, often the whole list, so that a report too many fails as well.
 */
import { expect, test, type Page } from './test'
import { fakeShell } from '../demo/shell'
import { serveWidgets } from './widgets/serve.mjs'

let server: Awaited<ReturnType<typeof serveWidgets>>
// void drops the value of the assignment, so the hook returns nothing.
test.beforeAll(async () => void (server = await serveWidgets()))
test.afterAll(() => server.close())

/**
 * Has to be called before the handles are used, and anything that must be in place at load, such
 * as an init script or a clock, comes before it.
 */
async function open(page: Page, part: string) {
  page.on('pageerror', (error) => {
    // Thrown from a listener, the error is caught by no test body, and so fails the run of the
    // test instead of passing unseen.
    throw error
  })
  await page.goto(`${server.url}?show=${part}`)
  return {
    // With exact, '单选' doesn't also match '单选二'.
    press: (name: string) => page.getByRole('button', { name, exact: true }).click(),
    dialog: page.getByRole('dialog'),
    toast: page.locator('.toast'),
    results: page.locator('output > div'),
    // A row is a name, a space and JSON. For 'list {"item":…}' the cut starts at the first space,
    // which JSON.parse skips. The row is read once without waiting, so the report must already be
    // there.
    lastResult: async () => {
      const text = await page.locator('output > div').last().textContent()
      return JSON.parse(text!.slice(text!.indexOf(' ')))
    },
  }
}

test('a row of a list is marked, then chosen', async ({ page }) => {
  const { press, dialog, toast, results } = await open(page, 'pickers')
  await press('单选')
  await press('选择')
  // Confirming with nothing marked gives a hint and leaves the dialog open.
  await expect(toast).toHaveText('请选择一项')
  await expect(dialog).toBeVisible()
  await press('取消')
  await expect(dialog).toBeHidden()

  await press('单选二')
  await expect(page.getByRole('radio', { name: '眼科' })).toBeChecked()
  await press('选择')
  await expect(results).toHaveText(['list {"item":{"text":"眼科","value":2}}'])
  await expect(dialog).toBeHidden()

  await press('点选')
  // The first tap already chooses, so the second one of the double click must not add another row;
  // the list below allows just one from this picker.
  await page.getByRole('radio', { name: '口腔科' }).dblclick()
  await expect(results).toHaveText([/^list/, 'auto {"item":{"text":"口腔科","value":3}}'])
  await expect(dialog).toBeHidden()
})

test('several rows are chosen in their order; a cancelled choice keeps its ticks', async ({ page }) => {
  const { press, toast, lastResult } = await open(page, 'pickers')
  const box = (name: string) => page.getByRole('checkbox', { name })
  await press('多选')
  await box('皮肤科').click()
  await press('取消')
  await press('多选')
  await expect(box('皮肤科')).toBeChecked()
  await press('选择')
  // 口腔科 was ticked from the start and 皮肤科 later, yet 皮肤科 comes first: the result follows the rows,
  // not the order of the taps.
  expect(await lastResult()).toEqual({
    items: [
      { text: '皮肤科', value: 1 },
      { text: '口腔科', value: 3 },
    ],
  })
  // Opened again after a confirmed choice, the picker is back at its first ticks. One tap on 口腔科
  // then leaves nothing ticked, which is refused.
  await press('多选')
  await expect(box('皮肤科')).not.toBeChecked()
  await box('口腔科').click()
  await press('选择')
  await expect(toast).toHaveText('请至少选择一项')
})

test('a region leads to its cities and districts', async ({ page }) => {
  const { press, lastResult } = await open(page, 'pickers')
  // Confirms the open picker and takes the code of each level, from the region downwards.
  const codes = async () => {
    await press('选择')
    const result = await lastResult()
    return Object.values(result).map((row) => (row as { value: string }).value)
  }
  await press('地区')
  await page.getByRole('option', { name: '天津市' }).first().click()
  await expect(page.getByRole('option', { name: '和平区' })).toBeVisible()
  // Choosing a region moves the lower wheels to rows of their own: 120000 leads to the city 120100
  // and the district 120101.
  expect(await codes()).toEqual(['120000', '120100', '120101'])
  await press('武汉')
  expect(await codes()).toEqual(['420000', '420100', '420106'])
  await press('仅湖北')
  // This picker has no wheel for districts, so the result holds two codes.
  expect(await codes()).toEqual(['420000', '420100'])
})

test('a date stays in its month, with the keyboard alone', async ({ page }) => {
  const { press, dialog, lastResult } = await open(page, 'pickers')
  await press('日期')
  await expect(dialog).toBeFocused()
  await page.getByRole('listbox', { name: '月' }).getByRole('option', { selected: true }).focus()
  // One step up goes from March to February. 2016 is a leap year, so the month has 29 days and the
  // 31st that was chosen falls back to the 29th.
  await page.keyboard.press('ArrowUp')
  const days = page.getByRole('listbox', { name: '日' })
  await expect(days.getByRole('option')).toHaveCount(29)
  await expect(days.getByRole('option', { selected: true })).toHaveText('29')

  // The walk to this button stops after six Tabs, so that a button out of reach makes the test
  // fail instead of running on.
  const ok = page.getByRole('button', { name: '选择', exact: true })
  for (
    let steps = 0;
    steps < 6 && !(await ok.evaluate((button) => button === document.activeElement));
    steps++
  )
    await page.keyboard.press('Tab')
  await page.keyboard.press('Enter')
  expect(await lastResult()).toMatchObject({
    0: { value: 2016 },
    1: { value: 2 },
    2: { value: 29 },
    normalDateString: '2016/2/29',
    fullDateString: '2016/02/29',
  })
  // When the dialog has closed, the focus is back on the button that opened it, where a keyboard
  // user goes on.
  await expect(page.getByRole('button', { name: '日期', exact: true })).toBeFocused()
})

test('a finger turns the wheels', async ({ page }) => {
  const { press, lastResult } = await open(page, 'pickers')
  await press('日期')
  // The touches below use fixed places on the screen, so the wheel has to stand fully in view
  // first.
  await expect(page.getByRole('option', { name: '2016', selected: true })).toBeInViewport({ ratio: 1 })
  // Touches are sent through the DevTools protocol, which works in Chromium-based browsers.
  const browser = await page.context().newCDPSession(page)
  // A touchEnd carries no points, so y is left out for it.
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', y?: number) =>
    browser.send('Input.dispatchTouchEvent', { type, touchPoints: y ? [{ x: 60, y }] : [] })
  await touch('touchStart', 560)
  // From 560 to 472 the finger moves up by 88 pixels, which turns the wheel two rows, from 2016 to
  // 2018. Month and day stay at 03/31.
  for (const y of [550, 520, 490, 472]) await touch('touchMove', y)
  // A finger that rests before it lifts gives no swing.
  await page.waitForTimeout(350)
  await touch('touchMove', 472)
  await touch('touchEnd')
  await expect(page.getByRole('option', { name: '2018', selected: true })).toBeVisible()
  await press('选择')
  expect(await lastResult()).toMatchObject({ fullDateString: '2018/03/31' })
})

test('the calendar picker asks for a day', async ({ page }) => {
  const { press, dialog, toast, lastResult } = await open(page, 'pickers')
  // Set before the picker opens, so that it starts in January 2016 and one step back crosses into
  // the year before.
  await page.clock.setFixedTime('2016-01-20T10:00:00')
  await press('日历')
  await press('选择')
  await expect(toast).toHaveText('请选择日期！')
  await press('上个月')
  await press('2015年12月9日')
  await press('选择')
  expect(await lastResult()).toEqual({ year: 2015, month: 12, day: 9 })
  await expect(dialog).toBeHidden()
})

test('a calendar is turned by its screen and tells the tapped day', async ({ page }) => {
  const { press, lastResult } = await open(page, 'calendar')
  await press('2016年2月')
  await expect(page.locator('.marked')).toHaveText(['5'])
  await press('下个月')
  await press('下个月')
  // One press of ArrowDown is a week: from the 8th the focus goes to the 15th.
  await page.getByRole('button', { name: '2016年4月8日' }).focus()
  await page.keyboard.press('ArrowDown')
  await page.keyboard.press('Enter')
  expect(await lastResult()).toEqual({ year: 2016, month: 4, day: 15 })
})

test('names are found by letter and by search', async ({ page }) => {
  const { press, results } = await open(page, 'list')
  const headings = page.getByRole('heading')
  await expect(headings.first()).toHaveText('A')
  await press('T')
  await expect(page.getByRole('heading', { name: 'T' })).toBeInViewport()
  await expect(headings.first()).not.toBeInViewport()

  await page.getByRole('searchbox').fill('zbj')
  await expect(headings).toHaveText(['Z'])
  // The rows stand in the order of the screen.
  await expect(page.locator('section button').first()).toHaveText('北京9科')
  await press('北京2科')
  await expect(results).toHaveText(/北京2科/)
  // A lone bracket is no valid regular expression, so the search has to treat it as plain text and
  // find nothing.
  await page.getByRole('searchbox').fill('(')
  await expect(page.getByText('没有找到科室')).toBeVisible()
  await page.getByRole('searchbox').fill('')
  // An empty search brings back the whole list with its 23 letters.
  await expect(headings).toHaveCount(23)
})

test('pictures follow one another, pause and go on', async ({ page }) => {
  // Installed before the page loads, so that the timers of the slides run on this clock.
  await page.clock.install()
  const { press, results } = await open(page, 'rest')
  const picture = page.locator('.slidebox [aria-hidden=false] img')
  await expect(picture).toBeVisible()
  // Jumps an hour ahead, then time stands still and moves only with runFor.
  await page.clock.pauseAt(Date.now() + 3_600_000)
  const shown = () => picture.getAttribute('alt')
  // Which picture is on show after the jump isn't known, so each turn looks up the follower of the
  // one it finds.
  const next = { 广告1: '广告2', 广告2: '广告3', 广告3: '广告1' }
  for (let turn = 0; turn < 3; turn++) {
    const before = (await shown()) as keyof typeof next
    await page.clock.runFor(600)
    await expect(picture).toHaveAttribute('alt', next[before])
  }

  await press('暂停')
  // One that was on its way arrives.
  await page.clock.runFor(100)
  const paused = await shown()
  await page.clock.runFor(5000)
  expect(await shown()).toBe(paused)
  await page.locator('.slidebox [aria-hidden=false] button').click()
  await expect(results).toHaveText([`slide "${paused}"`])
  // Who has looked at a picture has time to come back to it.
  await press('继续')
  // After going on, the picture stays for at least 1900 ms, well beyond the 600 ms that were
  // enough for a turn before. By 2900 ms the next one has to be there.
  await page.clock.runFor(1900)
  expect(await shown()).toBe(paused)
  await page.clock.runFor(1000)
  await expect.poll(shown).not.toBe(paused)
  await page.clock.resume()
})

test('a panel tells its screen before it leaves', async ({ page }) => {
  const { press, dialog, results } = await open(page, 'rest')
  await press('公告')
  await expect(dialog).toHaveAccessibleName('公告')
  await press('知道了')
  // Exactly one row is expected, so the panel may tell this just once.
  await expect(results).toHaveText(['hidden'])
  await expect(dialog).toBeHidden()
})

for (const [result, target, toast, channel] of [
  [0, '朋友圈', '成功分享到朋友圈，感谢您对岚禾诊的关注！', 'wxpyq'],
  [1, '微信好友', '分享失败！', 'wxhy'],
  [2, 'QQ空间', '分享取消！', 'QQZone'],
  [3, '微博', '您需要安装最新的微博', 'weibo'],
] as const)
  test(`sharing to ${target} that ends with ${result} says so and is recorded`, async ({ page }) => {
    // The fake shell is put in before the page loads, because the page looks for the device while
    // it starts.
    await page.addInitScript(fakeShell, { platform: 'iOS' as const, result })
    const widgets = await open(page, 'rest')
    await widgets.press('分享')
    await page.getByText(target, { exact: true }).click()
    await expect(widgets.toast).toHaveText(toast)
    await expect(widgets.dialog).toBeHidden()
    // A result of 0 is recorded as the string '0', while 1, 2 and 3 stay numbers.
    expect(await widgets.lastResult()).toEqual([
      channel,
      result || '0',
      { infoUrl: 'https://app.invalid/', infoTitle: '岚禾诊', infoDescription: '就医', platform: 'iOS' },
    ])
  })

test('a list is filtered, one panel at a time', async ({ page }) => {
  const { press, results } = await open(page, 'pieces')
  const ok = page.getByRole('button', { name: '确定' })
  await press('就诊日期')
  await expect(page.getByRole('button', { name: '12-22 周二' })).toBeDisabled()
  // The 24th is tapped twice and so taken out again, which leaves the 25th as the one day
  // reported.
  await press('12-24 周四')
  await press('12-25 周五')
  await press('12-24 周四')
  await ok.click()
  await expect(ok).toBeHidden()
  await expect(results).toHaveText(['days ["2026/12/25"]'])

  await press('就诊日期')
  await press('全部医院')
  // The button belongs to the panel of dates, so its absence shows that opening the hospitals has
  // closed that panel.
  await expect(ok).toBeHidden()
  await page.keyboard.press('Escape')
  await expect(page.getByText('岚禾中医院')).toBeHidden()
})

test('a visit card is picked, or a new one asked for', async ({ page }) => {
  const { dialog, results } = await open(page, 'pieces')
  const row = page.getByRole('button', { name: '就诊卡' })
  await row.click()
  await expect(page.getByRole('radio', { name: '100234' })).toBeChecked()
  await page.getByRole('radio', { name: '100235' }).click()
  // Picking a card closes the dialog at once, with no button to confirm.
  await expect(dialog).toBeHidden()
  await expect(row).toContainText('100235')
  await row.click()
  await page.getByRole('button', { name: '申请新卡' }).click()
  // The list holds nothing but this row, so picking a card before has reported nothing to the
  // output.
  await expect(results).toHaveText(['add'])
})

test('a comment that is too long is cut, and gets the cursor when it is asked for', async ({ page }) => {
  const { press, toast } = await open(page, 'pieces')
  const comment = page.getByRole('textbox', { name: '评论' })
  // These are twelve characters; the last two are cut, which leaves the ten that are allowed.
  await comment.fill('一二三四五六七八九十十一')
  await expect(toast).toHaveText('评论字数不能超过10字！')
  await expect(comment).toHaveValue('一二三四五六七八九十')
  await press('去填写')
  await expect(comment).toBeFocused()
  await page.getByRole('radiogroup', { name: '服务态度' }).getByRole('radio').nth(3).click()
  await expect(page.getByRole('radiogroup', { name: '服务态度' }).getByRole('radio').nth(3)).toBeChecked()
})
