import { expect, logIn, test } from './test'

test('a patient sees the queue move up and hears when it is their turn', async ({ page, request }) => {
  await page.clock.install()
  await logIn(page, undefined, '2202')
  await request.get('/demo/queues/begin')
  await page.getByRole('button', { name: '排队叫号' }).click()

  const before = page.locator('.queue__count').first()
  await expect(before).toHaveText(/剩余\d人/)
  const count = Number(/\d+/.exec(await before.innerText()))
  for (let ahead = count - 1; ahead >= 0; ahead--) {
    await request.get('/demo/queues/next')
    await page.clock.runFor(61_000)
    await expect(before).toHaveText(`剩余${ahead}人`)
  }
  await expect(page.getByRole('dialog')).toContainText('轮到您了')
  await page.getByRole('button', { name: '知道了' }).click()
  await expect(page.locator('.queue__call').first()).toContainText('轮到您了')
})
