import type { Params, Router, View } from '@/screen_framework/router'
import type { Scope } from '@/screen_framework/scope'
import { VumoModule } from './VumoModule'

export const VUMO_LISTENER_WHEN_TYPES = {
  VIEW: {
    LOADED: 'LOADED',
    UNLOADED: 'UNLOADED',
    ENTER: 'ENTER',
    LEAVE: 'LEAVE',
    BEFORE_ENTER: 'BEFORE_ENTER',
    BEFORE_LEAVE: 'BEFORE_LEAVE',
    AFTER_ENTER: 'AFTER_ENTER',
    AFTER_LEAVE: 'AFTER_LEAVE',
  },
  DEVICE: { HARDWARE_BACK: 'HARDWARE_BACK' },
} as const

interface Records {
  LOADED: object
  UNLOADED: object
  /** `from`: the state that a back press would return to. */
  BEFORE_ENTER: { from: string | null }
  ENTER: { from: string | null }
  AFTER_ENTER: { from: string | null }
  LEAVE: { to: string | null }
  AFTER_LEAVE: { to: string | null }
  /** `record`: what the next state is to be opened with. */
  BEFORE_LEAVE: { to: string; record: Params; targetScope: Scope | null; stopAction: () => void }
  HARDWARE_BACK: { stopAction: () => void }
}
export type When = keyof Records

export interface ListenerRecord<W extends When = When> {
  /** The state that the handler belongs to; absent: every state that the screen is shown in. */
  focus?: string
  when: W
  /** Of the three enter events only; absent: every direction but "back". */
  direction?: 'both' | 'back' | 'forward'
  action: (record: Records[W]) => void
}

/** One handler per state and event. They belong to the view whose screen registered them. */
export class VumoListenerRegister {
  private once_: { record: ListenerRecord; view: View | null } | null = null

  constructor(private readonly router: Router) {}

  regist<W extends When>(record: ListenerRecord<W>) {
    this.router.owner?.handlers.set(`${record.focus ?? ''}!${record.when}`, record)
  }
  /** Takes the next back press while the present screen is shown, for a modal, picker or overlay on it. */
  once(record: ListenerRecord<'HARDWARE_BACK'>) {
    this.once_ = { record: record as ListenerRecord, view: this.router.shown }
  }
  uninstallOnce(_when: 'HARDWARE_BACK' = 'HARDWARE_BACK') {
    this.once_ = null
  }
  queryHandler<W extends When>(state: string, when: W, view = this.router.shown) {
    const own = view?.handlers.get(`${state}!${when}`) ?? view?.handlers.get(`!${when}`)
    return (own ?? null) as ListenerRecord<W> | null
  }
  queryOnceHandler(_when: 'HARDWARE_BACK' = 'HARDWARE_BACK') {
    const isHere = this.once_ && this.once_.view === this.router.shown
    return isHere ? (this.once_!.record as ListenerRecord<'HARDWARE_BACK'>) : null
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    VumoListenerRegister: VumoListenerRegister
    Router: Router
  }
}

VumoModule()
  .group('vumo.framework.base.support.listener')
  .type('service')
  .name('VumoListenerRegister')
  .params(['Router'])
  .action((router) => new VumoListenerRegister(router))
  .build()
