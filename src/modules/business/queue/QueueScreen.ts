import { Countdown } from '@/common/Countdown'
import { LoadedList, type OnReply } from '@/common/LoadedRecord'
import type { Owner, Question } from '@/common/owner'
import { serverNow } from '@/common/server_clock'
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
  readonly queues: LoadedList<ShownQueue>
  /** Why there are none. */
  emptyText = ''
  updatedAt = 0
  isPulled = false
  readonly untilNext = new Countdown()

  private readonly period: number
  private wasEntered = false
  private stopWatching = () => {}
  private calls: PatientCalls

  constructor(
    owner: Owner,
    message: VumoMessageService,
    listeners: VumoListenerRegister,
    ask: Ask,
    { period = PERIOD, question }: { period?: number; question?: Question<object> } = {},
  ) {
    super()
    this.period = period
    this.calls = new PatientCalls(message)
    this.queues = new LoadedList(
      owner,
      (onReply, onError) =>
        ask(
          (reply) => {
            const isTaken = onReply(reply)
            if (isTaken && reply.success) this.take(reply.data ?? [])
            return isTaken
          },
          onError,
          (why) => (this.emptyText = why),
        ),
      {
        question,
        onClear: () => {
          this.updatedAt = 0
          this.calls = new PatientCalls(message)
        },
      },
    )
    listeners.regist({ when: 'BEFORE_ENTER', direction: 'both', action: () => this.enter() })
    listeners.regist({ when: 'LEAVE', action: () => this.stop() })
    this.$onDestroy(() => this.stop())
  }

  /** They could not be asked for just now. */
  get isStale() {
    return !!this.queues.data?.length && ['refused', 'failed'].includes(this.queues.status.state)
  }

  refresh() {
    this.isPulled = false
    this.load()
  }

  private enter() {
    this.stop()
    this.stopWatching = whenShownAgain(() => this.load())
    // They have begun to load with their screen.
    if (this.wasEntered) this.load()
    else this.plan()
    this.wasEntered = true
  }
  private stop() {
    this.untilNext.stop()
    this.stopWatching()
  }

  private load() {
    this.plan()
    this.queues.load()
  }
  /** Soon for who is near, and as long as nobody knows: one answer that does not come must not cost a turn. */
  private plan(queues = this.queues.data) {
    const isNear =
      queues?.some(({ standing, ahead }) => standing !== 'passed' && (ahead ?? Infinity) <= NEAR) ?? true
    const seconds = isNear ? Math.min(this.period, PERIOD_NEAR) : this.period
    this.untilNext.start(seconds, () => this.load())
  }

  private take(rows: ShownQueue[]) {
    if (!this.$isShown) return
    this.updatedAt = serverNow()
    this.plan(rows)
    this.calls.look(rows)
  }
}
