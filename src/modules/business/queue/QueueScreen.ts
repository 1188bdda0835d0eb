import { Countdown } from '@/common/Countdown'
import type { Current } from '@/common/Current'
import { LoadedRecord, type OnReply } from '@/common/LoadedRecord'
import { whenShownAgain } from '@/common/shown_again'
import { Scope } from '@/screen_framework/scope'
import type { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import type { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { PatientCalls } from './call_patient'
import type { ShownQueue } from './queue_rows'

type Ask = (onReply: OnReply<ShownQueue[]>, onError: () => void, onEmpty: (why: string) => void) => void

/** Seconds until the queues are asked for again. */
const PERIOD = 300
/** From so few people on, the next look must not come too late. */
const NEAR = 5
const PERIOD_NEAR = 60

/** Queues that keep themselves up to date while their screen is shown; what was known last stays with its time. */
export abstract class QueueScreen extends Scope {
  queues: LoadedRecord<ShownQueue[]> | null = null
  /** Why there are none. */
  emptyText = ''
  updatedAt = 0
  isPulled = false
  readonly untilNext = new Countdown()

  private isSame = () => false
  private stopWatching = () => {}
  private calls: PatientCalls

  constructor(
    protected readonly current: Current,
    protected readonly message: VumoMessageService,
    listeners: VumoListenerRegister,
    private readonly ask: Ask,
    private readonly period = PERIOD,
  ) {
    super()
    this.calls = new PatientCalls(message)
    listeners.regist({ when: 'BEFORE_ENTER', direction: 'both', action: () => this.enter() })
    listeners.regist({ when: 'LEAVE', action: () => this.stop() })
    this.$onDestroy(() => this.stop())
  }

  /** They could not be asked for just now. */
  get isStale() {
    return !!this.queues?.data?.length && ['refused', 'failed'].includes(this.queues.status.state)
  }

  refresh() {
    this.isPulled = false
    this.load()
  }

  /** Queues of something else: those that were shown are gone. */
  protected startAfresh() {
    this.isSame = this.current.mark('user', 'hospital', 'patient')
    this.calls = new PatientCalls(this.message)
    this.updatedAt = 0
    const { isSame } = this
    this.queues = new LoadedRecord('todo', (onReply, onError) => {
      this.ask(
        (reply) => {
          if (onReply(reply) && reply.success && isSame()) this.take(reply.data ?? [])
        },
        onError,
        (why) => (this.emptyText = why),
      )
    })
    this.plan()
  }

  private enter() {
    this.stop()
    this.stopWatching = whenShownAgain(() => this.load())
    this.load()
  }
  private stop() {
    this.untilNext.stop()
    this.stopWatching()
  }

  private load() {
    if (!this.queues || !this.isSame()) return this.startAfresh()
    this.plan()
    this.queues.load()
  }
  /** Soon for who is near, and as long as nobody knows: one answer that does not come must not cost a turn. */
  private plan() {
    const isNear =
      this.queues?.data?.some(
        ({ standing, ahead }) => standing !== 'passed' && (ahead ?? Infinity) <= NEAR,
      ) ?? true
    const seconds = isNear ? Math.min(this.period, PERIOD_NEAR) : this.period
    this.untilNext.start(seconds, () => this.load())
  }

  private take(rows: ShownQueue[]) {
    if (!this.$isShown) return
    this.updatedAt = Date.now()
    this.plan()
    this.calls.look(rows)
  }
}
