import { readdirSync, readFileSync } from 'node:fs'
import { dirname, resolve } from 'node:path'
import { fileURLToPath } from 'node:url'
import type { Plugin } from 'vite'

const NAME = 'virtual:screen-titles'
const folder = fileURLToPath(new URL('src/', import.meta.url))

/** What the top of a screen says by itself; one that depends on the screen's record has no title yet. */
function titleIn(file: string): string | undefined {
  const source = readFileSync(file, 'utf8')
  const template = source.slice(source.indexOf('<template>') + 10)
  const [, title] = /<[A-Z]\w*(?:Page|Header|Screen|Frame)\b[^>]*?\s:?title="([^"]*)"/.exec(template) ?? []
  if (title !== undefined) {
    const texts = title.match(/[^']*[\u4e00-\u9fff][^']*/g) ?? []
    return texts.length === 1 ? texts[0] : undefined
  }
  // Several screens may share all they show.
  const [, shared] = /^\s*<([A-Z]\w*)/.exec(template) ?? []
  const [, path] = new RegExp(`import ${shared} from '(\\.[^']*\\.vue)'`).exec(source) ?? []
  return path && titleIn(resolve(dirname(file), path))
}

/** The title of each screen, by its template's path: it is to be read while the screen's code is on its way. */
export function screenTitles(): Plugin {
  return {
    name: 'screen-titles',
    resolveId: (name) => (name === NAME ? `\0${NAME}` : undefined),
    load(id) {
      if (id !== `\0${NAME}`) return
      const files = readdirSync(`${folder}modules`, { recursive: true, encoding: 'utf8' })
      const titles = files
        .map((file) => `modules/${file.replace(/\\/g, '/')}`)
        .filter((file) => /\/[a-z]\w*\.vue$/.test(file))
        .map((file) => [file.slice(0, -4), titleIn(folder + file)])
      return `export default ${JSON.stringify(Object.fromEntries(titles))}`
    },
  }
}
