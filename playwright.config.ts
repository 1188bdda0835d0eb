import { defineConfig } from '@playwright/test'

const port = process.env.E2E_PORT ?? '5199'

export default defineConfig({
  testDir: 'e2e',
  testMatch: '**/*.test.ts',
  outputDir: 'test-results/browser',
  reporter: 'list',
  // The demo hospital remembers what the tests do: each file uses people of its own.
  fullyParallel: false,
  workers: '75%',
  // Only what is broken takes so long, however busy the machine.
  timeout: 300_000,
  expect: { timeout: 60_000 },
  use: {
    baseURL: `http://127.0.0.1:${port}`,
    viewport: { width: 375, height: 667 },
    hasTouch: true,
    locale: 'zh-CN',
    timezoneId: 'Asia/Shanghai',
    launchOptions: { executablePath: process.env.CHROMIUM ?? '/usr/bin/chromium' },
    screenshot: 'only-on-failure',
  },
  webServer: {
    command: `npx vite preview --bypass-lock --outDir test-results/app --port ${port} --logLevel warn`,
    port: Number(port),
    // The demo hospital names its partners' pages in full, and its days are those of the browser.
    env: { PORT: port, TZ: 'Asia/Shanghai', DEMO_SHAPE: process.env.DEMO_SHAPE ?? 'each' },
  },
})
