import { expect, test } from './test'
import { resolve } from 'node:path'
import { pathToFileURL } from 'node:url'

const fromFiles = pathToFileURL(resolve('test-results/app/index.html')).href

for (const [name, address] of [
  ['a web server', '/'],
  ["the phone's own files", fromFiles],
]) {
  test(`one build opens from ${name}, with the code of later screens`, async ({ page }) => {
    const errors: Error[] = []
    page.on('pageerror', (error) => errors.push(error))
    await page.goto(address)
    await expect(page.locator('#tabbar')).toBeVisible()
    await page.evaluate(() => (location.hash = '#/login'))
    await expect(page.getByLabel('手机号')).toBeVisible()
    expect(errors).toEqual([])
  })
}

test('the home tab has its frame and its picture before the app has come', async ({ page }) => {
  await page.route(/index-legacy/, () => {})
  await page.goto(fromFiles, { waitUntil: 'commit' })
  await expect(page.getByText('搜索医院')).toBeVisible()
  const width = () => page.locator('#app img').evaluate((picture: HTMLImageElement) => picture.naturalWidth)
  await expect.poll(width).toBeGreaterThan(0)
  await page.goto(`${fromFiles}#/hospital_selector`, { waitUntil: 'commit' })
  await page.reload({ waitUntil: 'commit' })
  await expect(page.locator('#app')).toBeEmpty()
})
