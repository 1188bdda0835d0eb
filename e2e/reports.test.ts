import { expect, logIn, test, type Route } from './test'

test('from the home tab two taps lead to the newest report, and back', async ({ page }) => {
  await logIn(page, '13800138020')
  await page.getByRole('button', { name: '报告查询' }).click()
  const list = page.locator('[data-state=index_hosp]')
  await list.getByRole('button', { name: /血常规/ }).click()

  const report = page.locator('[data-state=lab_detail]')
  await expect(report.getByText('林晓枫')).toBeVisible()
  await expect(report.getByRole('button', { name: /白细胞计数\s*↑ 偏高\s*11.8/ })).toBeVisible()
  const normal = report.getByRole('button', { name: /红细胞计数/ })
  await expect(normal).toHaveAttribute('aria-expanded', 'false')
  await normal.click()
  await expect(normal).toHaveText(/参考范围 4.3-5.8/)

  await page.goBack()
  await expect(list.getByRole('button', { name: /血常规/ })).toBeVisible()
  await list.getByRole('button', { name: '返回' }).click()
  await expect(page.locator('[data-state="home->MAIN_TAB"]')).toBeVisible()
})

test('the patient is switched while reports load: nothing of the one before shows', async ({ page }) => {
  await logIn(page, '13800138020')
  const late: Route[] = []
  await page.route(/op=queryReportData/, (route) => (late.length ? route.continue() : void late.push(route)))
  await page.getByRole('button', { name: '报告查询' }).click()
  const list = page.locator('[data-state=index_hosp]')
  await expect.poll(() => late.length).toBe(1)
  await list.getByRole('button', { name: /林晓枫/ }).click()
  await page
    .locator('[data-state=custom_patient]')
    .getByRole('button', { name: /林国栋/ })
    .click()

  await expect(list.getByText('糖化血红蛋白')).toBeVisible()
  const answer = page.waitForResponse(/op=queryReportData/)
  await late[0].continue()
  await (await answer).finished()
  await expect(list.getByText('林国栋')).toBeVisible()
  await expect(list.getByText('糖化血红蛋白')).toBeVisible()
  await expect(page.getByText('血常规')).toHaveCount(0)
})
