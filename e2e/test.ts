import { expect, test as base, type Page } from '@playwright/test'
import axe from 'axe-core'

export * from '@playwright/test'

declare global {
  interface Window {
    axe: typeof axe
    /** What keeps people from reading the page or from using it with a keyboard or a screen reader. */
    findBarriers: () => Promise<string[]>
  }
}

async function findBarriers() {
  // What is closing is no barrier, and is gone once nothing moves.
  const isMoving = () => document.getAnimations().some(({ playState }) => playState === 'running')
  do await new Promise((done) => requestAnimationFrame(() => requestAnimationFrame(done)))
  while (isMoving())
  const shown = { exclude: ['.screens > .view[style*="none"]'] }
  const { violations } = await window.axe.run(shown, { resultTypes: ['violations'], iframes: false })
  return violations
    .filter(({ impact }) => impact === 'critical' || impact === 'serious')
    .map(({ id, nodes }) => `${id}: ${nodes.map(({ html }) => html.slice(0, 200)).join('\n')}`)
}

/** Makes `findBarriers` known in the page. */
export async function prepareBarriers(page: Page) {
  // Nothing moves: colours are compared as they are in the end.
  await page.emulateMedia({ reducedMotion: 'reduce' })
  await page.evaluate(`${axe.source}; window.findBarriers = ${findBarriers}`)
}

/** The hospital gets what it knows and what belongs together; everybody can use the screen on which a journey ends. */
export const test = base.extend({
  page: async ({ page }, use, info) => {
    const faults = new Set<string>()
    page.on('response', (response) => {
      const fault = response.headers()['x-fault']
      if (fault) faults.add(`The demo hospital ${decodeURIComponent(fault)}`)
    })
    await use(page)
    expect([...faults]).toEqual([])
    const isApp = info.status === 'passed' && !page.isClosed() && (await page.locator('.frame').count())
    if (!isApp) return
    await prepareBarriers(page)
    expect(await page.evaluate(() => window.findBarriers())).toEqual([])
  },
})

/** Pays on the page of the till that opens in its frame, and stays there. */
export async function payAtTill(page: Page) {
  const till = page.frameLocator('iframe')
  // Until it is there, the way back is that of the screen before.
  await expect(till.getByText('已支付')).toBeVisible()
  // A frame takes no taps while its screen still moves.
  await page.getByRole('button', { name: '返回' }).click({ trial: true })
  await till.getByRole('button', { name: '已支付' }).click()
  await expect(till.getByText('支付成功')).toBeVisible()
}

/** At a hospital that shows every case of a booking, unless another one is named. */
export async function logIn(page: Page, phone = '13800138000', hospital = '2101') {
  await page.goto(`/?wx_forward=home&hospitalID=${hospital}&businessType=0#/`)
  await page.locator('#tabbar').waitFor()
  await page.evaluate(() => (location.hash = '/login'))
  await page.getByLabel('手机号').fill(phone)
  await page.getByLabel('密码', { exact: true }).fill('demo123')
  await page.getByRole('button', { name: /^登\s*录$/ }).click()
  await page.locator('#tabbar').waitFor()
}

/** From the home tab to a doctor, by the place in the list; each shows another case of a booking. */
export async function openDoctor(page: Page, place: number) {
  await page
    .getByRole('button', { name: /预约挂号/ })
    .first()
    .click()
  await page.locator('[data-state=appointment]').getByText('预约演示门诊').first().click()
  await page.locator('[data-state=appointment_doctor] .doctor-row').nth(place).click()
  return page.locator('[data-state=doctor_info]')
}
