import { parsed } from '@/common/text'
import { roleOf, type IMMessage, type IMSession, type ReadReceipt } from './records'

// What the messaging service, a phone's plugin and the apps of others tell has any shape. All of it comes through here:
// fields that can't be what they should are left out, so nobody behind has to ask again.

type Read = (value: unknown) => unknown

const text: Read = (value) =>
  typeof value === 'string' ? value : typeof value === 'number' ? String(value) : undefined
const number: Read = (value) =>
  ['string', 'number'].includes(typeof value) && value !== '' && Number.isFinite(Number(value))
    ? Number(value)
    : undefined
const code: Read = (value) => (['string', 'number'].includes(typeof value) ? value : undefined)
const listWith =
  (read: Read): Read =>
  (value) => {
    const list = parsed<unknown>(value)
    return Array.isArray(list) ? list.map(read).filter((one) => one !== undefined) : undefined
  }

/** A record, which may have come as its JSON text. */
export function recordIn(value: unknown): Record<string, unknown> | undefined {
  const found = parsed<unknown>(value)
  return found && typeof found === 'object' && !Array.isArray(found) ? { ...found } : undefined
}
const recordWith =
  (fields: Record<string, Read>): Read =>
  (value) => {
    const record = recordIn(value)
    for (const name in fields) if (record && name in record) record[name] = fields[name](record[name])
    return record
  }

/** Fields that are read alike. */
const each = (read: Read, names: string) => Object.fromEntries(names.split(' ').map((name) => [name, read]))

const file = recordWith({
  ...each(text, 'url filePath thumbPath path name ext'),
  ...each(number, 'size w h dur'),
})
const users = listWith(recordWith(each(text, 'account nick')))
const ATTACHMENTS: Record<string, Read> = {
  image: file,
  audio: file,
  file,
  geo: recordIn,
  custom: recordWith({
    ...each(code, 'scMsgType scRecordId consultType sex age'),
    ...each(text, 'visitName diseaseName diseaseDesc userName hospitalLogo'),
  }),
  notification: recordWith({
    type: code,
    account: text,
    accounts: listWith(text),
    users,
    team: recordWith(each(text, 'name avatar announcement')),
  }),
}
const message = recordWith({
  ...each(text, 'type id idServer preId sessionId from fromNick to status content remark filePath'),
  ...each(number, 'scene flow time'),
  ...each(code, 'errorCode statusCode'),
  remoteExtension: recordWith({ ...each(text, 'ver type localContent'), atList: listWith(text) }),
  localExtension: recordWith({ users }),
})
const session = recordWith({
  ...each(text, 'id petname sessionIcon'),
  ...each(number, 'scene lastMsgTime msgReceiptTime unreadCount'),
  lastMsg: messageIn,
  muteTeam: code,
})

/** Undefined for what is no message. */
export function messageIn(value: unknown): IMMessage | undefined {
  const found = message(value) as IMMessage | undefined
  if (!found || !(text(found.type) || found.id)) return
  found.type ??= 'text'
  if ('attach' in found) found.attach = ATTACHMENTS[found.type]?.(found.attach) as undefined
  return found
}
export function sessionIn(value: unknown): IMSession | undefined {
  const found = session(value) as IMSession | undefined
  if (!found?.id) return
  return { ...found, scene: found.scene ?? (roleOf(found.id) > 0 ? 0 : 1) }
}

export const receiptIn = recordWith({ sessionId: text, time: number }) as (
  value: unknown,
) => ReadReceipt | undefined

/** What can be read of a list; fails where that is nothing of it. */
export function readEach<T>(value: unknown, read: (row: unknown) => T | undefined): T[] {
  const rows = value ? parsed<unknown>(value) : []
  if (!Array.isArray(rows)) throw new TypeError('This is no list')
  const found = rows.flatMap((row) => {
    try {
      return read(row) ?? []
    } catch {
      return []
    }
  })
  if (rows.length && !found.length) throw new TypeError('Nothing of the list can be read')
  return found
}
