import { getCurrentScope, ref, watch } from 'vue'
import { injector } from '@/screen_framework/injector'
import { Live, screenNow } from '@/screen_framework/scope'
import type { Aspect } from './Current'
import './Current'

/** Whose something is: by which changes it becomes somebody else's. */
const OWNERS = {
  /** Of the account's patient at the current hospital: bills, stays, cards, reports. */
  person: ['user', 'hospital', 'patient'],
  /** Of the account's patient, at a hospital that the question names, or at all of them. */
  patient: ['user', 'patient'],
  /** Of the account, whichever patient or hospital is current: addresses, what a doctor sees. */
  account: ['user'],
  hospital: ['hospital'],
  everybody: [],
  /**
   * Of the record that the screen was opened with: an order to pay, another patient's booking, a survey, a notice. It
   * stays when somebody else becomes current; whether it may still be seen is for `OwnPage`.
   */
  opened: [],
} satisfies Record<string, Aspect[]>
export type Owner = keyof typeof OWNERS

/** Tells later whether it is still theirs. */
const markOf = (owner: Owner) => {
  const aspects = OWNERS[owner]
  return aspects.length ? injector.get('Current').mark(...aspects) : () => true
}

/**
 * `forget` runs in the very moment in which something becomes another one's, also while its screen is kept behind
 * another one; `load` follows once that is on show.
 */
export function followOwner(owner: Owner, { forget, load }: { forget: () => void; load?: () => void }) {
  const aspects = OWNERS[owner]
  if (!aspects.length) return
  const current = injector.get('Current')
  const screen = screenNow()
  const isOutdated = ref(false)
  const stops = [
    watch(
      () => current.idsOf(aspects),
      () => {
        isOutdated.value = true
        forget()
      },
      { flush: 'sync' },
    ),
    watch(
      () => isOutdated.value && screen.isShown(),
      (isDue) => {
        if (!isDue) return
        isOutdated.value = false
        load?.()
      },
    ),
  ]
  // What a screen makes after it was built ends with it too.
  if (!getCurrentScope()) screen.onEnd(() => stops.forEach((stop) => stop()))
}

/** What a record is asked with. */
export interface Asked {
  readonly fields: object
  /** Keeps nothing that is about somebody else by now. */
  forgetOthers(): void
}

/**
 * Numbers and cards to ask with, typed, picked or handed over. They know whose they are, also on the way from screen
 * to screen: a record that is asked with them empties them when they are about somebody before.
 */
export class Question<T extends object> extends Live implements Asked {
  fields: Partial<T>
  private isOwn: () => boolean

  constructor(
    fields: Partial<T> = {},
    private readonly owner: Owner = 'person',
  ) {
    super()
    this.fields = fields
    this.isOwn = markOf(owner)
  }

  forgetOthers() {
    if (this.isOwn()) return
    this.isOwn = markOf(this.owner)
    this.fields = {}
  }
}

const WHOSE = Symbol('whose')

/** For `OwnPage`: whether the record that a screen was opened with is still theirs, also where that is built again. */
export function openedFor(owner: Owner, opened: object): () => boolean {
  const record: { [WHOSE]?: () => boolean } = opened
  return (record[WHOSE] ??= markOf(owner))
}

/**
 * The record that a screen was opened with as its question: it says whose the named fields are. They go when that
 * is somebody before, also where the screen is built again.
 */
export function openedQuestion<T extends object>(
  opened: T,
  names: (keyof T)[],
  owner: Owner = 'person',
): Asked {
  const record: T & { [WHOSE]?: () => boolean } = opened
  record[WHOSE] ??= markOf(owner)
  return {
    fields: record,
    forgetOthers() {
      if (record[WHOSE]?.()) return
      record[WHOSE] = markOf(owner)
      for (const name of names) delete record[name]
    },
  }
}
