import { expect, test } from './test'

test('a patient looks into a building, enlarges the plan with two fingers and finds a department', async ({
  page,
}) => {
  await page.goto('/?wx_forward=home&hospitalID=2101&businessType=0#/')
  await page.getByText('院内布局').click()
  const plan = page.locator('[data-state="hospital_navigation"]')
  await plan.getByRole('button', { name: '门诊楼' }).click()
  await page.getByRole('button', { name: '消化内科' }).click()
  await expect(plan.getByRole('status')).toContainText('消化内科 进门诊楼后')

  // The screen has come to rest.
  await plan.getByRole('button', { name: '放大' }).click({ trial: true })
  const picture = plan.getByRole('img', { name: '澄湖东路院区' })
  const box = (await picture.boundingBox())!
  const [x, y] = [box.x + 100, box.y + 250]
  const fingers = await page.context().newCDPSession(page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', apart = 0) =>
    fingers.send('Input.dispatchTouchEvent', {
      type,
      touchPoints: apart
        ? [
            { x: x - apart, y, id: 0 },
            { x: x + apart, y, id: 1 },
          ]
        : [],
    })
  await touch('touchStart', 20)
  for (const apart of [25, 30, 35, 40]) await touch('touchMove', apart)
  await touch('touchEnd')
  // Twice as large, and what was between the fingers is still there.
  await expect.poll(async () => Math.round((await picture.boundingBox())!.width)).toBe(750)
  const larger = (await picture.boundingBox())!
  expect(Math.abs(larger.x + 200 - x)).toBeLessThan(2)
  expect(Math.abs(larger.y + 500 - y)).toBeLessThan(2)

  await plan.getByRole('searchbox').fill('pfk')
  await plan.getByText('皮肤科', { exact: true }).click()
  await expect(plan.getByRole('status')).toContainText('皮肤科')
  await plan.getByRole('button', { name: '返回' }).click()
  await expect(page.locator('[data-state="home->MAIN_TAB"]')).toBeVisible()
})
