import { nextTick } from 'vue'
import { injector } from '@/screen_framework/injector'
import type { Router } from '@/screen_framework/router'
import '@/vumo_framework/VumoI18nService'
import { noteScreen } from './after_reload'
import { frameNotice } from './frame_notice'

/** The build for which the page was loaded anew: a stale copy must not have it do so for ever. */
const LOADED_FOR = 'loadedFor'
const PATIENCE = 10_000

const startScriptOf = (page: Document) =>
  page.getElementById('vite-legacy-entry')?.getAttribute('data-src') ?? null

let search: Promise<string | null> | null = null

/** The start script of a build that has taken this one's place on the server; null as well while nobody can say. */
export function findNewBuild() {
  search ??= askServer()
    .catch(() => null)
    .finally(() => (search = null))
  return search
}

async function askServer() {
  const own = startScriptOf(document)
  if (!own || !navigator.onLine || !location.protocol.startsWith('http')) return null
  const stop = new AbortController()
  const timer = setTimeout(() => stop.abort(), PATIENCE)
  try {
    // Some caches keep a page whatever the request says, but not under an address that they have never seen.
    const reply = await fetch(`${location.pathname}?t=${Date.now()}`, {
      cache: 'no-store',
      signal: stop.signal,
    })
    const there = startScriptOf(new DOMParser().parseFromString(await reply.text(), 'text/html'))
    return there === own ? null : there
  } finally {
    clearTimeout(timer)
  }
}

let isLeaving = false

/** Loads the page anew and goes on where the patient is. */
function loadAnew(router: Router) {
  isLeaving = true
  noteScreen(router)
  location.reload()
}

/** What is on its way out of sight, such as a form from which the terms are opened. */
function hasWritten({ entries, index }: Router) {
  const screen = document.querySelector(`[data-state="${entries[index - 1]?.state.root.name}"]`)
  const fields = screen?.querySelectorAll<HTMLInputElement>('input, textarea') ?? []
  return [...fields].some(({ type, value }) => value && !['checkbox', 'radio', 'search'].includes(type))
}

/** The same for a screen that has nothing to lose; false also when that has not helped before. */
export function loadAnewOnce(router: Router, build: string) {
  if (hasWritten(router)) return false
  if (sessionStorage.getItem(LOADED_FOR) === build) return false
  sessionStorage.setItem(LOADED_FOR, build)
  loadAnew(router)
  return true
}

/** For code within a screen: only the patient knows whether what they have typed may go. */
export async function offerNewBuild(router: Router) {
  const { shown } = router
  if (!(await findNewBuild())) return
  // A screen that did not come at all has had its turn by then.
  await nextTick()
  if (isLeaving || router.shown !== shown) return
  const text = injector
    .get('VumoI18nService')
    .get('commonText.newBuildTips', '应用已更新，重新加载后即可继续')
  frameNotice.value = { text, reload: () => loadAnew(router) }
}
