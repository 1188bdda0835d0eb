import { PageStore } from './page_store'

function find(name: 'localStorage' | 'sessionStorage') {
  try {
    return window[name] ?? undefined
  } catch {
    return undefined
  }
}

// Pages in a frame of another site may be refused their stores, and these may be full: the app works all the same.
for (const name of ['localStorage', 'sessionStorage'] as const)
  Object.defineProperty(window, name, { value: new PageStore(find(name)) })
