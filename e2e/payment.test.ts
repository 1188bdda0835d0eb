import { expect, payAtTill, test, type Page } from './test'
import { createServer, type ViteDevServer } from 'vite'

/** The app from its sources: the test opens orders that no button of the home page leads to. */
let server: ViteDevServer
test.beforeAll(async () => {
  server = await createServer({ logLevel: 'error', server: { port: 0, strictPort: false } })
  await server.listen()
})
test.afterAll(() => server.close())

const HOSPITAL_ID = '2202'

async function openApp(page: Page) {
  await page.goto(
    `${server.resolvedUrls!.local[0]}?wx_forward=home&hospitalID=${HOSPITAL_ID}&businessType=0#/`,
  )
  await page.locator('#tabbar').waitFor()
  await page.evaluate(() => (location.hash = '/login'))
  await page.getByLabel('手机号').fill('13800138001')
  await page.getByLabel('密码', { exact: true }).fill('demo123')
  await page.getByRole('button', { name: /^登\s*录$/ }).click()
  await page.locator('#tabbar').waitFor()
}

/** Opens the payment of an order, of a new one unless its number is given; returns the number. */
const pay = (page: Page, tradeNo?: string) =>
  page.evaluate(
    async ([known, hospitalID, path]) => {
      const { injector } = await import(path!)
      const { USER_ID } = injector.get('Current').user
      const query = `op=open&amount=50&HOSPITAL_ID=${hospitalID}&USER_ID=${USER_ID}`
      const TRADE_NO = known ?? (await (await fetch(`/APP/demo/pay?${query}`)).json()).data.TRADE_NO
      const payData = {
        kind: 'appointment',
        patient: {},
        about: '',
        TRADE_NO,
        hospitalID,
        AMOUNT: '50.00',
        MARK_DESC: '挂号费',
        APPOINT_SUCCESS_PAY: 1,
      }
      injector.get('Router').go('payOrder', { payData })
      return TRADE_NO as string
    },
    [tradeNo, HOSPITAL_ID, '/src/screen_framework/injector.ts'],
  )

test('a payment that was cut off is found paid, and nobody pays twice', async ({ page }) => {
  await openApp(page)
  const order = await pay(page)
  await page.getByText('更多支付方式').click()
  await page.getByText('工商银行').click()
  await page.getByRole('button', { name: '确认支付 ¥50.00' }).click()
  await payAtTill(page)

  // The line is down when the patient comes back, and then the phone ends the app.
  await page.request.get(`${server.resolvedUrls!.local[0]}demo/fault?op=payHandle&how=fail`)
  await page.getByRole('button', { name: '完成' }).click()
  await expect(page.getByText('支付结果正在确认中，请勿重复支付。')).toBeVisible()
  await expect(page.getByRole('button', { name: '确认支付' })).toBeHidden()
  await openApp(page)
  await pay(page, order)
  await expect(page.getByText('支付结果正在确认中，请勿重复支付。')).toBeVisible()

  await page.request.get(`${server.resolvedUrls!.local[0]}demo/fault?op=payHandle`)
  await page.getByRole('button', { name: '查询支付结果' }).click()
  await expect(page.locator('[data-state=appointment_result]')).toBeVisible()
})
