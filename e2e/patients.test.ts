import { expect, test } from './test'

test('who wants reports logs in, adds a patient with a code, and gets to the reports', async ({ page }) => {
  await page.goto('/')
  await page.getByRole('button', { name: '选择医院' }).click()
  await page.getByText('朝阳区').click()
  await page.getByText('北京澄湖医院').click()
  await page.getByRole('button', { name: '报告查询' }).click()

  const login = page.locator('[data-state=login]')
  await login.getByLabel('手机号').fill('13800138001')
  await login.getByLabel('密码', { exact: true }).fill('demo123')
  await login.getByRole('button', { name: /^登\s*录$/ }).click()
  await page.getByRole('button', { name: '前往添加' }).click()

  const list = page.locator('[data-state=custom_patient]')
  await list.getByRole('button', { name: '添加就诊者' }).click()
  const form = page.locator('.modal')
  // The back key closes the form, not the list below it.
  await form.getByLabel('姓名').fill('王')
  await page.goBack()
  await expect(form).toBeHidden()
  await list.getByRole('button', { name: '添加就诊者' }).click()

  await form.getByLabel('姓名').fill('王建华')
  await form.getByLabel('身份证号').fill('999001199003070026')
  await expect(form.getByLabel('性别')).toHaveValue('女')
  await form.getByLabel('手机号').fill('13900139001')
  await form.getByRole('button', { name: '获取验证码' }).click()
  await expect(form.getByLabel('手机号')).toBeDisabled()
  await form.getByLabel('验证码').fill('123456')
  await form.getByRole('button', { name: '添加', exact: true }).click()

  await list.getByRole('button', { name: /王建华/ }).click()
  await expect(page.locator('[data-state=index_hosp], [data-state=report_multiple]')).toBeVisible()
  await expect(page).toHaveURL(/index_hosp|report_multiple/)
  await page.goBack()
  await expect(page.locator('[data-state="home->MAIN_TAB"]')).toBeVisible()
})
