import { readdirSync, readFileSync } from 'node:fs'
import { join, posix } from 'node:path'
import subsetFont from 'subset-font'
import type { Plugin } from 'vite'

const ICONS = 'vant/es/icon/index.css'

/** The style sheets of one control and of those it is made of. */
function stylesOf(name: string): string[] {
  const folder = name
    .replace(/^show(?=[A-Z])/, '')
    .replace(/\B[A-Z]/g, '-$&')
    .toLowerCase()
  const place = `vant/es/${folder}/style`
  try {
    const list = readFileSync(`node_modules/${place}/index.mjs`, 'utf8')
    const files = [...list.matchAll(/"(.*\.css)"/g)].map(([, path]) => posix.join(place, path))
    // The app fetches the icon font after its first screen.
    return files.filter((file) => file !== ICONS)
  } catch {
    return [] // A type, or a function without a look.
  }
}

/** `import { Cell, Field } from 'vant'` brings the styles of these controls along, and of no others. */
export function vantStyles(): Plugin {
  return {
    name: 'vant-styles',
    enforce: 'post',
    transform(code, id) {
      if (id.includes('/node_modules/')) return
      const names = [...code.matchAll(/import\s*\{([^}]*)\}\s*from\s*["']vant["']/g)]
        .flatMap(([, list]) => list.split(','))
        .map((part) => part.trim().split(/\s/)[0])
      if (!names.length) return
      const files = new Set(names.flatMap(stylesOf))
      return { code: [...files].map((file) => `import "${file}";`).join('') + code, map: null }
    },
  }
}

/** All words in quotes, and the beginnings of put-together ones, of the files that speak of icons. */
function quotedWords(folder: string) {
  const files = readdirSync(folder, { recursive: true, encoding: 'utf8' })
  const texts = files
    .filter((name) => /\.(ts|vue|mjs)$/.test(name))
    .map((name) => readFileSync(join(folder, name), 'utf8'))
  return texts
    .filter((text) => /icon/i.test(text))
    .flatMap((text) => [...text.matchAll(/(?<=["'`])[a-z][a-z\d-]*(?=["'`$])/g)].map(([word]) => word))
}

/** Leaves the icons in Vant's font that the app or a control may name: a quarter of them. */
export function vantIcons(): Plugin {
  return {
    name: 'vant-icons',
    apply: 'build',
    enforce: 'pre',
    async load(id) {
      if (!id.includes(ICONS)) return
      const words = new Set(['src', 'node_modules/vant/es'].flatMap(quotedWords))
      const begun = [...words].filter((word) => word.endsWith('-'))
      const signs: string[] = []
      const css = readFileSync(`node_modules/${ICONS}`, 'utf8')
      const rules = css.replace(/\.van-icon-([\w-]+):before\{content:"\\(\w+)"\}/g, (rule, name, code) => {
        if (!words.has(name) && !begun.some((start) => name.startsWith(start))) return ''
        signs.push(String.fromCodePoint(parseInt(code, 16)))
        return rule
      })
      const source = /src:url\([^,]*;base64,([^)]*)\)[^}]*/
      const [, font] = source.exec(rules)!
      const small = await subsetFont(Buffer.from(font, 'base64'), signs.join(''), { targetFormat: 'woff2' })
      return rules.replace(
        source,
        `src:url(data:font/woff2;base64,${small.toString('base64')}) format("woff2")`,
      )
    },
  }
}
