import { expect, test } from './test'

test('searches all hospitals, reads about a disease and goes to a department that treats it', async ({
  page,
}) => {
  await page.goto('/')
  await page.getByRole('button', { name: '选择医院' }).click()
  await page.getByText('浙江省', { exact: true }).click()
  await page.getByText('宁波市').click()
  await page.getByText('宁波听潮中医院').click()

  await page.getByText('搜索医院、科室、医生、疾病').click()
  const screen = page.locator('[data-state="multiple_query"]')
  await screen.getByPlaceholder('搜索疾病/医院/科室/医生').fill('糖尿病')
  await screen.getByRole('button', { name: '搜索', exact: true }).click()
  await screen.getByText('查看全部（4）').first().click()
  await screen.getByText('糖尿病视网膜病变').click()
  await screen.getByText('查看详细介绍').click()
  await expect(page.locator('[data-state="disease_info"]').getByText('每年检查一次眼底')).toBeVisible()
  await page.goBack()

  // The current hospital takes no bookings, but its doctors can be looked up; one in the next city does.
  await screen.getByText('宁波听潮中医院').click()
  await expect(page.getByRole('heading', { name: '内分泌科' })).toBeVisible()
  await page.goBack()
  await screen.getByText('杭州云麓医院（湖滨院区）').first().click()
  await expect(screen).toBeHidden()

  for (const text of ['就诊科室', '糖尿病足', '当前医院']) {
    await page.goBack()
    await expect(screen.getByText(text)).toBeVisible()
    // Where only a part of the screen has closed, the browser comes forward again.
    await expect(page).toHaveURL(/multiple_query/)
  }
  await page.goBack()
  await expect(page.getByText('杭州云麓医院（湖滨院区）')).toBeVisible()
})
