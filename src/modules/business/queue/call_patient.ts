import { escapeMarkup, type textsOf } from '@/common/text'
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
      return text('passed', '您的号已叫过，请到分诊台重新排队')
    default:
      return ''
  }
}

/** For who is not looking: the phone shakes and sounds, and the call stays until it was read. */
export function callPatient(message: VumoMessageService, text: Texts, rows: ShownQueue[]) {
  message.message({
    title: text('callTitle', '就诊提醒'),
    content: rows
      .map((row) => `${escapeMarkup(`${row.department} ${row.name}`)}<br><b>${callOf(row, text)}</b>`)
      .join('<br><br>'),
    okText: text('callSeen', '知道了'),
  })
  navigator.vibrate?.([500, 200, 500, 200, 500])
  ring()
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
