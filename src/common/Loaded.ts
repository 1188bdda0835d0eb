import { injector } from '@/screen_framework/injector'
import { Live } from '@/screen_framework/scope'
import { type Asked, followOwner, type Owner } from './owner'
import { isAskedAfresh } from './requests'

/** What `ScreenState` shows. */
export interface Status {
  state: 'loading' | 'ready' | 'empty' | 'refused' | 'failed'
  text?: string
  retry?: () => void
}

export interface LoadedOptions {
  /** What it is asked with: what is on show never answers another question. */
  question?: Asked
  /** What the screen has made of it goes with it. */
  onClear?: () => void
}

/** Something from the server that knows whose it is: it is emptied when it becomes another one's, and loaded anew. */
export abstract class Loaded extends Live {
  status: Status = { state: 'loading' }
  protected request = 0
  private asked = ''
  private isOutdated = false
  private hasJustAsked = false

  constructor(
    owner: Owner,
    private readonly options: LoadedOptions,
  ) {
    super()
    const { question } = options
    question?.forgetOthers()
    followOwner(owner, {
      forget: () => {
        question?.forgetOthers()
        if (!this.request) return
        this.isOutdated = true
        this.clear()
      },
      load: () => {
        // The screen itself may have asked once more by then.
        if (!this.isOutdated) return
        this.load()
        this.hasJustAsked = true
        setTimeout(() => (this.hasJustAsked = false))
      },
    })
  }

  /** Asks, also once more; what is there stays until the answer. The newest request counts. */
  abstract load(): void
  protected abstract readonly isEmpty: boolean
  protected abstract empty(): void

  /** Nothing of it may be seen any more, nor what is still on its way; the next `load` fills it again. */
  clear() {
    this.request++
    this.hasJustAsked = false
    this.empty()
    this.status = { state: 'loading' }
    this.options.onClear?.()
  }

  /** Asks for something else: what is there does not answer that. */
  loadOther() {
    this.clear()
    this.load()
  }

  /** It was asked for just now, as its owner has changed: the screen that is entered need not do so once more. */
  protected get isAsked() {
    return this.hasJustAsked && this.asked === JSON.stringify(this.options.question?.fields)
  }

  /** A new request: the answer tells whether it is still the newest. */
  protected begin() {
    const { question } = this.options
    question?.forgetOthers()
    const asked = JSON.stringify(question?.fields)
    if (this.request && asked !== this.asked) this.clear()
    this.asked = asked
    this.isOutdated = false
    const request = ++this.request
    return () => request === this.request
  }

  /** What stays in sight would hide that nothing newer has come. */
  protected teller() {
    const isInSight = !this.isEmpty
    const isWanted = isAskedAfresh()
    return ({ state, text }: Status) => {
      if (!isInSight) return
      const message = injector.get('VumoMessageService')
      if (state === 'refused' && isWanted) message.refused({ message: text })
      if (state === 'failed')
        message.broadcast({
          content: injector
            .get('VumoI18nService')
            .get('commonText.httpErrTips', '加载失败，似乎网络出问题了！'),
          duration: 2000,
        })
    }
  }
}
