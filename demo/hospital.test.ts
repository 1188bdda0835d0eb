import { createHash } from 'node:crypto'
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { rsaEncrypt } from '@/modules/business/login/rsa'
import { installDemo } from './core/in_process'
import { unknown } from './core/operations'
import { renderPage } from './core/pages'

const key = { exponent: import.meta.env.HV_RSA_EXPONENT!, modulus: import.meta.env.HV_RSA_MODULUS! }
const hidden = (text: string) => rsaEncrypt(text, key)

let end = () => {}
beforeEach(() => {
  vi.stubEnv('DEMO_SHAPE', '')
  end = installDemo()
})
afterEach(() => {
  end()
  vi.unstubAllEnvs()
})

const LOGIN = 'user/action/LoginAction.jspx'
const CODES = 'user/action/DataValidationActionC.jspx'
const LINK = 'user/action/BusinessMessagePushActionC.jspx'
const PATIENT = 'center/action/CustomPatientAction.jspx'
const HOSPITAL = 'hospitalInform/action/HospitalinforActionC.jspx'

/** Asks an operation as the app does; check codes are tested only after a login that shows a token. */
async function ask(path: string, op: string, params: Record<string, string> = {}) {
  return (await fetch(`/APP/${path}?${new URLSearchParams({ op, ...params })}`)).json()
}
const byPassword = (phone: string, salted: string, isAutoPwdLogin = 'false') =>
  ask(LOGIN, 'login', { USER_CODE: phone, PASSWORD: hidden(salted), isAutoPwdLogin })
const asUser = (id: string) => ({ operateCurrent_UserId: id, userId: id, USER_ID: id })

describe('login', () => {
  it('happens again silently only with the time of the last login by hand', async () => {
    expect((await byPassword('13800138000', 'demo123$$@@1700000000000')).data.NAME).toBe('陈思远')
    expect((await byPassword('13800138000', 'demo123$$@@1700000000000', 'true')).success).toBe(true)
    expect((await byPassword('13800138000', 'demo123$$@@1700000000001', 'true')).success).toBe(false)
  })

  it('takes a code that was sent once, and the same login again silently', async () => {
    await ask(CODES, 'sendRegCheckCodeActionC', { PHONE_NUMBER: hidden('13800138001') })
    const [, code] = /短信验证码 (\d{6})/.exec(renderPage('/demo/sms')!)!
    const byCode = (time: number, isAutoPwdLogin = 'false') =>
      ask(LOGIN, 'login', {
        LOGIN_FLAG: '1',
        USER_CODE: '13800138001',
        SECURITY_CODE: hidden(`${code}$$@@${time}`),
        isAutoPwdLogin,
      })
    expect((await byCode(1)).data.NAME).toBe('周若宁')
    expect((await byCode(1, 'true')).success).toBe(true)
    expect((await byCode(2)).success).toBe(false)
  })

  it('is locked after five wrong passwords', async () => {
    for (const left of [4, 3, 2, 1]) {
      const { limit_count, login_fail_count } = await byPassword('13800138000', 'wrong$$@@1')
      expect(limit_count - login_fail_count).toBe(left)
    }
    await byPassword('13800138000', 'wrong$$@@1')
    const { success, limit_count, login_fail_count } = await byPassword('13800138000', 'demo123$$@@1')
    expect([success, limit_count, login_fail_count]).toEqual([false, 5, 5])
  })
})

it('takes a newcomer from the code to a first patient', async () => {
  const phone = '13900139000'
  const register = (SECURITY_CODE: string) =>
    ask(LOGIN, 'register', {
      postdata: JSON.stringify({ PHONE_NUMBER: phone, PASSWORD: hidden('secret1'), SECURITY_CODE }),
    })
  expect((await register('000000')).success).toBe(false)
  expect((await register('123456')).success).toBe(true)
  expect((await register('123456')).message).toBe('该手机号已注册，请直接登录')

  const user = (await byPassword(phone, 'secret1$$@@1')).data
  const me = asUser(user.USER_ID)
  const person = { ...me, PHONE_NUMBER: phone, NAME: '林晚秋', ID_NO: '999001199003070020' }
  expect((await ask(LOGIN, 'updateUserAccountInfo', person)).message).toBe('请输入正确的身份证格式！')
  await ask(LOGIN, 'updateUserAccountInfo', { ...person, ID_NO: '999001199003070026' })

  const child = { USER_ID: user.USER_ID, OFTEN_NAME: '林小满', IS_CHILD: 1, DATE_OF_BIRTH: '2020-05-01' }
  const add = (more: object) =>
    ask(PATIENT, 'addCustomPatient', { ...me, postdata: JSON.stringify({ ...child, ...more }) })
  expect((await add({ PHONE: '13900139001', SECURITY_CODE: '' })).message).toBe('验证码错误，请重新输入')
  const added = (await add({ PHONE: phone })).data
  await ask(PATIENT, 'updateSelectFlag', { ...me, userVsId: added.USER_VS_ID })
  const [current] = (await ask(PATIENT, 'selectedCustomPatient', { ...me, hospitalId: '2101' })).data
  expect(current).toMatchObject({ OFTEN_NAME: '林小满', IS_SELECTED: 1, DETIAL_LIST: 'null' })
})

it('lets a hospital link in only with its extraction code, and only when the app signed the request', async () => {
  const { userId } = linkedPerson()
  const period = Math.floor(Date.now() / 1_000_000)
  const text = `userId=${userId}&timestamp=${period}&key=${import.meta.env.HV_SIGNING_WORD}`
  const key = createHash('md5').update(text).digest('hex')
  const confirm = (activationCode: string) =>
    ask(LINK, 'checkActivationCodeAndActivate', { userId, key, activationCode })

  expect((await ask(LINK, 'queryUserInfoStatus', { userId, key: '' })).success).toBe(false)
  const status = { userIdStatus: 1, userVsIdStatus: 1, userData: null }
  expect((await ask(LINK, 'queryUserInfoStatus', { ...linkedPerson(), key })).data).toMatchObject(status)
  expect((await confirm('0000')).data.success).toBe(false)
  expect((await confirm('1234')).data.userData.NAME).toBe('吴念慈')
})

/** The person to whom the demo page's second text message is addressed. */
function linkedPerson() {
  const [, userId, userVsId] = /userId=(\d+)&amp;userVsId=(\d+)[^"]*"[^>]*>业务短信，需要提取码</.exec(
    renderPage('/demo/entries')!,
  )!
  return { userId, userVsId }
}

it("shows nobody another account's patients", async () => {
  const { USER_ID } = (await byPassword('13800138000', 'demo123$$@@1')).data
  const stranger = asUser((await byPassword('13800138001', 'demo123$$@@1')).data.USER_ID)
  for (const op of ['queryCustomPatient', 'selectedCustomPatient']) {
    const reply = await ask(PATIENT, op, { ...stranger, userId: USER_ID, USER_ID })
    expect(reply).toMatchObject({ success: false, message: '无权查看其他账号的信息' })
  }
})

it('tells the rights of an open hospital and why another one is closed', async () => {
  const open = await ask(HOSPITAL, 'queryHosConfig', { hospitalId: '2301', paramName: 'CONSULT_DOCTOR' })
  expect(JSON.parse(open.ModuleTOAPP).data[0]).toMatchObject({ MODULE_CODE: 'APPOINT', IS_ENABLE: 0 })
  expect(open.HosParam).toEqual({ CONSULT_DOCTOR: 0 })
  const closed = await ask(HOSPITAL, 'queryHosConfig', { hospitalId: '2102' })
  expect(closed).toMatchObject({ success: false, data: { type: 'CLOSEHOS' } })
})

/** What the app asks for so far, by endpoint. */
const operations = {
  [LOGIN]:
    'login getAppUUID registUserAndPatient phoneNumExistForLogin ifShowGuid checkPhoneNumDiff PhoneNumExist register registerThirdPartyUser bindThirdPartyUser changepwdByphone checkNameAndScd queryUserInfo updateUserAccountInfo updateUserAccountPhone updateUserHospital WXLogin loginPersonalization loginForQuillon telAppointLogin insuranceBackAppLogin updateUserView queryManagerInfo loginUserBySuper',
  [PATIENT]:
    'queryCustomPatient selectedCustomPatient updateSelectFlag addCustomPatient deleteCustomPatient updateCardByUserVsId queryBindCardNo updateCustomPatient queryCardList uploadPatientImage uploadPatientImageFromWx',
  [HOSPITAL]: 'queryHosConfig queryHospitalParam queryShowHelpActionC',
  'payment/action/PaymentActionC.jspx':
    'updateSmsClickFlag getIfMedicalInsurance getPaymentMethod getPayMethodForSuffCircle registNoAmountPay alipayPayment wxPayment prePayFee cleanOrderNo',
  'inHospitalPat/action/InHosPatientFeeActionC.jspx': 'getHospitalFeePermission queryPreChargePermission',
  'patientRecharge/action/PatientRechargeActionC.jspx': 'queryPatientCharge checkPatientRecharge',
  'patientwords/action/PatientWordsActionC.jspx': 'queryRegistJumpInfo',
  'CloudManagement/operation/action/OperationRecordsActionC.jspx': 'monitorRecords',
  'baidupush/action/AppPushActionC.jspx': 'registerBaiduPushUserActionC',
  'version/action/VersionManagerActionC.jspx': 'checkUserIsWhite',
  'user/action/QRCodeBusinessActionC.jspx': 'checkUserExist',
  'appoint/action/DoctorPatientRelationActionC.jspx': 'getDoctorPatientInfoActionC',
  'UserRoleManagementBackground/action/UserRoleManagementBackgroundActionC.jspx': 'queryAll',
  [CODES]: 'sendRegCheckCodeActionC requestVoiceCodeActionC',
  [LINK]: 'queryUserInfoStatus checkActivationCodeAndActivate checkActivationCodeAndRegistPatient',
  'config/action/ParamsystemActionC.jspx': 'querySysParams',
  'umeng/action/ChannelUserRegActionC.jspx': 'addChannelUser',
  'area/action/AreaHospitalActionImplC.jspx': 'queryProvince queryCity queryCityByName queryHospitalName',
  'apppay/action/PayActionC.jspx':
    'queryWxOpenIdByCode payHandle wxWebPay changePay healthCardPay queryCards sendRegCheckCodeActionC tppay',
  'healthAR/action/HealthARAction.jspx': 'DesCryptActionC',
  'sortquery/action/SortQueryActionC.jspx': 'getSortParams getSortDeptList getQueueDeptList getUserQueueList',
  'sortquery/action/QueuingActionC.jspx': 'getQueuingOfUserActionC getQueuingDeptActionC',
  'realname/action/GetPictureActionC.jspx': 'getWXConfig saveRealName queryErrorByIdNo',
  'medicalSecurity/action/MedicalSecurityActionC.jspx':
    'queryMedicalSecurityCardInfo getMessageCodeRequest signMedicalSecurityCard settlementRequest ownPayRequest ownPaySetStatusRequest',
  'drugstore/action/FetchDrugsActionC.jspx': 'fetchDrugs',
  'advertisement/action/AdvappActionC.jspx':
    'queryHomeAdvActionC queryHospitalIntroduceActionC getInsurancePageUrl',
  'messageCenter/action/MessageCenterActionC.jspx': 'queryMessageNum',
  'medicalGuideWindow/action/MedicalGuideWindowActionC.jspx':
    'queryActiveMedicalGuideWindowList deleteMedicalGuideWindowById',
  'multipleQuery/action/MultipleQueryActionC.jspx':
    'enterSelectDate queryMultipleInfo saveSearchHotInfo saveSearchKeyWord enterSearch',
  'triage/action/DiseaseGuideActionC.jspx': 'info deptInfo real bodyAndMain origin secondary disease',
  'triage/action/BodyPositionActionC.jspx': 'initBodyPosition',
  'triage/action/DeptClassificActionC.jspx': 'getSameCityHospitalDepts',
}

it('answers every operation, also when nothing is said with it', async () => {
  for (const [path, names] of Object.entries(operations))
    for (const op of names.split(' ')) {
      const { status } = await fetch(`/APP/${path}?op=${op}`)
      expect.soft(status, op).toBe(200)
    }
  for (const path of ['accountinfo/get/yx', 'accountinfo/get'])
    await fetch(`/hv_sufferers_circle/userManage/user/${path}`)
  expect([...unknown]).toEqual([])
})
