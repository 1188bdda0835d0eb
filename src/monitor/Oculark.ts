/*
 * Turns errors into reports and posts them to the monitoring back end. Errors arrive through
 * `handleError`, as a text through `customError`, or from the window's `error` event, which is
 * listened to only once `config` has run. The three ways pass the same gate, the `active` switch
 * and `isRepeat`, and meet in `report`, which notes the error at once and leaves the posting to a
 * timer. `postError` then adds what the configuration asks for, such as recent console lines and
 * stored values.
 */
import { getPhoneNumber, getStorage, getWindowParam } from './Common'
import { Config, isOn, textOf, textsOf, type ConfigParams } from './Config'
import { getEnvironment } from './Env'
import { postRequest } from './Http'
import { safely } from './safely'

const FAILURE = '前端异常监控系统出错:'

/** What an error tells of itself; browsers name its place differently. */
interface ErrorDetails extends Partial<Error> {
  lineNumber?: number
  line?: number
  columnNumber?: number
  column?: number
  fileName?: string
  sourceURL?: string
}

interface ConsoleLine {
  type: 'console'
  level: 'warn' | 'log' | 'info'
  message: string
}

/** Reports errors to the monitoring back end, at most one report for the same message in 3 s. */
export class Oculark {
  private historyErrMsg: { msg: unknown; date: number } = { msg: '', date: Date.now() }
  private readonly historyInterval = 3000
  /**
   * On until `config` decides, so `handleError` and `customError` work before the configuration is
   * there; a report posted by then carries no environment.
   */
  private active = true
  private console = false
  private storageKey: string[] = []
  private windowKey: string[] = []
  private phoneKey = ''
  private consoleArr: ConsoleLine[] = []
  private environment?: ReturnType<typeof getEnvironment>

  constructor(
    private readonly appId: string,
    private readonly appVersion: string,
  ) {}

  /** Takes the back end's configuration; from now on the page's uncaught errors are reported too. */
  config(record: ConfigParams) {
    this.active = isOn(record.active)
    this.console = isOn(record.console)
    this.phoneKey = textOf(record.phoneKey)
    this.storageKey = textsOf(record.storageKey)
    this.windowKey = textsOf(record.windowKey)
    this.environment = getEnvironment(textsOf(record.prodEnvHost))
    if (this.console) this.initConsole()
    window.addEventListener('error', (event) => this.errorListener(event))
  }

  handleError(error: unknown) {
    safely(FAILURE, () => {
      if (error && this.active && !this.isRepeat(detailsOf(error).message)) this.report(detailsOf(error))
    })
  }

  customError(text: string) {
    // The stack is taken here and not inside the step below: there the frames of the step and of
    // `safely` would come first, and the slice drops just one frame.
    const stack = String(new Error().stack).split('\n')
    // Some browsers name the error first; then comes this function, then its caller.
    const callers = stack.slice(/^Error\b/.test(stack[0]) ? 2 : 1)
    safely(FAILURE, () => {
      if (!this.active || this.isRepeat(text) || typeof text !== 'string') return
      const name = 'CustomError'
      this.report({ name, message: text, stack: [`${name}: ${text}`, ...callers].join('\n') })
    })
  }

  /**
   * An event without an error object is dropped, because `detailsOf` and `report` read the name,
   * message and stack from that object.
   */
  private errorListener({ message, lineno, colno, error }: ErrorEvent) {
    safely(FAILURE, () => {
      if (!this.active || this.isRepeat(message) || message === 'Script error.' || !error) return
      this.report(detailsOf(error), lineno, colno)
    })
  }

  /**
   * Asking also remembers: a message that is no repeat becomes the one to compare with, so callers
   * check `active` first and ask once per error. A repeat does not renew the time. The same
   * message at 0 s, 2 s and 3.5 s passes, is dropped and passes again, since 3500 ms after the
   * first is no longer below 3000.
   */
  private isRepeat(msg: unknown) {
    const last = this.historyErrMsg
    if (msg === last.msg && Date.now() - last.date < this.historyInterval) return true
    this.historyErrMsg = { msg, date: Date.now() }
    return false
  }

  /** The snapshots are taken and posted once the caller has gone on. */
  private report(error: ErrorDetails, line?: number, column?: number) {
    // The address is read now because the page may have changed its route before the timer fires.
    // A line or column of 0 counts as unknown and falls through to the error's own fields.
    const record = {
      msg: error.message,
      type: error.name,
      rowNum: line || error.lineNumber || error.line || 0,
      colNum: column || error.columnNumber || error.column || 0,
      currentUrl: location.href,
      stack: error.stack ?? '',
      targetFile: error.fileName ?? error.sourceURL,
    }
    setTimeout(() => safely(FAILURE, () => this.postError(record)))
  }

  private postError(record: object) {
    const topic: Record<string, unknown> = {
      ...record,
      appId: this.appId,
      appVersion: this.appVersion,
      ...this.environment,
      errorTime: Date.now(),
    }
    // Taking the lines out empties the buffer, so a line goes out with one report and not again
    // with the next.
    if (this.console) topic.console = JSON.stringify(this.consoleArr.splice(0))
    if (this.storageKey.length) topic.storage = JSON.stringify(getStorage(this.storageKey))
    if (this.windowKey.length) topic.windowParam = JSON.stringify(getWindowParam(this.windowKey))
    if (this.phoneKey) topic.phoneNumber = getPhoneNumber(this.phoneKey)
    postRequest(Config.SERVER_URL + Config.EXCEPTION_INTERFACE, topic)
  }

  /**
   * `console.error` stays unwrapped, so complaints of the agent itself do not push the page's
   * lines out of the buffer.
   */
  private initConsole() {
    for (const level of ['warn', 'log', 'info'] as const) {
      safely(FAILURE, () => {
        const output = console[level]
        console[level] = (...words: unknown[]) => {
          // `String` throws for some values, such as an object without a prototype; the line must
          // still reach the real console below.
          safely(FAILURE, () =>
            this.capture({ type: 'console', level, message: words.map(String).join(' ') }),
          )
          output.apply(console, words)
        }
      })
    }
  }

  private capture(line: ConsoleLine) {
    this.consoleArr.push(line)
    // With 20 lines held, the 21st drives out the oldest.
    if (this.consoleArr.length > 20) this.consoleArr.shift()
  }
}

/** Anything can be thrown, not only errors. */
const detailsOf = (thrown: unknown): ErrorDetails =>
  typeof thrown === 'object' ? (thrown as ErrorDetails) : { message: String(thrown) }
