import '../operations'
import { answer, reset } from './operations'

/** Lets the app's own code reach the demo hospital without a network; returns what undoes it. */
export function installDemo() {
  // What it remembers begins now: its queues and clocks go on with the time.
  reset()
  const outside = globalThis.fetch
  globalThis.fetch = async (input, init) => {
    const url = new URL(String(input), 'http://localhost/')
    if (url.protocol === 'data:') return outside(input, init)
    const form = init?.body instanceof FormData ? init.body : undefined
    const request = {
      method: init?.method ?? 'GET',
      path: url.pathname,
      query: url.search.slice(1),
      body: form ? '' : String(init?.body ?? ''),
      form,
    }
    const aborted = new Promise<never>((_, reject) =>
      init?.signal?.addEventListener('abort', () => reject(new DOMException('', 'AbortError'))),
    )
    const found = await Promise.race([answer(request), aborted])
    return found ? new Response(found.body, { status: found.status }) : new Response('', { status: 404 })
  }
  return () => {
    globalThis.fetch = outside
  }
}
