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
    await page.evaluate(() => (location.hash = '#/hospital_selector'))
    await expect(page.locator('[data-state=hospital_selector]')).toBeVisible()
    expect(errors).toEqual([])
  })
}
