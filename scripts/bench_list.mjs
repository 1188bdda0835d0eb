/*
 * Measures long lists on the widgets page, without the app around them: names first, then a chat.
 * Both use one page on a slowed processor, are opened five times and give the middle figure. Each
 * is then flung through in the state that its last opening left, so the fling has to follow the
 * openings.
 */
import { serveWidgets } from '../e2e/widgets/serve.mjs'
import { scriptTime } from './bench_booking.mjs'

const ROWS = 2000
const MESSAGES = 5000

/** Milliseconds from the tap until the first frame with rows has been drawn. */
async function open(page, url) {
  await page.goto(url)
  await page.getByRole('button', { name: '打开' }).waitFor()
  return page.evaluate(async () => {
    const started = performance.now()
    document.querySelector('.van-button').click()
    // Callbacks run before their frame is drawn; the second one therefore tells that the first
    // frame is done.
    for (let frame = 0; frame < 2; frame++) await new Promise(requestAnimationFrame)
    return performance.now() - started
  })
}

/** The longest frame in milliseconds while the list is flung through, over these distances. */
async function fling(page, client, list, distances) {
  await page.evaluate(() => {
    window.frameStarts = []
    const tick = (time) => {
      window.frameStarts.push(time)
      requestAnimationFrame(tick)
    }
    requestAnimationFrame(tick)
  })
  for (const yDistance of distances)
    await client.send('Input.synthesizeScrollGesture', { x: 150, y: 400, yDistance, speed: 8000 })
  const [frames, top] = await page.evaluate(
    (selector) => [window.frameStarts, document.querySelector(selector).scrollTop],
    list,
  )
  // A list that hardly moved would show fine frames and prove nothing. The names go down 6000 and
  // 20000 and up 10000, which leaves them near 16000.
  if (top < 10000) throw new Error(`The list scrolled to ${top} only`)
  // Starts at 0, 16, 50 and 66 give gaps of 16, 34 and 16, so 34; `slice(1)` pairs each start with
  // the one before.
  return Math.max(...frames.slice(1).map((time, index) => time - frames[index]))
}

/** Opens a long list of names and flings through it, on a processor slowed 4 times. */
export async function bench(browser) {
  const server = await serveWidgets()
  const page = await browser.newPage({ viewport: { width: 375, height: 667 } })
  try {
    const client = await page.context().newCDPSession(page)
    await client.send('Emulation.setCPUThrottlingRate', { rate: 4 })
    const times = []
    for (let round = 0; round < 5; round++)
      times.push(await open(page, `${server.url}?show=list&rows=${ROWS}`))
    const median = times.sort((a, b) => a - b)[2]
    console.log(`Opening a list of ${ROWS} rows: ${median.toFixed(0)} ms (aim: 100 ms)`)
    const longest = await fling(page, client, '.indexed-list__rows', [-6000, -20000, 10000])
    console.log(`Longest frame while it scrolls: ${longest.toFixed(0)} ms (aim: 50 ms)`)

    const scripts = []
    for (let round = 0; round < 5; round++) {
      await page.goto(`${server.url}?show=chat&rows=${MESSAGES}`)
      const button = page.getByRole('button', { name: '打开' })
      await button.waitFor()
      scripts.push(
        await scriptTime(client, async () => {
          await button.click()
          await page.locator('.message').first().waitFor()
          // Waiting costs no script time itself, but brings in the script that still runs after
          // the first message shows.
          await page.waitForTimeout(300)
        }),
      )
    }
    const script = scripts.sort((a, b) => a - b)[2]
    console.log(`Script time to open a chat of ${MESSAGES} messages: ${script.toFixed(0)} ms (aim: 100 ms)`)
    const frame = await fling(page, client, '.chat-list__rows', [6000, 20000, -10000])
    console.log(`Longest frame while it scrolls: ${frame.toFixed(0)} ms (aim: 50 ms)`)
  } finally {
    await page.close()
    await server.close()
  }
}
