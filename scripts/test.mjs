// Runs everything that must hold: types, lint, unit tests, then the browser tests on a production build.
import { spawn } from 'node:child_process'
import { chromium } from './chromium.mjs'

const E2E_PORT = process.env.E2E_PORT ?? '5199'
const CACHE = 'node_modules/.cache'

function run(name, command, env = {}) {
  return new Promise((resolve) => {
    const started = Date.now()
    const child = spawn('npx', ['--no-install', ...command.split(' ')], {
      env: { ...process.env, FORCE_COLOR: '0', ...env },
      shell: process.platform === 'win32',
    })
    let output = ''
    child.stdout.on('data', (text) => (output += text))
    child.stderr.on('data', (text) => (output += text))
    child.on('close', (code) => {
      const seconds = ((Date.now() - started) / 1000).toFixed(0)
      console.log(`\n=== ${name}: ${code ? 'FAILED' : 'ok'} (${seconds} s)\n${output.trim()}`)
      resolve(code === 0)
    })
  })
}

const results = await Promise.all([
  // Both remember what they have seen: only what changed is looked at again.
  run('types', `vue-tsc --noEmit --incremental --tsBuildInfoFile ${CACHE}/types`),
  run('lint', `eslint . --max-warnings 0 --cache --cache-strategy content --cache-location ${CACHE}/lint`),
  run('unit tests', 'vitest run'),
  run('build', 'vite build --outDir test-results/app --emptyOutDir --logLevel warn', {
    // The same build is opened from a server and from files, so it names its server in full.
    HV_SERVER_URL: `http://127.0.0.1:${E2E_PORT}/APP/`,
    HV_THIRD_SERVER_URL: `http://127.0.0.1:${E2E_PORT}/hv_sufferers_circle/`,
    PORT: E2E_PORT,
    DEMO_MESSAGING: '1',
  }),
])
if (results.every(Boolean)) {
  try {
    results.push(await run('browser tests', 'playwright test', { CHROMIUM: chromium(), E2E_PORT }))
  } catch (error) {
    console.log(error.message)
    results.push(false)
  }
}
process.exit(results.every(Boolean) ? 0 : 1)
