import { expect, it, vi } from 'vitest'
import { startTestApp } from '@/app/testing'
import type { IMMessage } from '../im/records'
import type { ChatService } from './ChatService'
import { Voices } from './Voices'

function start() {
  startTestApp()
  let answer = (_answer: object) => {}
  let playEnds = () => {}
  const dispatch = {
    startAudioRecording: vi.fn((_clip, done) => (answer = done)),
    endAudioRecording: vi.fn(),
    cancelAudioRecording: vi.fn(),
    playAudio: vi.fn((_message, _stream, done) => (playEnds = done)),
    stopPlayAudio: vi.fn(),
  }
  const onSent = vi.fn()
  const voices = new Voices({ dispatch } as unknown as ChatService, { scene: 0, id: 'hvdr1' }, onSent)
  return { voices, dispatch, onSent, answer: (one: object) => answer(one), endPlaying: () => playEnds() }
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
