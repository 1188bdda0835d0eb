import { unknown } from './operations'

/** Pages that show what the demo hospital got or knows; /demo lists them. */
const pages = new Map<string, { title: string; render: () => string }>()

/** Adds a page under /demo; `render` gives its markup at each visit (`escapeHtml` whatever came from outside). */
export function page(path: string, render: () => string, title = path) {
  pages.set(path, { title, render })
}

const escapes: Record<string, string> = {
  '&': '&amp;',
  '<': '&lt;',
  '>': '&gt;',
  '"': '&quot;',
  "'": '&#39;',
}
export const escapeHtml = (value: unknown) => String(value ?? '').replace(/[&<>"']/g, (sign) => escapes[sign])

const list = (rows: string[]) => `<ul>${rows.map((row) => `<li>${row}</li>`).join('')}</ul>`

/** Pages below another one are reached from there. */
const index = () =>
  list(
    [...pages]
      .filter(([path]) => /^\/demo\/[^/]+$/.test(path))
      .map(([path, { title }]) => `<a href="${path}">${escapeHtml(title)}</a>`),
  ) +
  (unknown.size
    ? `<h2>应用请求过、演示医院还没有的操作</h2>${list([...unknown].sort().map((key) => `<code>${escapeHtml(key)}</code>`))}`
    : '')

const style = `body { font: 16px/1.5 system-ui, sans-serif; max-width: 960px; margin: 0 auto; padding: 16px }
  table { border-collapse: collapse } th, td { border: 1px solid #ccc; padding: 4px 8px; text-align: left }
  pre { white-space: pre-wrap; overflow-wrap: anywhere; margin: 0 }`

/** The whole page for an address, or null when there is none. */
export function renderPage(path: string) {
  const found = path === '/demo' ? { title: '演示医院', render: index } : pages.get(path)
  if (!found) return null
  const title = escapeHtml(found.title)
  return `<!doctype html><html lang="zh-CN"><head><meta charset="utf-8"><title>${title}</title>
<meta name="viewport" content="width=device-width, initial-scale=1"><style>${style}</style></head>
<body><h1>${title}</h1>${found.render()}</body></html>`
}
