/// <reference types="vite/client" />

interface ImportMetaEnv {
  /** The settings of `.env`, where each is explained. */
  readonly [name: `HV_${string}`]: string | undefined
}

interface Window {
  /** The partner app of edition "03" puts this on the page that it opens. */
  myObject?: {
    login(): void
    goBack(): void
    /** Asks its user for the name and the ID number. */
    completeKBGH(message: string): void
  }
}

/** These are drawn within texts: as pictures, not as components. */
declare module '~icons/fluent-emoji-flat/*' {
  const drawing: string
  export default drawing
}

declare module 'virtual:screen-titles' {
  /** By the path of the template. */
  const titles: Partial<Record<string, string>>
  export default titles
}
