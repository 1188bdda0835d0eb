import { expect, test } from './test'

test('from the first start without a position to a hospital, to another one and back', async ({ page }) => {
  await page.goto('/')
  await page.getByRole('button', { name: '选择医院' }).click()

  // No position: the list of cities opens by itself.
  await page.getByText('浙江省', { exact: true }).click()
  await page.getByText('杭州市').click()
  await page.getByText('杭州云麓医院').click()
  await page.getByText('杭州云麓儿童医院').click()
  const home = page.locator('[data-state="home->MAIN_TAB"]')
  await expect(home.getByText('杭州云麓儿童医院')).toBeVisible()
  await expect(home.getByText('预约挂号')).toBeVisible()

  for (const [province, city, hospital] of [
    ['北京市', '朝阳区', '北京澄湖医院'],
    ['浙江省', '宁波市', '宁波听潮中医院'],
  ]) {
    await page.getByRole('button', { name: '切换医院' }).click()
    await page.getByText('切换城市').click()
    await page.getByText(province, { exact: true }).click()
    await page.getByText(city, { exact: true }).click()
    await page.getByText(hospital).click()
    await expect(home.getByText(hospital)).toBeVisible()
  }
  await page.reload()
  await expect(home.getByText('宁波听潮中医院')).toBeVisible()
})
