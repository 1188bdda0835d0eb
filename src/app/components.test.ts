import { readdirSync, readFileSync } from 'node:fs'
import { posix } from 'node:path'
import { expect, it } from 'vitest'
import type { RouteTable } from '@/screen_framework/states'
import { RouterConfig } from './RouterConfig'
import { screens } from './screens'

// A component exists only if a file that was loaded imports it, which no compiler sees: whoever injects one that is
// not there keeps the patient at "加载中…".

const IMPORT = /^(?:import|export)\s+(type\s)?(?:([^'"=()]*?)\s*from\s+)?'([^']+)'/gm
const GLOB = /import\.meta\.glob(?:<\w+>)?\('\/([^'*]+)', \{ eager: true/g
const LATE = /\blate(?:ForUser)?\(\s*'(\w+)',\s*\(\) => import\('([^']+)'\)/g
/** Whoever asks like this also lives without it. */
const UNSURE = /\b(?:late|lateForUser|isRegistered|rounter)\(\s*'(\w+)'/g

const sources = new Map(
  readdirSync('src', { recursive: true, encoding: 'utf8' })
    .map((name) => 'src/' + name.replaceAll('\\', '/'))
    .filter((file) => /\.(ts|vue)$/.test(file) && !/\.(test|d)\.ts$|\/testing\w*\.ts$/.test(file))
    .map((file) => [file, readFileSync(file, 'utf8')]),
)

function resolve(from: string, path: string) {
  const place = path.startsWith('@/') ? 'src/' + path.slice(2) : posix.join(posix.dirname(from), path)
  return [place, `${place}.ts`].find((file) => sources.has(file))
}

/** The compiler drops what a template's script imports by name and uses as a type only. */
function isDropped(names: string, code: string) {
  const values = names.match(/(?<!type )\b\w+(?=\s*[,}])/g) ?? []
  return !values.some((name) => new RegExp(`(?<![:<|&]\\s*|typeof )\\b${name}\\b`).test(code))
}

function importsOf(file: string) {
  const code = sources.get(file)!
  const rest = code.replace(IMPORT, '')
  const files = [...code.matchAll(IMPORT)]
    .filter(
      ([, type, names = '']) =>
        !type && !(names[0] === '{' && file.endsWith('.vue') && isDropped(names, rest)),
    )
    .map(([, , , path]) => resolve(file, path))
  return [...files, ...[...code.matchAll(GLOB)].map(([, path]) => path)].filter((one) => one !== undefined)
}
const imports = new Map([...sources.keys()].map((file) => [file, importsOf(file)]))

/** A file and all that comes with it. */
function loadedWith(file: string, known = new Set<string>()) {
  const loaded = new Set([file])
  for (const one of loaded) for (const next of imports.get(one) ?? []) if (!known.has(next)) loaded.add(next)
  return loaded
}
const atStart = loadedWith('src/main.ts')

/** Where each name of a kind is given, as in `.name('LoginService')`. */
function placesOf(kind: 'name' | 'group') {
  const places = new Map<string, string[]>()
  for (const [file, code] of sources)
    if (code.includes('VumoModule()'))
      for (const [, name] of code.matchAll(new RegExp(`\\.${kind}\\('([^']+)'\\)`, 'g')))
        places.set(name, [...(places.get(name) ?? []), file])
  return places
}
const components = placesOf('name')

it('each component and each group is registered once', () => {
  const several = [...components, ...placesOf('group')].filter(([, files]) => files.length > 1)
  expect(several.map(([name, files]) => `${name}: ${files.join(', ')}`)).toEqual([])
})

it('each file imports what it injects or gets by name', () => {
  const missing = new Set<string>()
  const need = (file: string, name: string, loaded: Set<string>) => {
    const [home] = components.get(name) ?? []
    if (home && !atStart.has(home) && !loaded.has(home))
      missing.add(`${file} uses ${name}: import '${home.replace(/^src/, '@').replace(/\.ts$/, '')}'`)
  }
  for (const [file, code] of sources) {
    const unsure = new Set([...code.matchAll(UNSURE)].map(([, name]) => name))
    const loaded = loadedWith(file, atStart)
    for (const [, name] of code.matchAll(/(?<!controller: |Injectables\[)'(\w+)'/g))
      if (!unsure.has(name) && !file.startsWith('src/app/routes/')) need(file, name, loaded)
    for (const [, name, path] of code.matchAll(LATE)) {
      const late = resolve(file, path)!
      need(late, name, loadedWith(late, atStart))
    }
  }
  expect([...missing]).toEqual([])
})

it('each state finds its screen', () => {
  const found = [...Object.keys(screens.controllers).map((path) => path.slice(1)), ...atStart]
  const lost = new RouterConfig()
    .getTables()
    .flatMap((table: RouteTable) => Object.values(table).flatMap(({ views }) => Object.values(views)))
    .filter(
      ({ templateUrl, controller }) =>
        !sources.has(`src/${templateUrl}.vue`) ||
        (controller &&
          !found.some(
            (file) =>
              posix.basename(file) === `${controller}.ts` && components.get(controller)?.includes(file),
          )),
    )
  expect(lost).toEqual([])
})
