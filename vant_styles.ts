import { readFileSync } from 'node:fs'
import { posix } from 'node:path'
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
