const DASHES = /[\u2014\uff0d]/g
/** A mobile number, else seven digits or more, perhaps behind an area code. */
const NUMBERS = /(?:13\d|147|15[0-35-9]|17[0-8]|18[0-35-9])\d{8}|(?:\d{3,4}\s*-\s*)?\d{7,14}/g

/** Makes the telephone numbers in the text of server markup callable, each where it stands first. */
export function withPhoneLinks(html?: string | null): string {
  const page = new DOMParser().parseFromString(html ?? '', 'text/html')
  const walker = page.createTreeWalker(page.body, NodeFilter.SHOW_TEXT)
  const texts: Text[] = []
  while (walker.nextNode()) texts.push(walker.currentNode as Text)

  const found: string[] = []
  for (const text of texts) {
    text.data = text.data.replace(DASHES, '-')
    if (text.parentElement?.closest('a')) continue
    let rest = text
    let start = 0
    for (const { 0: number, index } of text.data.matchAll(NUMBERS)) {
      const isKnown = found.some((earlier) => earlier.includes(number))
      found.push(number)
      if (isKnown || (number.length >= 12 && !number.includes('-'))) continue
      const link = page.createElement('a')
      link.setAttribute('href', `tel:${number.replace(/[\s-]/g, '')}`)
      link.textContent = number
      const place = rest.splitText(index - start)
      rest = place.splitText(number.length)
      start = index + number.length
      place.replaceWith(link)
    }
  }
  return page.body.innerHTML
}
