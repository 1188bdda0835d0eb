import { toJson } from './privacy'

const HttpConfig = { timeout: 3000 }

/** Settles only when the request succeeded: nothing waits for the others, and nothing is sent twice. */
function request(url: string, init: RequestInit) {
  return new Promise<string>((resolve) => {
    const abort = new AbortController()
    const timer = setTimeout(() => abort.abort(), HttpConfig.timeout)
    const send = async () => {
      const response = await fetch(url, {
        ...init,
        credentials: 'include',
        headers: { 'Content-Type': 'application/json' },
        signal: abort.signal,
      })
      const text = await response.text()
      if (response.status === 200) resolve(text)
    }
    const end = () => clearTimeout(timer)
    send().then(end, end)
  })
}

export const getRequest = (url: string) => request(url, {})

/** Posts a record without its secrets; `keepalive` lets the request outlive the page. */
export const postRequest = (url: string, record: object, keepalive = false) =>
  request(url, { method: 'POST', body: toJson(record), keepalive })
