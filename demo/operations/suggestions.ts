/*
 * Takes feedback from users and lists it back with an answer that appears by itself. A stored
 * entry isn't changed after `suggestC` adds it: `querySuggestByUser` derives its state from its
 * age at each request, so no timer is needed.
 */
import { operation, Refusal, store } from '../core/operations'
import { accountByPhone, ownAccount } from '../world/accounts'
import { serverTime } from '../world/time'

interface Suggestion {
  USER_ID: string
  INFO: string
  sentAt: number
  REPLY_INFO?: string
}

const SUGGESTIONS = 'suggest/action/SuggestActionC.jspx'
const DAY = 86_400_000
/** Somebody looks at it, and answers a little later. */
const READ = 20_000
const ANSWERED = 60_000

const suggestions = store<Suggestion[]>(() => {
  const { USER_ID } = accountByPhone('13800138000')!.record
  return [
    {
      USER_ID,
      INFO: '希望报告里能直接看到上一次的结果，方便比较。',
      sentAt: Date.now() - 6 * DAY,
      REPLY_INFO: '感谢您的建议！打开一项检验结果，就能看到它最近几次的变化。',
    },
  ]
})

operation(SUGGESTIONS, 'suggestC', (call) => {
  const { INFO } = call.params
  if (!INFO) throw new Refusal('请填写反馈内容')
  suggestions.value.push({ USER_ID: ownAccount(call).record.USER_ID, INFO, sentAt: Date.now() })
})

operation(SUGGESTIONS, 'querySuggestByUser', (call) => {
  const { USER_ID } = ownAccount(call, call.params.userId).record
  const rows = suggestions.value
    .filter((one) => one.USER_ID === USER_ID)
    .map(({ INFO, sentAt, REPLY_INFO }) => {
      // After 30 seconds an entry has LOCK_STATUS 1 but still STATUS 0. Past 60 seconds both are 1
      // and a reply appears, the standard one if the entry has none of its own. The sample is days
      // old and so answered from the start.
      const age = Date.now() - sentAt
      const isAnswered = age > ANSWERED
      return {
        INFO,
        CREATE_TIME: serverTime(sentAt),
        STATUS: isAnswered ? '1' : '0',
        LOCK_STATUS: age > READ ? '1' : '0',
        REPLY_INFO: isAnswered ? (REPLY_INFO ?? '您的反馈我们已经收到并转给了相关同事，感谢您的支持！') : '',
      }
    })
  return { total: rows.length, rows }
})

operation('function/action/FunctionActionC.jspx', 'getAboutSmsPort', () => '1069000012320')
