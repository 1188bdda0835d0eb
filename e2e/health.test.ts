import { expect, test } from './test'

test('articles, nurses and news of the hospital are found and read', async ({ page }) => {
  await page.goto('/?wx_forward=home&hospitalID=2101&businessType=0#/')
  await page.locator('#tabbar').getByText('服务').click()
  const tab = page.locator('[data-state="health->MAIN_TAB"]')
  const back = page.getByRole('button', { name: '返回' })

  // A page in a frame opens another screen of the app.
  await tab.frameLocator('iframe').getByText('孩子发烧要不要马上去医院').click()
  const article = page.locator('[data-state=health_consultation_detail]')
  await expect(article.frameLocator('iframe').getByText('应当立即就医')).toBeVisible()
  await back.click()

  await tab.getByRole('button', { name: '护士服务' }).click()
  await page.getByText('换药、抽血、术后护理').click()
  const partner = page.locator('[data-state=homeWeb]').frameLocator('iframe')
  await expect(partner.getByText('主题：护士上门')).toBeVisible()
  // A frame takes no taps while its screen still moves.
  await back.click({ trial: true })
  await partner.getByRole('button', { name: '关闭页面' }).click()
  await expect(page.getByText('换药、抽血、术后护理')).toBeVisible()
  await back.click()
  await expect(tab).toBeVisible()

  await page.locator('#tabbar').getByText('就医').click()
  await page.getByRole('button', { name: '医院资讯' }).click()
  await page.getByRole('tab', { name: '通知公告' }).click()
  await page.getByText('关于探视时间调整的通知').click()
  await expect(page.getByText('请提前通过手机预约')).toBeVisible()
  await back.click()
  await expect(page.getByRole('tab', { name: '通知公告' })).toHaveAttribute('aria-selected', 'true')
})
