/*
 * Lists a patient's messages, counts the unread ones, and opens, marks or deletes a single one.
 * Operations on a single message go through asked, which hands the caller's account to the lookup
 * and refuses when nothing is found.
 */
import { type Call, operation, Refusal } from '../core/operations'
import { ownAccount } from '../world/accounts'
import { takeNotice } from '../world/grabs'
import { dropNotice, noticeOf, noticesSince } from '../world/notice_centre'
import { noticesOf } from '../world/notices'
import { patientOf } from '../world/patients'

const CENTRE = 'messageCenter/action/MessageCenterActionC.jspx'

function asked(call: Call) {
  const found = noticeOf(ownAccount(call), call.params.MESSAGE_ID ?? call.params.messageId)
  if (!found) throw new Refusal('该消息已不存在')
  return found
}

operation(CENTRE, 'queryMessagesList', (call) => {
  const { USER_VS_ID, LAST_DATE, USER_LAST_DATE } = call.params
  const rows = noticesSince(ownAccount(call), USER_VS_ID, LAST_DATE, USER_LAST_DATE)
  // Setting html to undefined keeps it out of the JSON; queryHtmlMessageById delivers it for one
  // message at a time.
  return { total: rows.length, rows: rows.map((row) => ({ ...row, html: undefined })) }
})

operation(CENTRE, 'queryMessageNum', (call) => {
  // A waiting rush notice takes precedence and travels as the data of a refusal, so that call
  // returns no counts.
  const rushData = takeNotice(call.userId)
  if (rushData) throw new Refusal('', { data: { type: 'RUSHSTATUS', rushData } })
  const account = ownAccount(call)
  const { USER_VS_ID, LAST_DATE, USER_LAST_DATE } = call.params
  const patient = USER_VS_ID ? patientOf(account.patients, USER_VS_ID) : null
  const fresh = patient ? noticesSince(account, patient.USER_VS_ID, LAST_DATE, USER_LAST_DATE) : []
  return {
    messageWindowNum: patient ? noticesOf(patient).length : 0,
    messageCenterNum: fresh.filter(({ READ_FLAG }) => READ_FLAG === 0).length,
  }
})

operation(CENTRE, 'queryHtmlMessageById', (call) => asked(call).html ?? '')
operation(CENTRE, 'loadMessageById', (call) => {
  const { MESSAGE_PARAMETER } = asked(call)
  return { MESSAGE_PARAMETER }
})
operation(CENTRE, 'updateMessageReadStatus', (call) => {
  // The conversion is needed because queryMessageNum compares READ_FLAG strictly with the number
  // 0, and the parameter comes as text.
  asked(call).READ_FLAG = Number(call.params.READ_FLAG)
})
operation(CENTRE, 'deleteMessageById', (call) => dropNotice(asked(call)))
operation(CENTRE, 'updateMedicineRemindReadFlag', () => null)
