/*
 * Tests chats in the browser: text and pictures, a cut line, a takeover by another device, and a
 * group. The helper happen asks the demo server for an event on the account, so a test decides
 * when the line drops or a message arrives. All the tests here log in with the same phone number.
 * Sending is judged by what appears in the message, such as 已读 or 未发送.
 */
import { expect, logIn, type Page, test } from './test'

const PHONE = '13800138040'
const photo = {
  name: 'pressure.png',
  mimeType: 'image/png',
  buffer: Buffer.from(
    'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==',
    'base64',
  ),
}

/** Makes something happen to the messages of the account. */
const happen = (page: Page, what: string) =>
  page.request.get('/hv_sufferers_circle/demo/messaging/happen', { params: { what, phone: PHONE } })
/**
 * The same text may stand in the chat more than once, so the last one is taken; :visible leaves
 * out messages on screens that are not shown.
 */
const said = (page: Page, text: string) => page.locator('.message:visible', { hasText: text }).last()
async function write(page: Page, text: string) {
  await page.getByLabel('输入消息').fill(text)
  await page.getByRole('button', { name: '发送', exact: true }).click()
}

/**
 * The wait for the file chooser has to be running before the click opens it, so both start
 * together.
 */
async function sendPicture(page: Page) {
  const [chooser] = await Promise.all([
    page.waitForEvent('filechooser'),
    page.getByRole('button', { name: '图片', exact: true }).click(),
  ])
  await chooser.setFiles(photo)
}

async function open(page: Page, name: string) {
  await logIn(page, PHONE)
  await enter(page, name)
}
/**
 * Separate from open because after a reload the login still holds and only the way to the chat is
 * walked again.
 */
async function enter(page: Page, name: string) {
  await page.locator('#tabbar').getByText('消息').click()
  await page.getByText(name, { exact: true }).click()
  await expect(page.getByRole('heading', { name })).toBeVisible()
}

test('what a dead line keeps back reaches the doctor later, and a picture does too', async ({ page }) => {
  await open(page, '许怀瑾')
  let isChoosing = false
  page.on('filechooser', () => (isChoosing = true))
  await page.getByLabel('输入消息').fill('早上有点头晕')
  // The second tap of a double one lands on the button for pictures.
  await page.getByRole('button', { name: '发送', exact: true }).dblclick()
  await expect(said(page, '早上有点头晕')).toContainText('已读')
  // Checked once the message is read, which gives a chooser opened by the second click time to
  // show up.
  expect(isChoosing).toBe(false)

  await happen(page, 'cut')
  await write(page, '现在好些了')
  const again = said(page, '现在好些了').getByRole('button', { name: '未发送' })
  await expect(again).toBeVisible()
  await happen(page, 'restore')
  // The mark for an unsent message is also the button that sends it again, and it needs the line
  // restored first.
  await again.click()
  await expect(said(page, '现在好些了')).toContainText('已读')

  await sendPicture(page)
  await expect(said(page, '图片收到了')).toBeVisible()
})

test('a text that was begun and a picture that was kept back outlive the app', async ({ page }) => {
  await open(page, '许怀瑾')
  await happen(page, 'cut')
  await sendPicture(page)
  await expect(page.getByRole('button', { name: '未发送' })).toBeVisible()
  await page.getByLabel('输入消息').fill('这是今天的血压')
  // The line is back before the reload, so the 未发送 found afterwards belongs to the stored picture
  // and not to a dead connection.
  await happen(page, 'restore')

  await page.reload()
  await enter(page, '许怀瑾')
  await expect(page.getByLabel('输入消息')).toHaveValue('这是今天的血压')
  const last = page.locator('.message:visible').last()
  await last.getByRole('button', { name: '未发送' }).click()
  await expect(last).toContainText('图片收到了')
})

test('what came while another device had the account is there once it is taken back', async ({ page }) => {
  await open(page, '许怀瑾')
  await page.getByLabel('输入消息').fill('我胸口疼')
  // Only what is connected can be taken over.
  await happen(page, 'doctor')
  await expect(said(page, '今天感觉怎么样')).toBeVisible()
  await happen(page, 'elsewhere')
  const back = page.getByRole('button', { name: '重新连接' })
  await expect(back).toBeVisible()
  // Arrives while the other device holds the account; it has to show up after the reconnection.
  await happen(page, 'picture')
  await back.click()
  await expect(
    page.locator('.message:visible').last().getByRole('button', { name: '查看图片' }),
  ).toBeVisible()
  await expect(back).toBeHidden()
  await expect(page.getByLabel('输入消息')).toHaveValue('我胸口疼')
})

test('a member of a group is mentioned and answers; who reads older messages stays there', async ({
  page,
}) => {
  await logIn(page, PHONE)
  await page.locator('#tabbar').getByText('消息').click()
  await page.getByText('高血压自我管理群', { exact: true }).click()
  const panel = page.getByRole('dialog', { name: '请修改或确认您的昵称' })
  await panel.getByLabel('昵称').fill('晨光')
  await panel.getByRole('button', { name: '确定' }).click()
  await expect(page.getByRole('heading', { name: '高血压自我管理群' })).toBeVisible()
  // Whoever closes the announcement stays in the chat.
  await page.locator('.announcement .van-notice-bar__right-icon').click()
  await expect(page.locator('.announcement')).toBeHidden()
  // Typed key by key, unlike the other texts, so that the final @ arrives as typing and brings up
  // the members to choose from.
  await page.getByLabel('输入消息').pressSequentially('血压记录怎么写？@')
  await page.getByRole('button', { name: '顾一舟' }).click()
  await page.getByRole('button', { name: '发送', exact: true }).click()
  await expect(said(page, '坚持记录很有帮助')).toContainText('顾一舟')

  const list = page.getByRole('log')
  // Distance from the upper edge of the view to the end of the content: a height of 3000 scrolled
  // to 1200 gives 1800. It stays large while the reader is far from the newest message.
  const place = () => list.evaluate(({ scrollTop, scrollHeight }) => scrollHeight - scrollTop)
  // The wheel acts on whatever lies under the mouse.
  await list.hover()
  await page.mouse.wheel(0, -1500)
  await expect.poll(place).toBeGreaterThan(1000)
  // Right after a leap the rows in the page are still those of before: one reads what is in sight by then.
  let old = list
  await expect(async () => {
    const key = await list.evaluate((rows) => {
      const { top, bottom } = rows.getBoundingClientRect()
      // Strictly inside both edges, so a row that is partly cut off does not count.
      const isInSight = (message: Element) => {
        const { y, height } = message.getBoundingClientRect()
        return y > top && y + height < bottom
      }
      return [...rows.querySelectorAll('.message')].find(isInSight)?.getAttribute('data-key')
    })
    expect(key).toBeTruthy()
    old = page.locator(`.message[data-key="${key}"]`)
    // A trial click runs the checks for a click, including that the row has stopped moving,
    // without clicking. If it fails, toPass picks a row anew.
    await old.click({ trial: true, timeout: 5000 })
  }).toPass()
  const before = await old.boundingBox()
  await happen(page, 'group')
  await page.getByRole('button', { name: '有新消息' }).waitFor()
  // With 0 digits the row may differ by less than half a pixel, so the new message must not push
  // it.
  expect((await old.boundingBox())!.y).toBeCloseTo(before!.y, 0)
  expect(await place()).toBeGreaterThan(1000)
})
