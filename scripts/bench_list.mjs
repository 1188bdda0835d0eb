import { serveWidgets } from '../e2e/widgets/serve.mjs'

const ROWS = 2000

/** Opens a long list of names and flings through it, on a processor slowed 4 times. */
export async function bench(browser) {
  const server = await serveWidgets()
  const page = await browser.newPage({ viewport: { width: 375, height: 667 }, hasTouch: true })
  try {
    await page.goto(`${server.url}?show=list&rows=${ROWS}`)
    await page.getByRole('button', { name: '打开' }).waitFor()
    const client = await page.context().newCDPSession(page)
    await client.send('Emulation.setCPUThrottlingRate', { rate: 4 })

    const opening = await page.evaluate(async () => {
      const started = performance.now()
      document.querySelector('.van-button').click()
      // The second frame begins when the first one with the rows has been drawn.
      for (let frame = 0; frame < 2; frame++) await new Promise(requestAnimationFrame)
      return performance.now() - started
    })
    console.log(`Opening a list of ${ROWS} rows: ${opening.toFixed(0)} ms (aim: 100 ms)`)

    await page.evaluate(() => {
      window.frameStarts = []
      const tick = (time) => {
        window.frameStarts.push(time)
        requestAnimationFrame(tick)
      }
      requestAnimationFrame(tick)
    })
    for (const yDistance of [-6000, -20000, 15000]) {
      const gesture = { x: 150, y: 400, yDistance, speed: 8000, gestureSourceType: 'touch' }
      await client.send('Input.synthesizeScrollGesture', gesture)
    }
    const frames = await page.evaluate(() => window.frameStarts)
    const times = frames.slice(1).map((time, index) => time - frames[index])
    console.log(`Longest frame while it scrolls: ${Math.max(...times).toFixed(0)} ms (aim: 50 ms)`)
  } finally {
    await page.close()
    await server.close()
  }
}
