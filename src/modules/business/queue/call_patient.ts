import type { Popup } from '@/screen_framework/overlays'
import { escapeMarkup, textsOf } from '@/common/text'
import type { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import type { ShownQueue } from './queue_rows'

type Texts = ReturnType<typeof textsOf>

/** What a patient has to do now, in the words of the hospital's loudspeaker. */
export function callOf({ standing }: ShownQueue, text: Texts) {
  switch (standing) {
    case 'called':
      return text('called', '轮到您了，请马上到诊室就诊')
    case 'next':
      return text('next', '下一位就是您，请到诊室门口等候')
    case 'passed':
      return text('passed', '您的号已叫过，如未就诊请马上到分诊台')
    default:
      return ''
  }
}

const keyOf = ({ department, name, own }: ShownQueue) => [department, name, own].join()

/** For who is not looking: the phone shakes and sounds, and the call stays until it was read, true at every look. */
export class PatientCalls {
  private lastLook = new Map<string, ShownQueue>()
  /** Who has read that it is their turn is with the doctor from then on. */
  private withDoctor = new Set<string>()
  private unread: ShownQueue[] = []
  private popup: Popup | null = null

  constructor(private readonly message: VumoMessageService) {}

  look(rows: ShownQueue[]) {
    for (const row of rows) if (row.standing === 'waiting') this.withDoctor.delete(keyOf(row))
    const news = rows.filter((row) => this.isNews(row))
    const isNew = (row: ShownQueue) => news.some((other) => keyOf(other) === keyOf(row))
    const now = new Map(rows.map((row) => [keyOf(row), row]))
    const older = this.unread
      .filter((row) => !isNew(row))
      // Some hospitals leave out who was called and did not come.
      .map((row) => now.get(keyOf(row)) ?? { ...row, standing: 'passed' as const })
    this.lastLook = now
    this.show([...older, ...news], !!news.length)
    if (news.length) {
      navigator.vibrate?.([500, 200, 500, 200, 500])
      ring()
    }
  }

  /** A number can be called and passed between two looks. */
  private isNews(row: ShownQueue) {
    const before = this.lastLook.get(keyOf(row))?.standing
    if (row.standing === before) return false
    if (row.standing === 'called') return true
    if (this.withDoctor.has(keyOf(row))) return false
    return row.standing === 'next' || (row.standing === 'passed' && !!before)
  }

  private show(rows: ShownQueue[], hasNews: boolean) {
    const text = textsOf('queue_clinic')
    this.unread = rows.filter((row) => callOf(row, text))
    const content = this.unread
      .map((row) => `${escapeMarkup(`${row.department} ${row.name}`)}<br><b>${callOf(row, text)}</b>`)
      .join('<br><br>')
    const shown = this.popup?.isOpen ? this.popup : null
    if (shown && shown.spec.content === content) return
    // A question that came over the call is answered first.
    if (!shown && !hasNews && this.message.isPopupShown()) return
    this.popup = null
    if (!content) return void (shown && this.message.closePopup())
    const popup = this.message.message({
      title: text('callTitle', '就诊提醒'),
      content,
      okText: text('callSeen', '知道了'),
      // Once it is known whether another popup has taken its place.
      onOk: () => queueMicrotask(() => popup === this.popup && this.closed()),
    })
    this.popup = popup
  }
  private closed() {
    this.popup = null
    if (this.message.isPopupShown()) return
    for (const row of this.unread) if (row.standing === 'called') this.withDoctor.add(keyOf(row))
    this.unread = []
  }
}

function ring() {
  if (!window.AudioContext) return
  const context = new AudioContext()
  const tone = context.createOscillator()
  const volume = context.createGain()
  tone.connect(volume).connect(context.destination)
  const now = context.currentTime
  for (const at of [0, 0.4, 0.8]) {
    volume.gain.setValueAtTime(0.4, now + at)
    volume.gain.setValueAtTime(0, now + at + 0.25)
  }
  tone.start()
  tone.stop(now + 1.1)
  tone.onended = () => void context.close()
}
