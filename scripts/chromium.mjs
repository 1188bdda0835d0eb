/*
 * Finds a browser for the tests and returns its path. A path in CHROMIUM is taken as it stands;
 * otherwise the folders of PATH are searched for known names. If that fails, root on Linux
 * installs Chromium and searches again, and whoever still has none gets an error with the hint.
 */
import { execFileSync } from 'node:child_process'
import { accessSync, constants } from 'node:fs'
import { delimiter, join } from 'node:path'

const NAMES = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable', 'chrome', 'msedge']
const HINT =
  'Browser tests need Chromium or Chrome: install it (Debian: apt-get install chromium) or name it in CHROMIUM.'

function find() {
  if (process.env.CHROMIUM) return process.env.CHROMIUM
  // Folders go before names: `msedge` in an earlier folder wins over `chromium` in a later one.
  for (const folder of (process.env.PATH ?? '').split(delimiter)) {
    for (const name of NAMES) {
      const path = join(folder, process.platform === 'win32' ? `${name}.exe` : name)
      try {
        accessSync(path, constants.X_OK)
        return path
      } catch {
        // Not here.
      }
    }
  }
}

/** The browser to test with; on a Debian machine where we may, it is installed first. */
export function chromium() {
  const found = find()
  if (found) return found
  if (process.platform === 'linux' && process.getuid?.() === 0) {
    const apt = (...args) =>
      execFileSync('apt-get', args, {
        stdio: 'ignore',
        env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' },
      })
    try {
      console.log('Installing Chromium for the browser tests …')
      apt('update')
      apt('install', '-y', 'chromium', 'fonts-noto-cjk')
    } catch {
      throw new Error(HINT)
    }
    const installed = find()
    if (installed) return installed
  }
  throw new Error(HINT)
}
