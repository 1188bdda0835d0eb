import { expect, logIn, test } from './test'

test('a doctor answers on the board, and the patient finds the answer', async ({ page }) => {
  await logIn(page, '13800138045')
  const open = (address: string) => page.evaluate((hash) => (location.hash = hash), address)
  await open('/interaction')
  await page.getByRole('button', { name: /许怀瑾/ }).click()
  await page.getByRole('button', { name: '写留言' }).click()
  await page.getByRole('textbox', { name: '给许怀瑾留言' }).fill('吃药后有点头晕，要紧吗？')
  await page.getByRole('button', { name: '发送' }).click()
  await expect(page.getByRole('article').filter({ hasText: '头晕' })).toBeVisible()

  await open('/role_view')
  await page.getByRole('button', { name: /^医生/ }).click()
  await page.getByRole('button', { name: '切换' }).click()
  await page.getByLabel('医生编码').fill('2101011')
  await page.getByLabel('密码', { exact: true }).fill('doctor123')
  await page.getByRole('button', { name: /^登\s*录$/ }).click()
  await page.getByRole('button', { name: /诊疗病人/ }).click()
  await page.getByRole('button', { name: /宋知微/ }).click()
  await page.getByRole('button', { name: /条未读留言/ }).click()
  await page.getByRole('button', { name: /头晕/ }).click()
  await page.getByRole('button', { name: '回复', exact: true }).click()
  await page.getByRole('textbox', { name: '回复' }).fill('起身慢一些，三天后还晕就来门诊。')
  await page.getByRole('button', { name: '发送' }).click()
  await expect(page.getByRole('article').filter({ hasText: '三天后还晕' })).toBeVisible()

  for (const title of ['未读留言', '宋知微', '诊疗病人', '医生工作台']) {
    await page.getByRole('button', { name: '返回' }).click()
    await expect(page.getByRole('heading', { name: title })).toBeVisible()
  }
  await page.locator('#tabbar').getByText('个人中心').click()
  await page.getByRole('button', { name: /退出医生账号/ }).click()
  await page.getByRole('button', { name: '退出', exact: true }).click()
  await expect(page.locator('#tabbar').getByText('就医')).toBeVisible()
  await open('/doctorHome->MAIN_TAB')
  await expect(page.locator('#tabbar').getByText('就医')).toBeVisible()

  await open('/interaction')
  await page.getByRole('button', { name: /许怀瑾.*条未读留言/ }).click()
  await expect(page.getByRole('article').filter({ hasText: '三天后还晕' })).toBeVisible()
})
