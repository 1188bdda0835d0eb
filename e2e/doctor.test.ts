/*
 * Opens a doctor's page from a link without a login, then browses the days, follows, comments and
 * looks at online consultation. The login comes up midway, when following requires it.
 */
import { expect, test } from './test'

test('a patient who was sent a doctor sees the free days, follows the doctor and asks online', async ({
  page,
}) => {
  const name = encodeURIComponent('心血管内科')
  await page.goto(
    `/?wx_forward=doctor_info&hospitalID=2101&deptCode=210101&deptName=${name}&doctorCode=2101011&businessType=0#/`,
  )
  const next = page.getByRole('button', { name: /^预约最近的号/ })
  await expect(next).toContainText('¥50.00')
  await page.getByRole('button', { name: '下一页' }).click()
  // Checks the viewport because visibility alone does not tell whether the second week has been
  // scrolled into sight.
  await expect(page.locator('.week-strip').nth(1)).toBeInViewport()
  await page.getByRole('button', { name: '预约条款' }).click()
  await expect(page.getByText('提前30分钟').first()).toBeVisible()
  await page.goBack()

  // Who is not known yet logs in, and follows the doctor then.
  await page.getByRole('button', { name: '关注' }).click()
  await page.getByLabel('手机号').fill('13800138004')
  await page.getByLabel('密码', { exact: true }).fill('demo123')
  await page.getByRole('button', { name: /^登\s*录$/ }).click()
  // 关注 is not tapped again after the login, so the wish to follow must have been carried through
  // it.
  await expect(page.getByRole('button', { name: '已关注' })).toBeVisible()

  await page.getByRole('button', { name: '评论' }).first().click()
  await page.getByRole('textbox', { name: '评论' }).fill('讲得很明白')
  await page.getByRole('button', { name: '发送' }).click()
  await expect(page.getByText('讲得很明白')).toBeVisible()

  await page.getByRole('tab', { name: '在线咨询' }).click()
  await expect(page.getByRole('button', { name: /图文咨询/ })).toContainText('元')
})
