import { expect, test } from './test'

test('somebody touches where it hurts and finds a doctor with free times', async ({ page }) => {
  await page.goto('/?wx_forward=home&hospitalID=2201&businessType=0#/')
  await page.locator('#tabbar').waitFor()
  await page.evaluate(() => (location.hash = '/triageMain'))

  const picture = page.getByRole('img', { name: '男性' })
  // The screen is still coming in: its picture is where it stays once it can be clicked.
  await picture.click({ trial: true })
  const { width, height } = (await picture.boundingBox())!
  // The picture is 340 × 500, as large as fits; the chest is at 232, 130.
  const scale = Math.min(width / 340, height / 500)
  const chest = { x: width / 2 + (232 - 170) * scale, y: height / 2 + (130 - 250) * scale }
  await picture.click({ position: chest })

  await page.getByRole('button', { name: '胸闷' }).click()
  await page.getByRole('button', { name: '反复发作' }).click()
  await page.getByRole('checkbox', { name: '乏力' }).click()
  await page.getByRole('button', { name: '下一步' }).click()
  await page.getByRole('button', { name: '冠心病' }).click()
  await page.getByRole('button', { name: '心血管内科 杭州云麓医院（城北院区）' }).click()
  await page.locator('[data-state=appointment_doctor] .doctor-row').first().click()
  await expect(page.getByRole('button', { name: /[上下]午.*余/ }).first()).toBeVisible()
})
