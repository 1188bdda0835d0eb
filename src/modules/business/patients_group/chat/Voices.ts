import { textsOf } from '@/common/text'
import { Live } from '@/screen_framework/scope'
import type { IMMessage } from '../im/records'
import type { ChatService, Peer } from './ChatService'

const text = (key: string, chinese: string) => textsOf('patientsGroup')(key, chinese)
const MUSIC_STREAM = 3
const HINT_TIME = 1000

/** What the phone says of a recording that it did not send. */
interface RecordingEnd {
  recordStatus?: 'recordTimeout' | 'recordCancel' | 'recordBelowMinTime'
}

/** Voices, which only phones can record and play. */
export class Voices extends Live {
  /** The message that is being played. */
  playMsgId?: string
  state: 'idle' | 'recording' | 'cancelling' | 'hint' = 'idle'
  /** What the screen says while the button is held. */
  cancel_tit = ''
  private timer?: ReturnType<typeof setTimeout>

  constructor(
    private readonly chat: ChatService,
    private readonly peer: Peer,
    private readonly onSent: (message: IMMessage) => void,
  ) {
    super()
  }

  get isRecording() {
    return this.state === 'recording' || this.state === 'cancelling'
  }
  get record_tit() {
    return this.isRecording ? text('letGo', '松开 结束') : text('holdToTalk', '按住 说话')
  }

  startRecording() {
    this.stopPlaying()
    clearTimeout(this.timer)
    this.state = 'recording'
    this.cancel_tit = text('slideToCancel', '手指上滑，取消发送')
    const { scene, id: to } = this.peer
    this.chat.dispatch.startAudioRecording(
      { scene, to },
      (answer) => this.takeRecording(answer as IMMessage & RecordingEnd),
      (error) => this.failRecording(error),
    )
  }
  private failRecording(error: unknown) {
    const { outbox, me: from } = this.chat
    const { scene, id } = this.peer
    const unsent = outbox.takeRecording(error, { scene, from, to: id, sessionId: id })
    if (!unsent) return this.hint(text('recordFailed', '录音失败'))
    this.state = 'idle'
    this.onSent(unsent)
  }
  private takeRecording(answer: IMMessage & RecordingEnd) {
    if (answer.recordStatus === 'recordTimeout') this.endAudioRecording()
    else if (answer.recordStatus === 'recordBelowMinTime') this.hint(text('tooShort', '录音时间太短'))
    else if (answer.id) this.onSent(answer)
  }
  /** The finger has moved up from the button, or back to it. */
  slide(isAway: boolean) {
    if (!this.isRecording) return
    this.state = isAway ? 'cancelling' : 'recording'
    this.cancel_tit = isAway
      ? text('letGoToCancel', '松开手指，取消发送')
      : text('slideToCancel', '手指上滑，取消发送')
  }
  /** The phone sends what it has recorded, unless the finger has left the button. */
  endAudioRecording() {
    if (!this.isRecording) return
    const { dispatch } = this.chat
    if (this.state === 'cancelling') dispatch.cancelAudioRecording()
    else dispatch.endAudioRecording()
    this.state = 'idle'
  }
  private hint(content: string) {
    this.state = 'hint'
    this.cancel_tit = content
    clearTimeout(this.timer)
    this.timer = setTimeout(() => (this.state = 'idle'), HINT_TIME)
  }

  /** A second tap stops it. */
  playAudio(message: IMMessage) {
    const wasPlaying = this.playMsgId === message.id
    this.stopPlaying()
    if (wasPlaying) return
    this.playMsgId = message.id
    const end = () => {
      if (this.playMsgId === message.id) this.playMsgId = undefined
    }
    this.chat.dispatch.playAudio(message, MUSIC_STREAM, end, end)
  }
  stopPlaying() {
    if (this.playMsgId) this.chat.dispatch.stopPlayAudio()
    this.playMsgId = undefined
  }

  leave() {
    this.stopPlaying()
    if (this.isRecording) this.chat.dispatch.endAudioRecording()
    clearTimeout(this.timer)
    this.state = 'idle'
  }
}
