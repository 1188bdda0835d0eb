/*
 * Drives the built app through starts that go wrong: scripts that are aborted, left hanging or
 * replaced by those of a newer build. The tests step in with page.route on parts of the script
 * names, then check what the screen says and whether another try leads on. The first test is made
 * twice, for the web server and for a file address. publishBuild must come after the first load,
 * because the next navigation is what ends the time of the old build.
 */
import { expect, type Page, test } from './test'
import { resolve } from 'node:path'
import { pathToFileURL } from 'node:url'

/**
 * The path is resolved from the working directory, so the run has to start in the folder that
 * holds test-results.
 */
const fromFiles = pathToFileURL(resolve('test-results/app/index.html')).href

for (const [name, address] of [
  ['a web server', '/'],
  ["the phone's own files", fromFiles],
]) {
  test(`one build opens from ${name}, with the code of later screens`, async ({ page }) => {
    const errors: Error[] = []
    // Listening starts before the page is opened, or errors thrown while it loads would be missed.
    page.on('pageerror', (error) => errors.push(error))
    await page.goto(address)
    await expect(page.locator('#tabbar')).toBeVisible()
    // A changed hash keeps the document, so the login screen has to fetch its code from the
    // address the app was started from.
    await page.evaluate(() => (location.hash = '#/login'))
    await expect(page.getByLabel('手机号')).toBeVisible()
    expect(errors).toEqual([])
  })
}

test('a start script that does not arrive is said to be lost, and can be had', async ({ page }) => {
  await page.route(/index-legacy/, (route) => route.abort())
  await page.goto('/')
  await expect(page.getByText('页面加载失败')).toBeVisible()
  await page.unroute(/index-legacy/)
  await page.getByRole('button', { name: '重新加载' }).click()
  await expect(page.locator('#tabbar')).toBeVisible()
})

test('a link whose code does not arrive is said to be lost, and opens with the next try', async ({
  page,
}) => {
  await page.route(/LaunchHandling/, (route) => route.abort())
  await page.goto('/?wx_forward=hospital_selector#/')
  await expect(page.getByText('链接未能打开')).toBeVisible()
  await page.unroute(/LaunchHandling/)
  await page.getByRole('button', { name: '重新加载' }).click()
  // Without a position it leads on to the cities.
  await expect(page.locator('[data-state=multiple_city_list]')).toBeVisible()
})

/** The scripts of the old build are gone until the page is loaded anew. */
async function publishBuild(page: Page) {
  // Fetched before the routes below exist, so that it is the page as the server really gives it.
  const html = await (await page.request.get('/')).text()
  let isOld = true
  // Stays true until the first navigation request and never turns back, so the scripts of the
  // reloaded page get through.
  page.on('request', (sent) => (isOld &&= !sent.isNavigationRequest()))
  // A missing script is answered with the start page and status 200, not with an error, so the app
  // can't tell from the status alone.
  await page.route(/assets/, (route) =>
    isOld ? route.fulfill({ contentType: 'text/html', body: html }) : route.continue(),
  )
  // A request with ?t= gets a page that names index-new in place of index-legacy, which makes the
  // build on the server differ from the running one.
  await page.route(/\?t=/, (route) =>
    route.fulfill({ contentType: 'text/html', body: html.replace(/index-legacy/g, 'index-new') }),
  )
}

test('a new build on the server takes over on the way to the next screen', async ({ page }) => {
  await page.goto('/?wx_forward=schedule#/')
  await page.locator('[data-state]').first().waitFor()
  await publishBuild(page)
  await page.evaluate(() => (location.hash = '#/abouthelv'))
  await expect(page.getByText('检查新版本')).toBeVisible()
})

test('a new build waits for who is filling in a form', async ({ page }) => {
  await page.goto('/#/')
  await page.locator('#tabbar').waitFor()
  await page.evaluate(() => (location.hash = '#/regist'))
  await page.getByLabel('手机号').fill('13900139000')
  await publishBuild(page)
  await page.getByText('用户服务协议').click()
  const reload = page.getByRole('button', { name: '重新加载' })
  await expect(page.getByText('应用已更新')).toBeVisible()
  await expect(reload).toHaveCount(1)
  // The number is still there after the step back, which shows that the page was not loaded anew
  // behind the form.
  await page.getByRole('button', { name: '返回' }).click()
  await expect(page.getByLabel('手机号')).toHaveValue('13900139000')
  await page.getByText('用户服务协议').click()
  await reload.click()
  await expect(page.getByRole('heading', { name: '用户服务协议' })).toBeVisible()
})

test('the home tab has its frame and its picture before the app has come', async ({ page }) => {
  // The handler neither continues nor aborts, so the script stays on its way for good. That is why
  // the page is awaited only up to 'commit': its load event might never come.
  await page.route(/index-legacy/, () => {})
  await page.goto(fromFiles, { waitUntil: 'commit' })
  await expect(page.getByText('搜索医院')).toBeVisible()
  const width = () => page.locator('#app img').evaluate((picture: HTMLImageElement) => picture.naturalWidth)
  await expect.poll(width).toBeGreaterThan(0)
  // Only the hash differs from the open address, so this loads no document; the reload below does,
  // and then the start page has to leave #app empty for a screen other than home.
  await page.goto(`${fromFiles}#/hospital_selector`, { waitUntil: 'commit' })
  await page.reload({ waitUntil: 'commit' })
  await expect(page.locator('#app')).toBeEmpty()
})
