import { expect, logIn, type Page, test } from './test'

/** Somebody gives back a number of the doctor who is watched. */
const freeSlot = (page: Page) => page.request.get('/APP/demo/time?op=move&to=free')

async function openDoctor(page: Page, entry: string) {
  await logIn(page, '13800138005')
  const doctor = 'deptCode=210102&doctorCode=2101021'
  await page.goto(`/?wx_forward=doctor_info&hospitalID=2101&${doctor}&businessType=0#/`)
  await page.getByRole('button', { name: entry }).click()
}
/** The hospital is asked whether the day is still to be had. */
async function chooseDay(page: Page, name: RegExp) {
  const day = page.getByRole('button', { name }).first()
  await day.click()
  await expect(day).toHaveAttribute('aria-pressed', 'true')
}
/** What has happened meanwhile is told on the home page. */
async function goHome(page: Page) {
  await page.getByRole('button', { name: '返回' }).click()
  await page.getByRole('tab', { name: '就医' }).click()
}

test('a number that comes free is booked by itself, once its prepayment is paid', async ({ page }) => {
  await openDoctor(page, '自动抢号')
  await chooseDay(page, /日 可抢号/)
  await page.getByRole('button', { name: '支付抢号预交金 ¥50.00' }).click()
  await page.getByText('更多支付方式').click()
  await page.getByRole('radio', { name: /预交金支付/ }).click()
  await page.getByRole('button', { name: '确认支付 ¥50.00' }).click()
  await expect(page.getByRole('status').getByText('抢号中')).toBeVisible()

  await freeSlot(page)
  await page.getByRole('button', { name: '返回' }).click()
  await expect(page.getByText('抢号成功')).toBeVisible()
  await goHome(page)
  await page.getByRole('button', { name: '查看详情' }).click()
  await expect(page.getByText('已为您约到号')).toBeVisible()
  await page.getByRole('button', { name: '查看预约' }).click()
  await expect(page.getByText('预约成功', { exact: true })).toBeVisible()
})

test('who is told of a number books and pays for it at once', async ({ page }) => {
  await openDoctor(page, '放号提醒')
  await chooseDay(page, /日 待放号/)
  await page.getByRole('button', { name: '开启提醒' }).click()
  await expect(page.getByText('提醒中')).toBeVisible()

  await freeSlot(page)
  await goHome(page)
  await page.getByRole('button', { name: '立即预约挂号' }).click()
  await page.getByRole('button', { name: '确认预约 ¥50.00' }).click()
  await page.getByText('更多支付方式').click()
  await page.getByRole('radio', { name: /预交金支付/ }).click()
  await page.getByRole('button', { name: '确认支付 ¥50.00' }).click()
  await expect(page.getByText('预约成功', { exact: true })).toBeVisible()
})
