import { randomInt } from 'node:crypto'
import { Refusal, store } from '../core/operations'
import { escapeHtml, page } from '../core/pages'
import { phoneOf } from './accounts'

/** Always passes, so that a test need not read the messages. */
export const FIXED_CODE = '123456'
const WAIT_SECONDS = 120

interface Message {
  phone: string
  text: string
  time: Date
}
const messages = store<Message[]>(() => [])
const codes = store(() => new Map<string, { code: string; time: number }>())

/** "Sends" a text message: /demo/sms shows it. */
export function sendMessage(phone: string, text: string) {
  messages.value = [{ phone, text, time: new Date() }, ...messages.value].slice(0, 100)
}

/** Sends a code, or says how long the last one must be waited for. */
export function sendCode(typedPhone: string, way = '短信') {
  const phone = phoneOf(typedPhone)
  if (!/^1[3-9]\d{9}$/.test(phone)) throw new Refusal('手机号格式或长度错误！')
  const last = codes.value.get(phone)
  const left = last ? WAIT_SECONDS - Math.floor((Date.now() - last.time) / 1000) : 0
  if (left > 0) return { SECURITY_CODE: '007', secondsRange: left }
  const code = String(randomInt(100000, 1000000))
  codes.value.set(phone, { code, time: Date.now() })
  sendMessage(phone, `【岚禾医疗】${way}验证码 ${code}，10 分钟内有效。请勿告诉他人。`)
  return { SECURITY_CODE: '', secondsRange: WAIT_SECONDS }
}

/** A code serves once, for ten minutes. `extra`: what a refusal says besides. */
export function useCode(typedPhone?: string, code?: string, extra?: object) {
  if (code === FIXED_CODE) return
  const phone = phoneOf(typedPhone)
  const sent = codes.value.get(phone)
  if (!sent || sent.code !== code) throw new Refusal('验证码错误，请重新输入', extra)
  if (Date.now() - sent.time > 600_000) throw new Refusal('验证码已过期，请重新获取', extra)
  codes.value.delete(phone)
}

const row = ({ phone, text, time }: Message) =>
  `<tr><td>${time.toLocaleTimeString('zh-CN', { hour12: false })}</td><td>${escapeHtml(phone)}</td><td>${escapeHtml(text)}</td></tr>`

page(
  '/demo/sms',
  () => `<p>演示医院不会真的发送短信，发出的内容都在这里，最新的在最上面。验证码 ${FIXED_CODE} 始终可用。</p>
    <table><tr><th>时间</th><th>手机号</th><th>内容</th></tr>${messages.value.map(row).join('')}</table>
    ${messages.value.length ? '' : '<p>尚未发送任何短信。</p>'}
    <script>setTimeout(() => location.reload(), 3000)</script>`,
  '发送的短信',
)
