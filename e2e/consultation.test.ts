/*
 * Takes one online consultation through the browser from start to finish: description and picture,
 * payment, the doctor's acceptance, chat, rating and the entry in the list. Each stage needs the
 * one before it, so a failure early on stops the rest.
 */
import { expect, logIn, payAtTill, test } from './test'

const photo = {
  name: 'arm.png',
  mimeType: 'image/png',
  buffer: Buffer.from(
    'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==',
    'base64',
  ),
}

test('a doctor is asked with a picture, paid, talked with and rated', async ({ page }) => {
  await logIn(page, '13800138030')
  await page.getByText('咨询医生').click()
  await page
    .getByRole('button', { name: /主任医师.*呼吸与危重症医学科/ })
    .first()
    .click()
  await page.getByRole('button', { name: /图文咨询/ }).click()

  await page.getByLabel('疾病名称').fill('慢性咳嗽')
  await page.getByLabel('病情描述').fill('咳嗽一个多月，夜里更重，有少量白痰，没有发烧，不吸烟')
  const [chooser] = await Promise.all([
    page.waitForEvent('filechooser'),
    page.getByRole('button', { name: '添加图片' }).click(),
  ])
  await chooser.setFiles(photo)
  // Submitting waits for the thumbnail, so that the picture is part of the request.
  await expect(page.getByRole('button', { name: '放大第1张图片' })).toBeVisible()
  await page.getByRole('button', { name: '提交', exact: true }).click()

  await page.getByText('银联在线支付').click()
  // This button uses the full-width ￥, unlike the ¥ on the booking screens, and the name must
  // match it.
  await page.getByRole('button', { name: '确认支付￥20.00' }).click()
  await payAtTill(page)
  await page.getByRole('button', { name: '返回' }).click()

  // The doctor takes some seconds to answer.
  const accepted = page.getByRole('heading', { name: '医生已接诊' })
  // Refreshes just while the heading is missing. The short timeouts end a stuck attempt, for
  // instance when 刷新 vanishes because the doctor has just accepted, and toPass then tries again.
  await expect(async () => {
    if (await accepted.isHidden()) await page.getByRole('button', { name: '刷新' }).click({ timeout: 5000 })
    await expect(accepted).toBeVisible({ timeout: 5000 })
  }).toPass()
  await page.getByRole('button', { name: '发送消息' }).click()
  await expect(page.getByText('查看病情资料').last()).toBeVisible()
  await page.getByPlaceholder('输入消息').fill('需要做什么检查吗？')
  await page.getByRole('button', { name: '发送', exact: true }).click()
  await expect(page.getByText('需要做什么检查吗？').last()).toBeVisible()
  await page.getByRole('button', { name: '完成咨询' }).click()
  // Without exact, 完成 would also match 完成咨询.
  await page.getByRole('button', { name: '完成', exact: true }).click()

  await page.getByRole('radio', { name: '4/5' }).first().click()
  await page.getByRole('button', { name: '提交评价' }).click()
  await expect(page.getByText('我的评价')).toBeVisible()
  await expect(page.getByRole('paragraph').filter({ hasText: '慢性咳嗽' })).toBeVisible()
  await page.getByRole('button', { name: '返回' }).click()
  await expect(page.getByText('图文咨询 · 20.00元 已支付').first()).toBeVisible()
})
