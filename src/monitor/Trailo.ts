import { getPhoneNumber } from './Common'
import { Config, isOn, textOf, type ConfigParams } from './Config'
import { postRequest } from './Http'
import { withoutSecrets } from './privacy'
import { safely, whenQuiet } from './safely'
import { forget, keepAlso, keptTrail, LIMIT, type BehaviorEntry } from './trail'

const FAILURE = '前端行为统计出错:'

interface AnchorRecord {
  id?: unknown
  /** False, 0 or empty: the record is posted at once. */
  delay?: unknown
}

/** Counts clicks on marked elements and on anchors that the app names, and keeps a trail of clicks and routes. */
export class Trailo {
  private active = false
  private phoneKey = ''
  private recordStack: { anchorId: unknown; time: number }[] = []
  private behaviorRecord: BehaviorEntry[] = []
  private readonly options = { prefix: '_vumo_', delay_attr: 'delay', limit: 5 }
  /** When a click on the page was last counted. */
  private time = Date.now()

  constructor(
    private readonly appId: string,
    private readonly appVersion: string,
    private readonly aps = '',
  ) {
    document.addEventListener('click', (event) => safely(FAILURE, () => this.countClick(event)))
    // Web views on iOS announce only that the page goes, not that it is about to.
    for (const end of ['beforeunload', 'pagehide']) {
      window.addEventListener(end, () => safely(FAILURE, () => this.flush()))
    }
    this.behaviorRecord = keptTrail()
    whenQuiet(FAILURE, () => this.sendBehavior())
  }

  config(record: ConfigParams) {
    this.active = isOn(record.active)
    this.phoneKey = textOf(record.phoneKey)
  }

  setOptions(options: Partial<Trailo['options']>) {
    safely('修改统计组件参数失败', () => Object.assign(this.options, options))
  }

  /** Counts an anchor that the app names. */
  customRecord(record: AnchorRecord) {
    safely(FAILURE, () => {
      if (record && typeof record === 'object') this.addRecord(record)
    })
  }

  /** Adds an entered route to the trail. */
  routeRecord(route: string) {
    safely(FAILURE, () =>
      this.addBehavior({ time: Date.now(), operate: 'enter', route: withoutSecrets(`${route}`) }),
    )
  }

  private countClick(event: Event) {
    const now = Date.now()
    const node = this.getMonitorNode(event)
    if (!node || now - this.time < 200) return
    this.time = now
    const { prefix, delay_attr } = this.options
    const delay = node.getAttribute(prefix + delay_attr) !== 'false'
    this.addRecord({ id: node.getAttribute(`${prefix}id`), delay })
  }

  /** The marked element that was clicked, or the nearest one around it. */
  private getMonitorNode(event: Event) {
    const path = event.composedPath()
    const inBody = path.slice(0, Math.max(0, path.indexOf(document.body))) as Element[]
    return inBody.find((node) => node.getAttribute?.(`${this.options.prefix}id`) != null)
  }

  private addRecord({ id, delay }: AnchorRecord) {
    const time = Date.now()
    this.recordStack.push({ anchorId: id, time })
    const isUrgent = [false, 0, '0', ''].includes(delay as string)
    if (isUrgent || this.recordStack.length >= this.options.limit) this.sendData()
    this.addBehavior({ time, operate: 'click', anchorId: id })
  }

  private addBehavior(entry: BehaviorEntry) {
    this.behaviorRecord.push(entry)
    keepAlso(entry)
    if (this.behaviorRecord.length < LIMIT) return
    if (this.active) this.sendBehavior()
    else this.behaviorRecord.shift()
  }

  private sendData(isClosing = false) {
    if (!this.recordStack.length) return
    const record = this.recordStack.splice(0)
    postRequest(Config.SERVER_URL + Config.STATISTICS_INTERFACE, { appId: this.appId, record }, isClosing)
  }

  /** Posts the trail; the device forgets it once the back end has it. */
  private sendBehavior(isClosing = false) {
    if (!this.behaviorRecord.length) return
    const { appId, appVersion, aps } = this
    const record = this.behaviorRecord.splice(0)
    const topic = { appId, appVersion, phoneNumber: getPhoneNumber(this.phoneKey), record, aps }
    postRequest(Config.SERVER_URL + Config.BEHAVIOR_RECORD, topic, isClosing).then(() => forget(record))
  }

  private flush() {
    if (!this.active) return
    this.sendData(true)
    this.sendBehavior(true)
  }
}
