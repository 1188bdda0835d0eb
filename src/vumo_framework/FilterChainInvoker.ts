import type { ChangeEvent } from '@/screen_framework/router'
import { VumoLogger } from './VumoLogger'
import { VumoModule } from './VumoModule'

/** What a filter serves: the change it stopped, who asked, and how to go on. */
export interface FilterRequest {
  token: string
  event?: ChangeEvent
  onFinash: () => void
}

interface ChainRequest extends FilterRequest {
  id: string
  onCancel?: () => void
}

/** A precondition, such as a chosen hospital, with the way to meet it. */
export interface FilterDef {
  params?: FilterRequest
  /** Waits for the screen that meets the precondition. */
  isUnFinash: boolean
  token?: string
  getShortname(): string
  test(): boolean
  run(request: FilterRequest): void
  doFilter(): void
  doFinashIfNeed(options?: { onBefore?: (control: { stopAction: () => void }) => void }): void
}

export type FilterChains = Record<string, { chain: FilterDef[] }>

/** Leads the user through the preconditions that fail, then goes on with what was wanted. */
export class FilterChainInvoker {
  private readonly def: FilterChains

  constructor(register: { getChains(): FilterChains }) {
    this.def = register.getChains()
  }

  isPass({ id }: { id: string }) {
    return this.def[id]?.chain.every((filter) => filter.test()) ?? true
  }

  invokeChain(request: ChainRequest) {
    const chain = this.def[request.id]?.chain
    if (!chain) return VumoLogger.error(`FilterChainInvoker: ${request.id}`)
    request.event?.preventDefault()
    this.doAction(
      chain.filter((filter) => !filter.test()),
      0,
      request,
    )
  }

  /** Each chain goes on with its own request; a filter that has come to pass meanwhile is skipped. */
  private doAction(queue: FilterDef[], index: number, { event, token, onFinash }: FilterRequest) {
    const next = queue.findIndex((filter, at) => at >= index && !filter.test())
    if (next < 0) return onFinash()
    queue[next].run({
      event,
      token,
      onFinash: () => this.doAction(queue, next + 1, { event, token, onFinash }),
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    FilterChainInvoker: FilterChainInvoker
    FilterChainRegister: { getChains(): FilterChains }
  }
}

VumoModule()
  .group('vumo.framework.base.support.filter')
  .type('service')
  .name('FilterChainInvoker')
  .params(['FilterChainRegister'])
  .action((register) => new FilterChainInvoker(register))
  .build()
