// Measures the production build on a slow phone and a slow line: a figure a line, with the aim beside it.
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { constants, gzipSync } from 'node:zlib'
import { chromium as driver } from '@playwright/test'
import { build, preview } from 'vite'
import { chromium } from './chromium.mjs'

const OUT = 'test-results/bench'
const PORT = Number(process.env.PORT ?? 5198)
const HOME = '[data-state="home->MAIN_TAB"] [id^="helvaran$home"]'
const gzip = (data) => gzipSync(data, { level: constants.Z_BEST_COMPRESSION })

/** Compresses as any web server does. */
const compressed = {
  name: 'compressed',
  configurePreviewServer({ middlewares }) {
    const files = new Map()
    middlewares.use((request, response, next) => {
      const path = new URL(request.url, 'http://localhost').pathname
      if (path === '/bare.html') return response.setHeader('Content-Type', 'text/html').end('<p id="bare">.</p>')
      const type = { js: 'text/javascript', css: 'text/css', svg: 'image/svg+xml', html: 'text/html' }
      const name = path === '/' ? '/index.html' : path
      const kind = type[name.split('.').pop()]
      if (kind && !files.has(name)) {
        try {
          files.set(name, gzip(readFileSync(join(OUT, name))))
        } catch {
          // Answered by someone else.
        }
      }
      const file = files.get(name)
      if (file) {
        response.setHeader('Content-Type', `${kind}; charset=utf-8`)
        response.setHeader('Content-Encoding', 'gzip')
        return response.end(file)
      }
      const end = response.end.bind(response)
      response.end = (body) => {
        if (!body) return end()
        response.setHeader('Content-Encoding', 'gzip')
        return end(gzip(body))
      }
      next()
    })
  },
}

const median = (values) => [...values].sort((a, b) => a - b)[Math.floor(values.length / 2)]
const print = (what, figure, aim) => console.log(`${what}: ${figure}${aim ? ` (aim: ${aim})` : ''}`)
const kilobytes = (bytes) => `${(bytes / 1000).toFixed(1)} KB`

async function slowPage(context, { line }) {
  const page = await context.newPage()
  const client = await context.newCDPSession(page)
  await client.send('Network.enable')
  if (line) {
    const throughput = 1_600_000 / 8
    const slow = { offline: false, latency: 150, downloadThroughput: throughput, uploadThroughput: throughput }
    await client.send('Network.emulateNetworkConditions', slow)
  }
  await client.send('Emulation.setCPUThrottlingRate', { rate: 4 })
  return { page, client }
}

async function firstLoad(browser, options, path, selector) {
  const context = await browser.newContext(options)
  const { page, client } = await slowPage(context, { line: true })
  let bytes = 0
  client.on('Network.loadingFinished', (event) => (bytes += event.encodedDataLength))
  const started = Date.now()
  await page.goto(path, { waitUntil: 'commit' })
  await page.waitForSelector(selector)
  const result = { time: Date.now() - started, bytes }
  await context.close()
  return result
}

async function changes(browser, options) {
  const context = await browser.newContext(options)
  const { page, client } = await slowPage(context, { line: false })
  await client.send('Performance.enable')
  const metric = async (name) =>
    (await client.send('Performance.getMetrics')).metrics.find((one) => one.name === name).value
  const heap = async () => {
    await client.send('HeapProfiler.collectGarbage')
    return metric('JSHeapUsedSize')
  }
  await page.goto('/')
  await page.waitForSelector(HOME)
  const screens = ['#/hospital_selector', '#/home->MAIN_TAB']
  const times = []
  let after50
  for (let i = 0; i < 500; i++) {
    const before = i < 54 && (await metric('ScriptDuration'))
    await page.evaluate((hash) => (location.hash = hash), screens[i % 2])
    await page.waitForTimeout(i < 54 ? 100 : 20)
    // The first changes build the screens.
    if (i >= 4 && i < 54) times.push(((await metric('ScriptDuration')) - before) * 1000)
    if (i === 49) after50 = await heap()
  }
  const after500 = await heap()
  await context.close()
  return { script: median(times), growth: after500 / after50 - 1 }
}

await build({ logLevel: 'error', build: { outDir: OUT, emptyOutDir: true } })
const server = await preview({
  logLevel: 'error',
  plugins: [compressed],
  build: { outDir: OUT },
  preview: { port: PORT },
})
const browser = await driver.launch({ executablePath: chromium() })
const base = { baseURL: `http://127.0.0.1:${PORT}`, viewport: { width: 375, height: 667 }, locale: 'zh-CN' }
try {
  // A person with a hospital, as almost everybody who opens the app.
  const context = await browser.newContext(base)
  const page = await context.newPage()
  await page.goto('/?wx_forward=home&hospitalID=2101#/')
  await page.waitForSelector(HOME)
  const options = { ...base, storageState: await context.storageState() }
  await context.close()

  const home = []
  const bare = []
  for (let round = 0; round < 3; round++) {
    bare.push(await firstLoad(browser, base, '/bare.html', '#bare'))
    home.push(await firstLoad(browser, options, '/', HOME))
  }
  const [homeTime, bareTime] = [home, bare].map((loads) => median(loads.map((load) => load.time)))
  print('Loaded until the home tab is usable', kilobytes(median(home.map((load) => load.bytes))), '250 KB')
  print('Time until then', `${homeTime} ms, ${(homeTime / bareTime).toFixed(1)} times a bare page`, '4 times')

  const { script, growth } = await changes(browser, options)
  print('Script time of a change between two built screens', `${script.toFixed(1)} ms`, '50 ms')
  print('Memory after 500 changes against 50', `${(growth * 100).toFixed(1)} %`, 'within 10 %')
  print('Monitoring agent', kilobytes(gzip(readFileSync(join(OUT, 'monitor/monitor.js'))).length), '10 KB')
} finally {
  await browser.close()
  await server.close()
}
