import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js'
import { md5 } from '@noble/hashes/legacy.js'
import { noteStranger, strangerIn } from './belonging'
import { shaped } from './shapes'

/** What an operation gets: every parameter as text, the user the request speaks for, and the clock. */
export interface Call {
  params: Record<string, string | undefined>
  /** Everything that came under a name which may stand there several times. */
  all(name: string): string[]
  /** The logged-in user's id; absent when nobody is logged in. */
  userId?: string
  /** What was posted, for the servers that take JSON instead of a form. */
  body: string
  /** The picture that came with a form. */
  file?: Blob
}

/** A refusal that the app shows: thrown from anywhere in an operation. */
export class Refusal extends Error {
  constructor(
    message: string,
    readonly extra: object = {},
  ) {
    super(message)
  }
}

/** What the app must never send: a field that does not belong to the others. Any test in which it happens fails. */
export class Stranger extends Refusal {
  constructor(readonly field: string) {
    super(`${field}与请求中的就诊者或医院不符`)
  }
}

type Answer = (call: Call) => unknown
interface Operation {
  answer: Answer
  /** Somebody has to be logged in. */
  login?: boolean
  /** What comes with it may be of several people or hospitals: it is typed, or tells of more than one. */
  isMixed?: boolean
}

const operations = new Map<string, Operation>()
const keyOf = (path: string, op = '') => `${path.replace(/^\/+|[?]+$/g, '')} ${op}`.trim()

/**
 * Registers an operation by endpoint and `op`; the patient-circle server's have no `op` and begin with "third:".
 * The result is the reply's `data`, or the whole reply when it was made with `reply`.
 */
export function operation(path: string, op: string, answer: Answer, needs: Omit<Operation, 'answer'> = {}) {
  operations.set(keyOf(path, op), { answer, ...needs })
}

const whole = Symbol('whole reply')
/** A reply with fields beside `data`, or one that is a bare list. */
export const reply = <T extends object>(body: T): T => Object.assign(body, { [whole]: true })

/** "lose": it is done, but nobody hears of it; "mute": the answer says nothing. */
export type Fault = 'refuse' | 'fail' | 'hang' | 'rubbish' | 'lose' | 'mute'
const faults = new Map<string, Fault>()
/** Makes an operation misbehave until `null` is given; "*" stands for every one. */
export function setFault(op: string, fault: Fault | null) {
  if (fault) faults.set(op, fault)
  else faults.delete(op)
}

const resets: (() => void)[] = []
/** Something the demo hospital remembers; `reset` brings every store back to how it began. */
export function store<T>(create: () => T) {
  const box = { value: create() }
  resets.push(() => (box.value = create()))
  return box
}
export function reset() {
  faults.clear()
  unknown.clear()
  for (const action of resets) action()
}

/** Operations that were asked for and do not exist yet. */
export const unknown = new Set<string>()

/** The request tokens that each user's apps showed at login; from then on their check codes are tested. */
export const tokens = store(() => new Map<string, Set<string>>())

interface DemoRequest {
  method: string
  path: string
  query: string
  body: string
  /** Instead of the body, when a file was sent. */
  form?: FormData
}
interface DemoReply {
  status: number
  body: string
  /** What no app may ask: tests fail with it. */
  fault?: string
}

const hex = (text: string) => bytesToHex(md5(utf8ToBytes(text)))

function checkCodeFits({ method, query, body }: DemoRequest, params: Record<string, string>, token: string) {
  const text =
    method === 'GET'
      ? query.replace(/&HV_CHECK_SUFFIX=[^&]*$/, '')
      : [...new URLSearchParams(body)]
          .filter(([name]) => name !== 'HV_CHECK_SUFFIX')
          .map((pair) => pair.join('='))
          .join('&')
  return params.HV_CHECK_SUFFIX === hex(`${hex(text)}@@${token}`)
}

/** Answers one request as the hospital platform's servers would; null for a path that is not theirs. */
export async function answer(request: DemoRequest): Promise<DemoReply | null> {
  const [, base, path] =
    /^\/+(APP|hv_sufferers_circle|CloudManagement|vumo_nextframework_glimmark)\/(.*)$/.exec(request.path) ??
    []
  if (!base) return null
  const { file, ...fields } = Object.fromEntries(request.form ?? []) as { file?: Blob }
  const isInAddress = request.method === 'GET' || request.form
  const body = request.body.startsWith('{') ? '' : request.body
  const sent = new URLSearchParams(isInAddress ? request.query : body)
  const params: Record<string, string> = { ...Object.fromEntries(sent), ...fields }
  const key = keyOf(base === 'hv_sufferers_circle' ? `third:${path}` : path, params.op)
  const fault = faults.get(params.op ?? path) ?? faults.get('*')
  if (fault === 'fail') return { status: 500, body: '' }
  if (fault === 'hang') return new Promise(() => {})
  if (fault === 'rubbish') return { status: 200, body: '<html>' }
  if (fault === 'refuse') return json({ success: false, message: '服务器拒绝了请求' })

  const known = operations.get(key)
  if (!known) {
    if (!unknown.has(key)) console.warn(`The demo hospital has no operation "${key}"`)
    unknown.add(key)
    return { ...json({ success: false, message: `演示医院没有此功能：${key}` }), fault: `lacks ${key}` }
  }
  const userId = params.operateCurrent_UserId || undefined
  const shown = userId && tokens.value.get(userId)
  if (shown && ![...shown].some((token) => checkCodeFits(request, params, token)))
    return json({ success: false, message: '请求校验失败' })
  if (known.login && !userId) return json({ success: false, message: '请先登录' })
  try {
    const stranger = known.isMixed ? undefined : strangerIn(params)
    if (stranger) throw new Stranger(stranger)
    const result = await known.answer({
      params,
      all: (name) => sent.getAll(name),
      userId,
      body: request.body,
      file,
    })
    if (fault === 'lose') return { status: 500, body: '' }
    if (fault === 'mute') return { status: 200, body: '' }
    const body = result && typeof result === 'object' && whole in result ? result : { data: result }
    return json(shaped(key, body))
  } catch (error) {
    const wrong = error instanceof Stranger ? `${error.field} of ${key}` : undefined
    if (wrong) noteStranger(wrong)
    if (error instanceof Refusal)
      return {
        ...json({ success: false, message: error.message, ...error.extra }),
        fault: wrong && `refuses ${wrong}`,
      }
    console.error(error)
    return { status: 500, body: String(error) }
  }
}

function json(body: object): DemoReply {
  // Most servers write the field also where they have nothing to say.
  const stamped = Array.isArray(body) ? body : { success: true, message: null, time: now(), ...body }
  return { status: 200, body: JSON.stringify(stamped) }
}

/** The server's clock as its replies carry it. */
function now() {
  const date = new Date(Date.now() - new Date().getTimezoneOffset() * 60000)
  return date.toISOString().slice(0, 19).replace('T', ' ')
}
