/*
 * Lists the guide messages of one patient and deletes a message by its id.
 */
import { operation, Refusal } from '../core/operations'
import { ownAccount } from '../world/accounts'
import { deleteNotice, noticesOf } from '../world/notices'
import { patientOf } from '../world/patients'

const NOTICES = 'medicalGuideWindow/action/MedicalGuideWindowActionC.jspx'

operation(NOTICES, 'queryActiveMedicalGuideWindowList', (call) => {
  const id = call.params.USER_VS_ID
  // A call that names no patient gets an empty list, not a refusal.
  return { rows: id ? noticesOf(patientOf(ownAccount(call).patients, id)) : [] }
})

operation(NOTICES, 'deleteMedicalGuideWindowById', (call) => {
  const id = call.params.MESSAGE_ID ?? ''
  // Deletion takes a bare id, so the id is first looked for among the messages of all the
  // account's patients.
  const own = ownAccount(call).patients.flatMap(noticesOf)
  if (!own.some(({ MESSAGE_ID }) => MESSAGE_ID === id)) throw new Refusal('没有找到该消息')
  deleteNotice(id)
})
