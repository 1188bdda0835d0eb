/// <reference types="vite/client" />

interface ImportMetaEnv {
  /** The settings of `.env`, where each is explained. */
  readonly [name: `HV_${string}`]: string | undefined
}
