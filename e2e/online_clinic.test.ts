import { expect, test } from './test'

test('medicine is asked for; an application that failed is sent again without a second registration', async ({
  page,
}) => {
  const name = encodeURIComponent('心血管内科')
  await page.goto(
    `/?wx_forward=doctor_info&hospitalID=2101&deptCode=210101&deptName=${name}&doctorCode=2101011&businessType=0#/`,
  )
  await page.getByRole('tab', { name: '网络门诊' }).click()
  await page.getByRole('button', { name: '申请购药' }).click()
  await page.getByLabel('手机号').fill('13800138030')
  await page.getByLabel('密码', { exact: true }).fill('demo123')
  await page.getByRole('button', { name: /^登\s*录$/ }).click()
  await page.getByRole('button', { name: '下一步' }).click()

  // The hospital refuses an application with these words once.
  await page.getByLabel('病情描述').fill('高血压三年，血压平稳，需要续开一个月降压药（提交失败）')
  await page.getByLabel('需要的药品').fill('氨氯地平片 5mg 1盒')
  const submit = page.getByRole('button', { name: '提交申请' })
  await submit.click()
  await expect(page.getByText('挂号已成功，无需重新挂号')).toBeVisible()
  // It takes no taps as long as it turns.
  await expect(submit).not.toHaveClass(/loading/)
  await submit.click()
  await expect(page.getByText('待医生响应')).toBeVisible()

  await page.evaluate(() => (location.hash = '/my_convenience_clinic'))
  const visits = page.locator('.doctor-row').filter({ visible: true })
  await expect(visits).toHaveCount(1)
  await visits.click()
  // The doctor takes some seconds to answer; the page looks again when somebody comes back to it.
  const orders = page.getByRole('button', { name: '药品订单与配送' })
  await expect(async () => {
    await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
    await expect(orders).toBeVisible({ timeout: 5000 })
  }).toPass()
  await orders.click()
  await expect(page.getByText('等待支付').first()).toBeVisible()
})
