import { leaveScreen } from '@/common/navigation'
import type { UrlInfoParams } from '@/common/records'
import { injector, isRegistered } from '@/screen_framework/injector'
import type { Router, View } from '@/screen_framework/router'
import { Live } from '@/screen_framework/scope'
import type { FilterDef, FilterRequest } from '@/vumo_framework/FilterChainInvoker'
import { CACHE_CONSTANTS } from '../CACHE_CONSTANTS'
import type { CacheServiceBus } from '../CacheServiceBus'

/** Keeps a request while the user meets its precondition on another screen, then lets it go on. */
export abstract class Filter extends Live implements FilterDef {
  params?: FilterRequest
  isUnFinash = false
  token?: string
  /** Whether the other screen may end the request instead. */
  protected readonly isStoppable: boolean = false
  /** Place in the history of the screen that meets the precondition. */
  private place: number | null = null
  /** The screen on which a request waits that needs none of its own; null until the start has opened the first. */
  private waitsOn?: View | null

  constructor(
    protected readonly caches: CacheServiceBus,
    protected readonly router: Router,
  ) {
    super()
    router.onChangeDone(() => this.dropIfLeft())
  }

  abstract getShortname(): string
  abstract test(): boolean
  abstract doFilter(): void

  run(request: FilterRequest) {
    this.params = request
    this.isUnFinash = true
    this.place = null
    this.waitsOn = undefined
    const { index, name } = this.router
    this.doFilter()
    // Some need no screen: a login may go on unseen.
    if (this.router.index !== index || this.router.name !== name) this.place = this.router.index
    else this.waitsOn = this.router.shown
  }

  /** Nobody sees a screen for it, and it is still going to open what was asked for. */
  get isUnseen() {
    return this.isUnFinash && this.waitsOn !== undefined
  }

  /** Who leaves that screen without a result has given the request up: nothing later may take it up again. */
  private dropIfLeft() {
    if (!this.isUnFinash) return
    if (this.waitsOn !== undefined) return this.followUnseen()
    if (this.place === null) return
    const isLeft = this.router.index < this.place || this.router.address.includes('MAIN_TAB')
    // A login may lead by way of the home tab to what it was for.
    if (isLeft && !this.test()) this.giveUp()
  }

  /** Who opens another screen meanwhile has begun something else; a login may still need its own. */
  private followUnseen() {
    const { shown, name, index } = this.router
    this.waitsOn ??= shown
    if (this.waitsOn === shown) return
    this.waitsOn = undefined
    if (name === 'login') this.place = index
    else this.giveUp()
  }

  /** Nothing goes on any more. */
  giveUp() {
    this.place = null
    this.isUnFinash = false
  }

  /** What this screen was opened for has been chosen: it drops out of the history, and the request goes on. */
  protected goOn() {
    if (!this.isUnFinash || !this.test()) return leaveScreen()
    this.doFinashIfNeed({ onBefore: () => this.router.makeBehindCurrent() })
  }

  doFinashIfNeed({ onBefore }: Parameters<FilterDef['doFinashIfNeed']>[0] = {}) {
    if (!this.isUnFinash || !this.test()) return
    let isStopped = false
    onBefore?.({ stopAction: () => (isStopped = this.isStoppable) })
    this.token = this.params?.token
    this.isUnFinash = false
    if (!isStopped) this.params?.onFinash()
  }

  /** A patient or card that got lost with a reply, or is still on its way, is no missing one. */
  protected whenKnown(request: FilterRequest, ask: () => void) {
    const goOn = () => (this.test() ? request.onFinash() : ask())
    if (isRegistered('CustomPatientService')) injector.get('CustomPatientService').whenKnown(goOn)
    else goOn()
  }

  protected memory<T>(name: keyof typeof CACHE_CONSTANTS.MEMORY_CACHE) {
    return this.caches.getMemoryCache().get<T>(CACHE_CONSTANTS.MEMORY_CACHE[name])
  }
  /** Parameters of the address that opened the app. */
  protected get launch() {
    return this.memory<UrlInfoParams>('URL_INFO_HOSPITAL') ?? {}
  }
  /** Some launches open screens without a login and a patient; the server judges what they may see. */
  protected get needsNobody() {
    return this.launch.state === 'my_health_archive' || Number(this.memory('NO_LOGIN_AND_PATIENT')) === 1
  }
}
