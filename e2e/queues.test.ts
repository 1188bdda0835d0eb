import { expect, test } from './test'

test('a patient sees the queue move up and hears when it is their turn', async ({ page, request }) => {
  await page.clock.install()
  await page.goto('/?wx_forward=home&hospitalID=2202&businessType=0#/')
  await page.locator('#tabbar').waitFor()
  await page.evaluate(() => (location.hash = '/login'))
  await page.getByLabel('手机号').fill('13800138000')
  await page.getByLabel('密码', { exact: true }).fill('demo123')
  await page.getByRole('button', { name: /^登\s*录$/ }).click()
  await page.locator('#tabbar').waitFor()
  await request.get('/demo/queues/begin')
  await page.getByRole('button', { name: '排队叫号' }).click()

  const before = page.locator('.queue__count').first()
  const count = async () => Number(/剩余(\d+)人/.exec(await before.innerText())?.[1])
  await expect(before).toHaveText(/剩余\d人/)
  for (let ahead = await count(); ahead > 0; ahead = await count()) {
    await request.get('/demo/queues/next')
    await page.clock.runFor(61_000)
    await expect(before).not.toHaveText(`剩余${ahead}人`)
  }
  await expect(page.getByRole('dialog')).toContainText('轮到您了')
  await page.getByRole('button', { name: '知道了' }).click()
  await expect(page.locator('.queue__call').first()).toContainText('轮到您了')
})
