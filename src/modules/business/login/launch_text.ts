/** A launch text with its escapes decoded, except those of the signs that structure an address. */
export function decodeAddress(text: string): string
export function decodeAddress(text?: string): string | undefined
export function decodeAddress(text?: string) {
  try {
    return text && decodeURI(text)
  } catch {
    return text
  }
}
