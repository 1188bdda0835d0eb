/*
 * Plays the part of the phone for Voices: dispatch is mocked, and the tests call the callbacks it
 * was given to decide when and how a recording or a playback ends. Control runs from a Voices
 * method to the mock, then back through the saved callback to the state, the hint text, the outbox
 * or onSent. A recording has to be started before it is answered, as the callbacks do nothing
 * until then.
 */
import { expect, it, vi } from 'vitest'
import { startTestApp } from '@/app/testing'
import type { IMMessage } from '../im/records'
import type { ChatService } from './ChatService'
import { Voices } from './Voices'

function start() {
  const app = startTestApp()
  const outbox = app.get('MessageOutbox')
  let answer = (_answer: object) => {}
  let fail = (_error?: unknown) => {}
  let playEnds = () => {}
  const dispatch = {
    startAudioRecording: vi.fn((_clip, done, failed) => ([answer, fail] = [done, failed])),
    endAudioRecording: vi.fn(),
    cancelAudioRecording: vi.fn(),
    playAudio: vi.fn((_message, _stream, done) => (playEnds = done)),
    stopPlayAudio: vi.fn(),
  }
  const onSent = vi.fn()
  const voices = new Voices(
    { dispatch, outbox, me: 'hvpa1' } as unknown as ChatService,
    { scene: 0, id: 'hvdr1' },
    onSent,
  )
  // These wrappers look the callback up when they are called, because the mocks replace it with
  // each recording or playback; handing out the variables themselves would freeze the empty first
  // ones.
  return {
    ...{ app, outbox, voices, dispatch, onSent, endPlaying: () => playEnds() },
    answer: (one: object) => answer(one),
    fail: (error?: unknown) => fail(error),
  }
}
const voice = (id: string): IMMessage => ({ type: 'audio', id })

it('sends what was said, unless the finger has left the button', () => {
  const { voices, dispatch, onSent, answer } = start()
  voices.startRecording()
  voices.slide(true)
  voices.slide(false)
  voices.endAudioRecording()
  expect([
    dispatch.endAudioRecording.mock.calls.length,
    dispatch.cancelAudioRecording.mock.calls.length,
  ]).toEqual([1, 0])
  answer(voice('1'))
  expect(onSent).toHaveBeenCalledOnce()

  voices.startRecording()
  voices.slide(true)
  expect(voices.cancel_tit).toBe('松开手指，取消发送')
  voices.endAudioRecording()
  // A cancelled recording is answered without an id, so takeRecording passes nothing on and the
  // count of sent voices stays at one.
  answer({ recordStatus: 'recordCancel' })
  expect([
    dispatch.endAudioRecording.mock.calls.length,
    dispatch.cancelAudioRecording.mock.calls.length,
  ]).toEqual([1, 1])
  expect(onSent).toHaveBeenCalledOnce()
})

it('ends a recording that is long enough, and says of one that it was too short', () => {
  const { voices, dispatch, answer } = start()
  voices.startRecording()
  // On a timeout takeRecording ends the recording itself and sets idle, so the release of the
  // button that follows returns early and the phone is told once.
  answer({ recordStatus: 'recordTimeout' })
  voices.endAudioRecording()
  expect(dispatch.endAudioRecording).toHaveBeenCalledOnce()
  voices.startRecording()
  voices.endAudioRecording()
  answer({ recordStatus: 'recordBelowMinTime' })
  expect(voices).toMatchObject({ state: 'hint', cancel_tit: '录音时间太短' })
  vi.advanceTimersByTime(1000)
  expect(voices.state).toBe('idle')
})

// The 408 brings its message along, which is kept in the outbox and shown as failed; a bare 1000
// or undefined leaves nothing to keep, so the hint appears. Both numbers lead to a login,
// undefined does not.
it.each([
  ['that was not sent', { type: 'audio', id: 'a1', errorCode: 408, attach: { path: '1.aac' } }, true, 1],
  ['of which only the reason is told', 1000, false, 1],
  ['of which nothing is told', undefined, false, 0],
])('a recording %s', (_, error, isKept, logins) => {
  const { app, voices, outbox, onSent, fail } = start()
  const logIn = vi.spyOn(app.get('LoginService'), 'getIMLoginInfo').mockImplementation(() => {})
  voices.startRecording()
  voices.endAudioRecording()
  fail(error)
  expect(logIn).toHaveBeenCalledTimes(logins)
  expect(outbox.of('hvpa1', 'hvdr1')).toEqual(isKept ? [onSent.mock.calls[0][0]] : [])
  expect([voices.state, voices.cancel_tit === '录音失败']).toEqual(isKept ? ['idle', false] : ['hint', true])
  if (isKept) expect(onSent.mock.calls[0][0]).toMatchObject({ id: 'a1', status: 'fail', flow: 0 })
})

it('plays one voice at a time; a second tap stops it', () => {
  const { voices, dispatch, endPlaying } = start()
  voices.playAudio(voice('1'))
  const endFirst = endPlaying
  voices.playAudio(voice('2'))
  expect(dispatch.stopPlayAudio).toHaveBeenCalledOnce()
  expect(voices.playMsgId).toBe('2')
  voices.playAudio(voice('2'))
  expect(voices.playMsgId).toBeUndefined()
  voices.playAudio(voice('3'))
  endFirst()
  expect(voices.playMsgId).toBeUndefined()
})
