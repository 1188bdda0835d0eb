import { setFault } from '@demo/core/operations'
import { idNumber } from '@demo/world/accounts'
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { startTestApp } from '@/app/testing'
import type { CurrentUserRecord, UrlInfoParams } from '@/common/records'
import type { Params } from '@/screen_framework/router'
import type { DeptPatientRelationController } from './DeptPatientRelationController'
import type { DoctorPatientRelationController } from './DoctorPatientRelationController'
import type { RecordPatientInfoController } from './RecordPatientInfoController'

const phone = '13900139020'
const idNo = idNumber('1990-03-07', 2)
const hospital = { hospitalID: '2101', hospitalId: '2101', openId: 'new-open-id' }

let app: ReturnType<typeof startTestApp>
const memory = () => app.get('CacheServiceBus').getMemoryCache()
const toast = () => app.get('Overlays').toast?.content
const user = () => memory().get<CurrentUserRecord>('currentUserRecord')

beforeEach(async () => {
  app = startTestApp({ stored: { hospitalInfo: { id: '2101' } } })
  await app.pass()
})

/** What was sent with an operation, call by call. */
function watch(op: string) {
  const connect = vi.spyOn(app.get('HttpServiceBus'), 'connect')
  return () => connect.mock.calls.map(([{ params = {} }]) => params).filter((params) => params.op === op)
}

async function openPage(launch: UrlInfoParams, known: Params = {}) {
  memory().set('urlInfoParams', { ...hospital, ...launch })
  return app.go<DoctorPatientRelationController>('doctor_patient_relation', known)
}
const fill = (page: DoctorPatientRelationController, more: object = {}) =>
  Object.assign(page.patientInfo, {
    patientName: '王晓',
    phoneNumber: phone,
    idNo,
    msgCode: '123456',
    ...more,
  })
/** By somebody who taps twice. */
async function submit(page: { submit(): void }) {
  page.submit()
  page.submit()
  await app.pass(3000)
}

describe('the page of a hospital service', () => {
  it.each([
    [{ businessType: '2', skipRoute: 'index_hosp' }, '100002', 'index_hosp'],
    [{ businessType: '3', skipRoute: 'patient_card_recharge' }, '100003', 'patient_card_recharge'],
    [{ businessType: '8', skipRoute: 'consult_doctor_list' }, '100006', 'consult_doctor_list'],
    [{ businessType: '9', skipRoute: 'attending_doctor', registType: '1' }, '10', 'questionnaire_search'],
    // Registers once, also when the messaging app asks for it too.
    [{ businessType: '3', skipRoute: 'home->MAIN_TAB', isNeedAutoRegister: '1' }, '100003', 'home->MAIN_TAB'],
    [{ isNeedAutoRegister: '1', openid: 'o', wx_forward: 'consult_doctor_list' }, '7', 'consult_doctor_list'],
    [
      { isNeedAutoRegister: '1', openid: 'o', wx_forward: 'consult_doctor_list', businessType: '3' },
      '7',
      'consult_doctor_list',
    ],
  ])('registers for %j', async (launch, source, target) => {
    const page = await openPage(launch)
    const sent = watch('registUserAndPatient')
    fill(page)
    await submit(page)
    expect(sent()).toMatchObject([{ REGISTER_SOURCE: source, PHONE_NUMBER: phone, ID_NO: idNo }])
    expect([app.router.name, user()?.PHONE_NUMBER]).toEqual([target, phone])
    // Who comes back is not asked again.
    app.router.back()
    await app.pass()
    expect(app.router.name).toBe('home->MAIN_TAB')
  })

  it('hands the numbers that the hospital asks for to the target, and asks a known patient for nothing else', async () => {
    const known = {
      patientInfo: { OFTEN_NAME: '陈思远', ID_NO: idNo, PHONE: '13800138000' },
      retInfo: { USER_ID: '900006', PHONE_NUMBER: '13800138000', ID_NO: idNo },
      needsCard: true,
      target: { useNewPaymentInterface: true },
    }
    const page = await openPage({ businessType: '4', skipRoute: 'clinic_payment_revise' }, known)
    const sent = watch('registUserAndPatient')
    for (const [cardNo, complaint] of [
      ['', '请输入您的就诊卡号！'],
      ['卡1', '请输入正确的就诊卡号！'],
      ['1'.repeat(51), '请输入正确的就诊卡号！'],
    ]) {
      page.patientInfo.cardNo = cardNo
      page.submit()
      expect(toast()).toBe(complaint)
    }
    page.patientInfo.cardNo = '0010026718'
    await submit(page)
    expect(app.router.opened('clinic_payment_revise')).toMatchObject({
      queryObj: { patientId: '0010026718' },
      useNewPaymentInterface: true,
    })
    expect([sent(), user()?.USER_ID]).toEqual([[], '900006'])
  })

  it.each([
    ['12345', undefined, { guideNum: '12345' }],
    ['01234', false, { guideNum: '' }],
    ['1234', true, null],
  ])('with guide number %s, answered %s, sends %j', async (guideNum, answer, expected) => {
    const page = await openPage({ businessType: '3' })
    const sent = watch('registUserAndPatient')
    fill(page, { guideNum })
    page.submit()
    if (answer !== undefined) app.get('Overlays').popup?.close(answer)
    await app.pass(3000)
    expect(sent()).toMatchObject(expected ? [expected] : [])
  })

  it('does not register again whose patient could not be read', async () => {
    const page = await openPage({ businessType: '3', skipRoute: 'consult_doctor_list' })
    const sent = watch('registUserAndPatient')
    fill(page, { phoneNumber: `+86${phone}` })
    setFault('selectedCustomPatient', 'fail')
    await submit(page)
    expect(app.router.name).toBe('doctor_patient_relation')
    setFault('selectedCustomPatient', null)
    await submit(page)
    expect(sent()).toMatchObject([{ PHONE_NUMBER: phone }])
    expect(app.router.name).toBe('consult_doctor_list')
  })

  it('lets who has an account log in and stay logged in', async () => {
    const page = await openPage({
      businessType: '3',
      wx_forward: 'qrcode_skip_controller',
      skipRoute: 'consult_doctor_list',
    })
    page.toGoLogin()
    await app.pass()
    app.get('LoginService').doLogin({ user: '13800138000', pwd: 'demo123' }, undefined)
    await app.pass(3000)
    expect([app.router.name, memory().get('isLogin')]).toEqual(['consult_doctor_list', true])
  })
})

it("asks for the patient of a doctor's code in two steps", async () => {
  memory().set('urlInfoParams', { ...hospital, UUID: 'Q1', doctorCode: '2101011', skipRoute: 'doctor_info' })
  const first = await app.go<RecordPatientInfoController>('record_patient_idCard')
  expect([first.doctorInfo.doctorName, first.hosName]).toEqual(['许怀瑾', '北京澄湖医院'])
  first.patientInfo.idNo = idNo
  first.next()
  expect(toast()).toBe('请输入您的真实姓名')
  first.patientInfo.patientName = '王晓'
  first.next()
  const second = await app.go<RecordPatientInfoController>('record_patient_number')
  Object.assign(second.patientInfo, { phoneNumber: phone, msgCode: '123456' })
  second.readContract()
  await app.pass()
  app.router.back()
  await app.pass()
  const sent = watch('registUserAndPatient')
  await submit(second)
  expect(sent()).toMatchObject([{ REGISTER_SOURCE: '100001', NAME: '王晓', ID_NO: idNo }])
  expect(app.router.name).toBe('doctor_info')
})

describe('the page of a department', () => {
  const openDept = async (launch: UrlInfoParams = {}) => {
    memory().set('urlInfoParams', { ...hospital, registType: '1', deptType: '1', ...launch })
    return app.go<DeptPatientRelationController>('dept_patient_relation', { deptType: '1', isChild: 0 })
  }
  const find = async (page: DeptPatientRelationController) => {
    page.patientInfo.OFTEN_NAME = '许秋兰'
    page.clinicNo = '88012'
    await submit(page)
  }

  it('registers whom the department knows only with a code sent to their own phone', async () => {
    const page = await openDept()
    const sent = watch('registUserAndPatient')
    await find(page)
    await submit(page)
    expect([sent(), toast()]).toEqual([[], '请输入验证码！'])
    page.found!.loginNum = '123456'
    await submit(page)
    expect(sent()).toMatchObject([{ PHONE_NUMBER: '13700137001', DATE_OF_BIRTH: '1961-09-02', SEX: 2 }])
    expect(app.router.name).toBe('questionnaire_search')
    expect(app.router.opened('questionnaire_search')).toMatchObject({ deptType: '1', clinicNo: '88012' })
  })

  it('adds the patient to the account of who is logged in', async () => {
    app.get('LoginService').doLogin({ user: '13800138000', pwd: 'demo123' }, undefined)
    await app.pass(3000)
    const page = await openDept()
    await find(page)
    page.found!.loginNum = '123456'
    await submit(page)
    expect(memory().get('currentCustomPatient')).toMatchObject({ OFTEN_NAME: '许秋兰' })
    expect([app.router.name, user()?.PHONE_NUMBER]).toEqual(['questionnaire_search', '13800138000'])
  })

  it.each([
    [{ PHONE: '' }, '请输入您的手机号码'],
    [{ ID_NO: '' }, '请输入您的身份证号码'],
    [{ ID_NO: '123' }, '身份证格式错误！'],
    [{ ID_NO: '', IS_CHILD: true }, '请选择出生日期'],
    [{ loginNum: '' }, '请输入验证码！'],
    [{ ID_NO: '', IS_CHILD: true, CLINIC_DATE: '2024-01-05' }, '请选择性别！'],
  ])('asks for everything of whom it does not know: %j', async (typed, complaint) => {
    const page = await openDept()
    page.patientInfo.OFTEN_NAME = '无名'
    page.clinicNo = '1'
    await submit(page)
    Object.assign(page.patientInfo, { PHONE: phone, ID_NO: idNo, loginNum: '123456', ...typed })
    const sent = watch('registUserAndPatient')
    page.submit()
    expect([toast(), sent()]).toEqual([complaint, []])
  })
})
