import { expect, logIn, test } from './test'

test('a mother answers what the doctor of her child asks, with the line cut in between', async ({ page }) => {
  await logIn(page)
  await page.evaluate(() => (location.hash = '/my_doctor_list'))
  await page.getByRole('button', { name: /就诊者：陈一诺/ }).click()
  await page.getByRole('button', { name: '随访问卷' }).click()
  const form = page.locator('[data-state=questionnaire_survey]')
  await expect(form).toContainText('陈一诺')
  await form.getByRole('radio', { name: '明显好转' }).click()
  await form.getByRole('checkbox', { name: '食欲不好' }).click()
  await form.getByRole('radio', { name: '每天按时服用' }).click()
  await form.getByRole('textbox').fill('晚上还有点咳嗽')

  await page.route('**/saveBackVisitFormInfo*', (route) => route.abort())
  await form.getByRole('button', { name: '提交' }).click()
  await expect(page.locator('.toast')).toBeVisible()
  await page.unroute('**/saveBackVisitFormInfo*')
  await form.getByRole('button', { name: '提交' }).click()
  await expect(page.locator('[data-state=personal_chat]')).toContainText('[您提交了一份回访单]')

  await page.getByRole('button', { name: '返回' }).click()
  await page.getByRole('button', { name: '随访问卷' }).click()
  await expect(form).toContainText('仅供查看')
  await expect(form.getByRole('radio', { name: '明显好转' })).toBeChecked()
  await expect(form.getByRole('textbox')).toHaveValue('晚上还有点咳嗽')
})

test('a patient finds a group, joins it and meets a member', async ({ page }) => {
  await logIn(page, '13800138020')
  await page.evaluate(() => (location.hash = '/search_group_list'))
  await page.getByRole('button', { name: '搜索群组名称' }).click()
  await page.getByRole('searchbox').fill('糖尿病')
  await page.getByRole('searchbox').press('Enter')
  await page
    .locator('[data-state=group_search]')
    .getByRole('button', { name: /糖友之家/ })
    .click()
  await page.getByRole('button', { name: '加入群组' }).click()
  // The name may stay.
  await page.getByRole('dialog').getByRole('button', { name: '确定' }).click()
  await expect(page.locator('[data-state=conversation]')).toContainText('糖友之家')

  await page.getByRole('button', { name: '返回' }).click()
  await page.getByRole('button', { name: /全部群成员/ }).click()
  const members = page.locator('[data-state=group_members]')
  await members.getByRole('searchbox').fill('木棉')
  await members.getByRole('button', { name: '木棉' }).click()
  await expect(page.locator('[data-state=personal_home]')).toContainText('发消息')
})
