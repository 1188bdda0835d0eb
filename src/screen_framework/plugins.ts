type Ok = (result?: never) => void
type Fail = (error?: unknown) => void
/** A plugin's operation: callbacks first, then its arguments. */
export type PluginCall = (onSuccess: Ok, onFail: Fail, args?: unknown) => void

export interface Device {
  platform: 'Android' | 'iOS'
  model: string
  version: string
  uuid: string
}

/** What the shell tells the page, as events of the document. */
export const SHELL_EVENTS = {
  ready: 'shellready',
  resume: 'shellresume',
  back: 'shellback',
  menu: 'shellmenu',
} as const

/** The native shell's plugins as the page finds them; each may be missing and then never calls back. */
export interface Plugins {
  /** Stands in the page before the app's script; the other plugins follow with the ready event. */
  nativeShell?: boolean
  device?: Device
  splashscreen?: { hide(): void }
  /** The shell's own application object. */
  app?: { exitApp(): void }
  vumoApp?: { exitApp(): void }
  pubplugin?: { goHome(): void }
}

/** The shell puts its objects on the page: some globally, some on the navigator. */
export function plugins(): Plugins {
  const found = globalThis as unknown as Record<string, unknown>
  const onNavigator = (globalThis.navigator ?? {}) as unknown as Record<string, unknown>
  return new Proxy({} as Plugins, {
    get: (_, name: string) => found[name] ?? onNavigator[name],
    has: (_, name: string) => (found[name] ?? onNavigator[name]) !== undefined,
  })
}
