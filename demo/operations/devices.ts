/*
 * Takes in what the app reports about its use and hands out the details of its messaging accounts.
 * Reported operations gather in one shared list, newest first, which the page /demo/records shows
 * as a table. The registrations for push and channels are answered with null and leave nothing
 * behind.
 */
import { randomUUID } from 'node:crypto'
import { operation, store } from '../core/operations'
import { escapeHtml, page } from '../core/pages'
import { ownAccount } from '../world/accounts'
import { personOf } from '../world/people'

// What the app reports about itself and its device, and the accounts of its messaging service.

interface OperationRecord {
  PAGE_CODE?: string
  ELEMENT_CODE?: string
  OPERATE_TIME?: string
  USER_ID?: string
  HOSPITAL_ID?: string
}
/**
 * Shared by monitorRecords, which replaces the list, and the records page, which reads it.
 */
const records = store<OperationRecord[]>(() => [])

operation('user/action/LoginAction.jspx', 'getAppUUID', () => ({ APP_UUID: randomUUID() }))
operation('payment/action/PaymentActionC.jspx', 'updateSmsClickFlag', () => null)
operation('baidupush/action/AppPushActionC.jspx', 'registerBaiduPushUserActionC', () => null)
operation('umeng/action/ChannelUserRegActionC.jspx', 'addChannelUser', () => null)
operation('version/action/VersionManagerActionC.jspx', 'checkUserIsWhite', () => ({ FLAG: 'false' }))

// Each tells where it was made: by the time they leave, another hospital may be current.
operation(
  'CloudManagement/operation/action/OperationRecordsActionC.jspx',
  'monitorRecords',
  ({ params }) => {
    const arrived: OperationRecord[] = JSON.parse(params.monitorRecords ?? '[]')
    // Turning the batch round puts its last record first: a, b arriving before a stored x gives b,
    // a, x. The cut to 200 therefore drops records from the old end of the list.
    records.value = [...arrived.reverse(), ...records.value].slice(0, 200)
  },
  { isMixed: true },
)

operation('third:userManage/user/accountinfo/get/yx', '', (call) => {
  const { yxUser, userPetname } = personOf(ownAccount(call).record.USER_ID)!
  return { appkey: 'demo', yxUser, yxToken: 'demo', userPetname, doctorAppId: 'doctor' }
})
operation('third:userManage/user/accountinfo/get/rl', '', () => ({ doctorAppId: 'doctor' }))
operation('third:userManage/user/accountinfo/get', '', (call) => personOf(ownAccount(call).record.USER_ID))

/**
 * The order of the fields must match the headings of the table on the page below. The values come
 * from the app, so they are escaped before they go into the HTML.
 */
const cells = ({ OPERATE_TIME, PAGE_CODE, ELEMENT_CODE, USER_ID, HOSPITAL_ID }: OperationRecord) =>
  [OPERATE_TIME, PAGE_CODE, ELEMENT_CODE, USER_ID, HOSPITAL_ID].map(
    (value) => `<td>${escapeHtml(value)}</td>`,
  )

page(
  '/demo/records',
  () =>
    `<table><tr><th>时间</th><th>页面</th><th>操作</th><th>用户</th><th>医院</th></tr>
    ${records.value.map((record) => `<tr>${cells(record).join('')}</tr>`).join('')}</table>
    ${records.value.length ? '' : '<p>尚未收到任何记录。</p>'}`,
  '用户操作记录',
)
