import { expect, test } from './test'

test('who must prove a name photographs the card, is refused an unreadable photo and waits for the answer', async ({
  page,
}) => {
  await page.goto('/?wx_forward=home&hospitalID=2101&businessType=0#/')
  await page.locator('#tabbar').getByText('个人中心').click()
  await page.getByRole('button', { name: /登录 \/ 注册/ }).click()
  const login = page.locator('[data-state=login]')
  await login.getByLabel('手机号').fill('13800138000')
  await login.getByLabel('密码', { exact: true }).fill('demo123')
  await login.getByRole('button', { name: /^登\s*录$/ }).click()
  await page.locator('#tabbar').getByText('个人中心').click()
  await page.getByRole('button', { name: '切换' }).click()
  await page.getByRole('button', { name: /周建平/ }).click()
  await page.getByRole('button', { name: '去认证' }).click()

  const modal = page.locator('.modal')
  await expect(modal.getByText(/上次认证未通过/)).toBeVisible()
  const choose = async (name: RegExp, file: { name: string; mimeType: string; buffer: Buffer }) => {
    const chooser = page.waitForEvent('filechooser')
    await modal.getByRole('button', { name }).click()
    await (await chooser).setFiles(file)
  }
  const dot = '<svg xmlns="http://www.w3.org/2000/svg" width="20" height="20"/>'
  await choose(/拍摄或选择/, { name: 'dot.svg', mimeType: 'image/svg+xml', buffer: Buffer.from(dot) })
  await modal.getByRole('button', { name: '提交审核' }).click()
  await expect(modal.getByText('照片不清晰，请重新拍摄')).toBeVisible()

  const photo = await page.screenshot({ type: 'jpeg', quality: 100 })
  await choose(/重新选择/, { name: 'card.jpg', mimeType: 'image/jpeg', buffer: photo })
  // Looking closely at it, and back.
  await modal.getByRole('button', { name: '放大查看身份证照片' }).click()
  await expect(page.locator('.van-image-preview')).toBeVisible()
  await page.goBack()
  await expect(page.locator('.van-image-preview')).toBeHidden()
  await modal.getByRole('button', { name: '提交审核' }).click()
  await expect(modal).toBeHidden()

  await page.getByRole('button', { name: '编辑' }).nth(3).click()
  await expect(page.getByText('正在处理...')).toBeVisible()
})
