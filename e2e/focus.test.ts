import { expect, test } from './test'

test('the focus goes along with the screens: to the new title, and back to what was tapped', async ({
  page,
}) => {
  await page.goto('/?wx_forward=home&hospitalID=2101&businessType=0#/')
  const stops = page.getByRole('button', { name: '停诊通知' })
  await stops.press('Enter')
  await expect(page.getByRole('heading', { name: '停诊通知' })).toBeFocused()
  await page.getByRole('button', { name: '返回' }).press('Enter')
  await expect(stops).toBeFocused()
})
