/*
 * Lets a user take on the role of a doctor and give it up again. The role is two fields on the
 * user's own record, set after a correct password and emptied by updateStatus. A new doctor
 * account is not linked at once: its password has to be changed first, which clears isNew, and the
 * next validation links it.
 */
import { operation, Refusal, reply } from '../core/operations'
import { ownAccount } from '../world/accounts'
import { doctorAccounts, HOSPITAL } from '../world/doctor_accounts'
import { sendCode, useCode } from '../world/messages'
import { decrypt } from '../world/secrets'

const DOCTORS = 'patientwords/action/PatientWordsActionC.jspx'

/**
 * Only doctors of HOSPITAL can be found. An unknown code gets the same message and resultCode as a
 * wrong password, so the answer does not tell which of the two failed.
 */
function accountOf(hospitalId?: string, code?: string) {
  const found = hospitalId === HOSPITAL && doctorAccounts.value.find((one) => one.code === code)
  if (!found) throw new Refusal('医生编码或密码错误', { resultCode: '0040105' })
  return found
}

operation(DOCTORS, 'validateDoctorUserNew', (call) => {
  const { HOSPITAL_ID, DOCTOR_USER, DOCTOR_PASSWORD } = call.params
  const { record } = ownAccount(call)
  const { code, password, isNew, phone } = accountOf(HOSPITAL_ID, DOCTOR_USER)
  if (decrypt(DOCTOR_PASSWORD) !== password)
    throw new Refusal('医生编码或密码错误', { resultCode: '0040105' })
  // For a new account the answer carries IS_INIT 1 and the record stays as it was.
  if (!isNew) Object.assign(record, { DOCTOR_CODE: code, DOCTOR_HOSPITAL_ID: HOSPITAL_ID })
  return { IS_INIT: isNew ? '1' : '2', DOCTOR_CODE: code, DOCTOR_PHONE: phone }
})

operation(DOCTORS, 'sendRegCheckCode', ({ params }) => sendCode(decrypt(params.PHONE_NUMBER)))

operation(DOCTORS, 'updateDoctorPwd', ({ params }) => {
  const account = accountOf(params.HOSPITAL_ID, params.DOCTOR_CODE)
  if (decrypt(params.DOCTOR_PASSWORDOLD) !== account.password) throw new Refusal('原密码错误')
  // The code from the text message is asked for only at the first change and only if the account
  // has a phone. This must run before the next line, which sets isNew to false.
  if (account.isNew && account.phone) useCode(params.PHONE_NUMBER, params.SECURITY_CODE)
  Object.assign(account, { password: decrypt(params.DOCTOR_PASSWORDNEW), isNew: false })
  return { FLAG: 1 }
})

operation(DOCTORS, 'updateStatus', (call) => {
  // Empty rather than absent: queryTreatmentRecords treats an empty DOCTOR_CODE as no doctor and
  // uses VIRTUAL.
  Object.assign(ownAccount(call, call.params.USER_ID).record, { DOCTOR_CODE: '', DOCTOR_HOSPITAL_ID: '' })
  return { FLAG: 1 }
})

/** What doctors can do in the app. */
const functions = ['ZLBR', 'GZWD', 'PJJL']
operation('AppModuleManage/action/AppModuleManageActionC.jspx', 'getModuleTOAPP', ({ params }) =>
  reply({
    rows: functions.map((MODULE_CODE, index) => {
      // A closed function stays visible in the list and is only disabled, with the reason in
      // DISABLEINFO.
      const isClosed = MODULE_CODE === 'PJJL' && params.hospitalID === '2301'
      return {
        ...{ MODULE_CODE, MODULE_ORDER: index + 1, IS_VISIBLE: 1, IS_ENABLE: isClosed ? 0 : 1 },
        DISABLEINFO: isClosed ? '本院暂未开放评价查看' : '',
      }
    }),
  }),
)
