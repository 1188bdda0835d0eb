import { serveWidgets } from './widgets_page.mjs'

const ROWS = 2000
const SLOWDOWN = 4

/** Frame times while `act` runs, in milliseconds, longest first. */
async function frames(page, act) {
  await page.evaluate(() => {
    window.frameTimes = []
    let last = performance.now()
    const tick = (now) => {
      window.frameTimes.push(now - last)
      last = now
      if (window.frameTimes) requestAnimationFrame(tick)
    }
    requestAnimationFrame(tick)
  })
  await act()
  const times = await page.evaluate(() => window.frameTimes.splice(0))
  return times.sort((a, b) => b - a)
}

/** Opens an indexed list and flings through it, with the processor slowed. */
export async function bench(browser) {
  const server = await serveWidgets()
  const page = await browser.newPage({ viewport: { width: 375, height: 667 }, hasTouch: true })
  try {
    await page.goto(`${server.url}?show=list&rows=${ROWS}`)
    const open = page.getByRole('button', { name: '打开' })
    await open.waitFor()
    const shell = await page.context().newCDPSession(page)
    await shell.send('Emulation.setCPUThrottlingRate', { rate: SLOWDOWN })

    const opening = await page.evaluate(async () => {
      const started = performance.now()
      document.querySelector('.van-button').click()
      // The second frame begins when the first one with the rows has been drawn.
      for (let frame = 0; frame < 2; frame++) await new Promise(requestAnimationFrame)
      return performance.now() - started
    })
    const scrolling = await frames(page, async () => {
      for (const distance of [-6000, -20000, 15000])
        await shell.send('Input.synthesizeScrollGesture', {
          x: 150,
          y: 400,
          yDistance: distance,
          speed: 8000,
          gestureSourceType: 'touch',
        })
    })
    const late = scrolling.filter((time) => time > 34).length
    console.log(
      `List of ${ROWS} rows, processor slowed ${SLOWDOWN} times: opens in ${opening.toFixed(0)} ms; ` +
        `scrolling: longest frame ${scrolling[0].toFixed(0)} ms, ${late} of ${scrolling.length} frames late`,
    )
  } finally {
    await page.close()
    await server.close()
  }
}
