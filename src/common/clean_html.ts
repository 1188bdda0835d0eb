import DOMPurify from 'dompurify'

const TAGS =
  `a b strong i em u s del small big sub sup br hr p div span font center blockquote pre section article
  h1 h2 h3 h4 h5 h6 ul ol li dl dt dd table caption thead tbody tfoot tr td th img figure figcaption button`.split(
    /\s+/,
  )
const STYLES = ['color', 'text-align', 'text-decoration', 'font-weight', 'font-style']
/** A tap that calls operations of the screen: their names, perhaps with plain values. */
const CALL = /\s*([\w$]+)\s*\(((?:'[^']*'|"[^"]*"|[^'"()])*)\)\s*(?:;\s*|$)/y
const VALUES = /'([^']*)'|"([^"]*)"|[-\w.]+/g

/** The calls one after the other, each its name and its values; null when there is anything else. */
function callsIn(code: string) {
  const calls: string[][] = []
  for (CALL.lastIndex = 0; CALL.lastIndex < code.length;) {
    const [, name, values] = CALL.exec(code) ?? []
    if (!name) return null
    calls.push([
      name,
      ...[...values.matchAll(VALUES)].map(([text, single, double]) => single ?? double ?? text),
    ])
  }
  return calls.length ? calls : null
}

const purify = DOMPurify(window)

purify.addHook('uponSanitizeElement', (node) => {
  if (!(node instanceof Element)) return
  // Named after the tap in whatever dialect the server writes it.
  const tap = [...node.attributes].find(({ name }) => /(click|tap)$/.test(name))
  const calls = callsIn(tap?.value ?? '')
  if (calls) node.setAttribute('data-calls', JSON.stringify(calls))
})

purify.addHook('afterSanitizeAttributes', (node) => {
  const { style, dataset } = node as HTMLElement
  const kept = STYLES.map((name) => [name, style?.getPropertyValue(name)]).filter(([, value]) => value)
  const isHidden = style?.display === 'none'
  node.removeAttribute('style')
  for (const [name, value] of kept) style.setProperty(name!, value!)
  if (isHidden) node.setAttribute('hidden', '')

  if (node.tagName === 'IMG' && !/^(https?:|data:image\/)/i.test(node.getAttribute('src') ?? ''))
    node.remove()
  if (node.tagName === 'A' && !/^(https?|ftp|mailto|sms|tel):/i.test(node.getAttribute('href') ?? ''))
    node.removeAttribute('href')
  if (node.tagName === 'BUTTON') node.setAttribute('type', 'button')
  if (dataset?.calls) {
    node.removeAttribute('href')
    node.setAttribute('role', 'button')
    node.setAttribute('tabindex', '0')
  }
})

/** Keeps plain formatting, pictures and links; nothing in the result runs by itself. */
export const cleanHtml = (html: string): string =>
  purify.sanitize(html, {
    ALLOWED_TAGS: TAGS,
    ALLOWED_ATTR: [
      ...['href', 'src', 'alt', 'color', 'align', 'colspan', 'rowspan', 'style', 'hidden'],
      ...['data-calls', 'role', 'tabindex'],
    ],
    ALLOW_DATA_ATTR: false,
    ALLOW_ARIA_ATTR: false,
  })
