// Measures the production build on a slow phone and a slow line: a figure a line, with the aim beside it.
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { constants, gzipSync } from 'node:zlib'
import { chromium as driver } from '@playwright/test'
import { build, preview } from 'vite'
import { bench as benchList } from './bench_list.mjs'
import { bench as benchBooking, scriptTime } from './bench_booking.mjs'
import { chromium } from './chromium.mjs'

const OUT = 'test-results/bench'
/**
 * The home tab counts as there once an element of its own stands in the screen, not when the empty
 * screen does.
 */
const HOME = '[data-state="home->MAIN_TAB"] [id^="helvaran$home"]'
const TYPES = { js: 'text/javascript', css: 'text/css', svg: 'image/svg+xml', html: 'text/html' }
/**
 * Used for the served files and for the agent's printed size, so both figures rest on the same
 * compression.
 */
const gzip = (data) => gzipSync(data, { level: constants.Z_BEST_COMPRESSION })

/** Compresses, and lets browsers keep files whose names change with their content, as any web server does. */
const compressed = {
  name: 'compressed',
  // The middleware is added at once, not in a returned function, so it runs before Vite's own and
  // can answer or wrap them.
  configurePreviewServer({ middlewares }) {
    const files = new Map()
    const read = (name) => {
      // Each file is compressed at its first request only; later rounds do not wait for it again.
      if (!files.has(name)) files.set(name, gzip(readFileSync(join(OUT, name))))
      return files.get(name)
    }
    middlewares.use((request, response, next) => {
      const { pathname } = new URL(request.url, 'http://localhost')
      if (pathname === '/bare.html')
        return response.setHeader('Content-Type', 'text/html').end('<p id="bare">.</p>')
      const name = pathname === '/' ? '/index.html' : pathname
      // "/assets/a.js" gives "js" and so "text/javascript". An ending that is not listed, as in
      // "/APP/x.jspx", gives undefined, and the request goes on to the next handler.
      const type = TYPES[name.split('.').pop()]
      const end = response.end.bind(response)
      // Compresses what later handlers pass to `end`. `setHeader` returns the response, which is
      // truthy, so the chain goes on to the compressed body; without a body no encoding is
      // announced.
      response.end = (body) => end(body && response.setHeader('Content-Encoding', 'gzip') && gzip(body))
      if (!type) return next()
      response.setHeader('Content-Type', `${type}; charset=utf-8`)
      response.setHeader('Content-Encoding', 'gzip')
      response.setHeader('Cache-Control', name.startsWith('/assets/') ? 'max-age=31536000' : 'no-cache')
      // Calls the unwrapped `end`, as the file is compressed already and would otherwise be so
      // twice.
      end(read(name))
    })
  },
}

/**
 * Sorts a copy, so the caller's order stays. An even count gives the upper of the two middle
 * values: [4, 1, 3, 2] gives 3.
 */
const median = (values) => [...values].sort((a, b) => a - b)[Math.floor(values.length / 2)]
const print = (what, figure, aim) => console.log(`${what}: ${figure}${aim ? ` (aim: ${aim})` : ''}`)
const kilobytes = (bytes) => `${(bytes / 1000).toFixed(1)} KB`

async function slowPage(context, { line }) {
  const page = await context.newPage()
  const client = await context.newCDPSession(page)
  await client.send('Network.enable')
  if (line) {
    // The protocol wants bytes per second: 1.6 Mbit/s are 200,000, so 250 KB take at least 1.25 s.
    const throughput = 1_600_000 / 8
    const slow = {
      offline: false,
      latency: 150,
      downloadThroughput: throughput,
      uploadThroughput: throughput,
    }
    await client.send('Network.emulateNetworkConditions', slow)
  }
  await client.send('Emulation.setCPUThrottlingRate', { rate: 4 })
  return { page, client }
}

/** Milliseconds from the start of a load to the frame that shows an element. */
const shown = (page, selector) =>
  page.evaluate(
    (wanted) =>
      new Promise((resolve) => {
        // Looks once per frame. `performance.now()` counts from the start of the page's
        // navigation, so no starting time has to be handed in.
        const look = () =>
          requestAnimationFrame(() => (document.querySelector(wanted) ? resolve(performance.now()) : look()))
        look()
      }),
    selector,
  )

/** Opens a page: when an element shows and when all the page asks for is there, each with the bytes until then. */
async function load(context, path, selector) {
  const { page, client } = await slowPage(context, { line: true })
  const pictures = new Set()
  let bytes = 0
  let last = 0
  // Pictures written into the code as `data:` addresses are reported like requests but never cross
  // the line; they must not count as bytes or as the last arrival.
  client.on('Network.requestWillBeSent', ({ requestId, request }) => {
    if (request.url.startsWith('data:')) pictures.add(requestId)
  })
  client.on('Network.loadingFinished', ({ requestId, encodedDataLength }) => {
    if (pictures.has(requestId)) return
    bytes += encodedDataLength
    last = Date.now()
  })
  const started = Date.now()
  // `commit` returns when the document begins to arrive; waiting for its load event would hide an
  // element that shows earlier.
  await page.goto(path, { waitUntil: 'commit' })
  // The order matters: `bytes` is read after the wait for the element, so it holds what had
  // arrived by then.
  const usable = { time: await shown(page, selector), bytes }
  await page.waitForLoadState('networkidle')
  await page.close()
  // Takes the end of the last request, as `networkidle` itself comes only after half a second of
  // silence.
  return { usable, complete: { time: last - started, bytes } }
}

/**
 * Goes back and forth between two screens and compares the heap after 50 changes with that after
 * 500: 40 MB and then 42 MB give "5.0 %". The line stays fast here, since only script and memory
 * are measured.
 */
async function changes(browser, options) {
  const context = await browser.newContext(options)
  const { page, client } = await slowPage(context, { line: false })
  await client.send('Performance.enable')
  const heap = async () => {
    // Without a collection first, the figure would include garbage that merely waits to be freed.
    await client.send('HeapProfiler.collectGarbage')
    const { metrics } = await client.send('Performance.getMetrics')
    return metrics.find(({ name }) => name === 'JSHeapUsedSize').value
  }
  await page.goto('/')
  await shown(page, HOME)
  // The home tab is open at first, so even numbers leave it and odd ones return; each step is a
  // real change.
  const screens = ['#/hospital_selector', '#/home->MAIN_TAB']
  const change = async (i, pause) => {
    await page.evaluate((hash) => (location.hash = hash), screens[i % 2])
    await page.waitForTimeout(pause)
  }
  let after50
  for (let i = 0; i < 500; i++) {
    await change(i, i < 50 ? 100 : 20)
    // The 50th and the 500th change both have odd numbers (49 and 499), so both heaps are read on
    // the home tab.
    if (i === 49) after50 = await heap()
  }
  const after500 = await heap()
  const times = []
  for (let i = 0; i < 20; i++) times.push(await scriptTime(client, () => change(i, 100)))
  await context.close()
  return { script: median(times), growth: `${((after500 / after50 - 1) * 100).toFixed(1)} %` }
}

// Whoever watches the requests of a page has V8 read its scripts again, unless it notes the places at once.
const start = (...flags) =>
  driver.launch({
    executablePath: chromium(),
    args: [`--js-flags=${['--no-enable-lazy-source-positions', ...flags].join(' ')}`],
  })

// The demo hospital plays the messaging service here too: nothing may wait for the real one.
process.env.DEMO_MESSAGING = '1'
await build({ logLevel: 'error', build: { outDir: OUT, emptyOutDir: true } })
const server = await preview({
  logLevel: 'error',
  plugins: [compressed],
  build: { outDir: OUT },
  preview: { port: 0, strictPort: false },
})
const browser = await start()
const interpreting = await start('--max-opt=0')
/**
 * Port 0 lets the system choose a free one, so the address is known only now.
 */
const base = { baseURL: server.resolvedUrls.local[0], viewport: { width: 375, height: 667 }, locale: 'zh-CN' }
try {
  // A person with a hospital, as almost everybody who opens the app.
  const context = await browser.newContext(base)
  const page = await context.newPage()
  await page.goto('/?wx_forward=home&hospitalID=2101#/')
  await shown(page, HOME)
  await page.waitForLoadState('networkidle')
  // Saves cookies and local storage with the chosen hospital; the measured contexts start from it
  // and need no parameters in the address.
  const options = { ...base, storageState: await context.storageState() }
  await context.close()

  const rounds = []
  for (let round = 0; round < 5; round++) {
    const visitor = await browser.newContext(options)
    const bare = await load(visitor, '/bare.html', '#bare')
    // The new context has an empty cache: `first` fills it and `next` profits from it, so these
    // two must run in this order.
    rounds.push({ bare, first: await load(visitor, '/', HOME), next: await load(visitor, '/', HOME) })
    await visitor.close()
  }
  // Each figure gets a median of its own, so the printed ones may stem from different rounds.
  const middle = (pick) => median(rounds.map(pick))
  const bare = middle((round) => round.bare.usable.time)
  // Relates a time to the bare page on the same slow line: 1400 ms against 400 ms gives "1400 ms,
  // 3.5 times a bare page".
  const time = (ms) => `${ms.toFixed(0)} ms, ${(ms / bare).toFixed(1)} times a bare page`
  print('Loaded until the home tab is usable', kilobytes(middle(({ first }) => first.usable.bytes)), '250 KB')
  print('Time until then', time(middle(({ first }) => first.usable.time)), '4 times')
  print(
    'Loaded until all of it is there and fresh',
    kilobytes(middle(({ first }) => first.complete.bytes)),
    '250 KB',
  )
  print('Time until then', time(middle(({ first }) => first.complete.time)))
  print('Time until it is usable at the next start', time(middle(({ next }) => next.usable.time)))

  const { script, growth } = await changes(browser, options)
  print('Script time of a change between two built screens', `${script.toFixed(1)} ms`, '50 ms')
  // What runs often is compiled again and again, which takes memory too: the aim is for what the app itself keeps.
  print('Memory after 500 changes against 50', growth)
  print('The same without compiled code', (await changes(interpreting, options)).growth, 'within 10 %')
  const { list, doctor } = await benchBooking(browser, options)
  print('Script time until 300 doctors can be chosen from', `${median(list).toFixed(0)} ms`, '100 ms')
  print("Script time until a doctor's page can be used", `${median(doctor).toFixed(0)} ms`, '100 ms')
  await benchList(browser)
  print('Monitoring agent', kilobytes(gzip(readFileSync(join(OUT, 'monitor/monitor.js'))).length), '10 KB')
} finally {
  // Runs after a failed measurement too, so no browser or server is left behind.
  await Promise.all([browser.close(), interpreting.close()])
  await server.close()
}
