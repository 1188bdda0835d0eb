/*
 * Collects the reports that reach four operations and shows them as a table at /demo/monitor.
 * Query parameters or parsed JSON bodies pass through keep into one shared list, under a Chinese
 * label for their kind. The page turns that list into rows, with a short summary and the full JSON
 * of the topic.
 */
import { operation, store, type Call } from '../core/operations'
import { escapeHtml, page } from '../core/pages'

// The monitoring back end: it switches the agent on and keeps what arrives, newest first.

type Topic = Record<string, unknown>
interface Arrival {
  kind: string
  time: Date
  topic: Topic
}

export const arrivals = store<Arrival[]>(() => [])
const keep = (kind: string, topic: Topic) => {
  // With 200 entries held, the next arrival makes 201 and the slice drops the oldest, so the list
  // cannot grow without limit.
  arrivals.value = [{ kind, time: new Date(), topic }, ...arrivals.value].slice(0, 200)
}
/**
 * JSON.parse runs before keep, so a body that is not JSON throws and stores nothing.
 */
const keepPosted =
  (kind: string) =>
  ({ body }: Call) =>
    keep(kind, JSON.parse(body))

operation('config/qureyConfig.next', '', () => ({
  active: '1',
  configParams: JSON.stringify({
    console: '1',
    phoneKey: '_app1.value',
    storageKey: ['appVersion', 'hospitalInfo'],
    windowKey: ['navigator.onLine'],
    prodEnvHost: [],
  }),
}))
operation('pvCounter/record.next', '', ({ params }) => keep('访问', params))
operation('monitorController/request.next', '', keepPosted('错误'))
operation('clickCounter/statistics.next', '', keepPosted('点击'))
operation('behavior/record.next', '', keepPosted('行为'))

const clock = (time: unknown) => new Date(time as number).toLocaleTimeString('zh-CN', { hour12: false })

const steps = (record: Topic[]) =>
  record
    .map(({ time, route, anchorId }) => `${clock(time)} ${route ? `进入 ${route}` : `点击 ${anchorId}`}`)
    .join('\n')

function summary({ msg, currentUrl, stack, record, appId, aps }: Topic) {
  // A record array is shown as a trail of steps. Otherwise msg decides between the error fields
  // and appId with aps, and blank parts leave no empty line.
  if (Array.isArray(record)) return steps(record)
  return (msg ? [msg, currentUrl, stack] : [appId, aps]).filter(Boolean).join('\n')
}

const row = ({
  kind,
  time,
  topic,
}: Arrival) => `<tr><td>${clock(time)}</td><td style="white-space: nowrap">${kind}</td><td>
  <pre>${escapeHtml(summary(topic))}</pre>
  <details><summary>全部内容</summary><pre>${escapeHtml(JSON.stringify(topic, null, 2))}</pre></details></td></tr>`

page(
  '/demo/monitor',
  () =>
    `<p><a href="">刷新</a></p>
    <table><tr><th>时间</th><th>类型</th><th>内容</th></tr>${arrivals.value.map(row).join('')}</table>
    ${arrivals.value.length ? '' : '<p>尚未收到任何记录。</p>'}`,
  '监控后台收到的记录',
)
