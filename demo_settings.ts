/*
 * Warns during a Vite build about settings whose value still equals the one in the root's .env
 * file, except those listed in USUAL. It logs and lets the build go on.
 */
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { parseEnv } from 'node:util'
import type { Plugin } from 'vite'

/** Right for any build that wants nothing else. */
const USUAL = [
  'HV_MODE',
  'HV_EDITION',
  'HV_EDITION_54_CITY',
  'HV_PUBLIC_SERVICE_TYPE',
  'HV_HEALTH_CARD_SERVICE_TYPES',
  'HV_REGION_SOURCE_12',
  'HV_REGION_SERVICE_020073',
  'HV_RSA_EXPONENT',
  'HV_COORDINATES',
  'HV_MAP_SERVICE_COORDINATES',
  'HV_MAP_TILES_COORDINATES',
]

/** A build names the settings that nobody has made their own. */
export const demoSettings = (): Plugin => ({
  name: 'demo-settings',
  apply: 'build',
  configResolved({ env, root, logger }) {
    const demo = Object.entries(parseEnv(readFileSync(join(root, '.env'), 'utf8')))
    const same = demo.filter(([name, value]) => {
      // parseEnv leaves references as written, so they are filled in before comparing:
      // ${NAME:-abc} becomes the value of NAME, or abc if that is unset or empty.
      const filled = value?.replace(/\$\{(\w+):-(\w*)\}/g, (_, key, usual) => process.env[key] || usual)
      return filled && filled === env[name] && !USUAL.includes(name)
    })
    if (!same.length) return
    const names = same.map(([name]) => name).join(', ')
    logger.warn(`These settings are still the demo hospital's (see .env): ${names}`)
  },
})
