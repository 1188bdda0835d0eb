/*
 * Tests the extra details a booking demands of a patient, and the patient detail page where a
 * picture is saved and an insurance card bound. The first half feeds ExpandInfo a server reply, a
 * person and perhaps a place, then reads what it refuses or would send. The second half starts a
 * whole test app, seeds its memory cache and drives the controllers through the router. There the
 * demo accounts play the server, so a save is checked both in them and in the cache.
 */
import { setFault } from '@demo/core/operations'
import { accounts } from '@demo/world/accounts'
import { beforeEach, describe, expect, it } from 'vitest'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { startTestApp } from '@/app/testing'
import type { CityRecord, CustomPatient } from '@/common/records'
import type { BindMSCardController } from './BindMSCardController'
import type { CommPatientDetailController } from './CommPatientDetailController'
import { ExpandInfo, type ExpandReply } from './ExpandInfo'

const thisYear = new Date().getFullYear()
const adult: CustomPatient = { ID_NO: '999001199003070026', DATE_OF_BIRTH: '1990-03-07' }
/**
 * Born on January 1, child(10) has turned ten on whatever day the test runs. A fixed year would
 * let the child grow past the age limit of 14 used below.
 */
const child = (age: number): CustomPatient => ({ ID_NO: 'XNSF1', DATE_OF_BIRTH: `${thisYear - age}-01-01` })
const place = (CITY_CODE: string, PLACE_CODE = '') => ({ CITY_CODE, PLACE_CODE }) as CityRecord

describe('what a booking asks', () => {
  // Nothing can be read before take has run, so this hands back an info that has already taken the
  // reply.
  function ask(reply: ExpandReply, person = adult, located?: CityRecord) {
    const info = new ExpandInfo(true)
    info.take(reply, person, located)
    return info
  }

  // The wanted codes arrive as text, number, array or comma list, and all these forms must be
  // understood. With CHILDREN_AGE_SHOW at 14, code 5 asks for a parent's name at ten but not at
  // twenty, while code 4 asks a ten-year-old nothing. An undefined message means that the booking
  // may go on.
  it.each([
    [{ PATIENT_EXT_INFO: '2' }, adult, '请填写详细地址并且不要大于50个字。'],
    [{ PATIENT_EXT_INFO: [3] }, adult, '请填写职业信息并且不要大于50个字。'],
    [{ PATIENT_EXT_INFO: 3, OCCUPATIONS_LIST: [{ ITEM_NAME: '教师' }] }, adult, '请选择职业。'],
    [{ PATIENT_EXT_INFO: '3,4' }, adult, '请选择是否结婚。'],
    [{ PATIENT_EXT_INFO: '5', CHILDREN_AGE_SHOW: 14 }, child(10), '请填写家长姓名并且不要大于50个字。'],
    [{ PATIENT_EXT_INFO: '4', CHILDREN_AGE_SHOW: 14 }, child(10), undefined],
    [{ PATIENT_EXT_INFO: '5', CHILDREN_AGE_SHOW: 14 }, child(20), undefined],
    [{ PATIENT_EXT_INFO: 0 }, adult, undefined],
  ])('%j is complete or not', (reply, person, message) => {
    expect(ask(reply, person).refusal?.[1]).toBe(message)
  })

  it.each([
    ['330106', '', '浙江省-杭州市-西湖区'],
    // Municipalities are located by their district.
    ['110105', '', '北京市-北京市-朝阳区'],
    ['810100', '810101', '香港特别行政区'],
    ['0000000', '', null],
  ])('takes the place %s%s by its names in the table', async (city, district, text) => {
    const info = ask({ PATIENT_EXT_INFO: '2' }, adult, place(city, district))
    // The pause is in real time and leaves room for a lookup of names still under way after take.
    // An unknown code ends as null rather than as a partial text.
    await new Promise((resolve) => setTimeout(resolve, 200))
    expect(info.toSend('1')).toMatchObject({ PRESENT_ADDRESS: text, BIRTH_ADDRESS: null })
  })

  it('sends no place that nobody asked for, and none of birth beside an ID number', () => {
    const known = { BIRTH_PROVINCE_CODE: '330000', BIRTH_PROVINCE_NAME: '浙江省', OCCUPATION: '教师' }
    const info = new ExpandInfo(false)
    info.take({ PATIENT_EXT_INFO: '1,2', EXPAND_INFO: known }, adult, place('330106'))
    // toEqual compares the whole object, so the known occupation or the located place would fail
    // the test if either were sent without being asked for.
    expect(info.toSend('1')).toEqual({ USER_VS_ID: '1', LIVE_PROVINCE_CODE: -1 })
    const asked = ask({ PATIENT_EXT_INFO: '1,3', EXPAND_INFO: known })
    expect(asked.toSend('1')).toMatchObject({ BIRTH_PROVINCE_CODE: null, OCCUPATION: '教师' })
    // The same reply gives a birth address here because this child's ID_NO is no real number,
    // whereas the adult above has one and gets null for the birth province.
    expect(ask({ PATIENT_EXT_INFO: '1', EXPAND_INFO: known }, child(3)).toSend('1')).toMatchObject({
      BIRTH_ADDRESS: '浙江省',
    })
  })
})

describe("in a patient's data", () => {
  let app: ReturnType<typeof startTestApp>
  const me = () => accounts.value[0].patients[0]
  const toast = () => app.get('Overlays').toast?.content
  const popup = () => app.get('Overlays').popup
  const memory = () => app.get('CacheServiceBus').getMemoryCache()
  const current = () => memory().get<CustomPatient>(CACHE_CONSTANTS.MEMORY_CACHE.CURRENT_CUSTOM_PATIENT)

  beforeEach(async () => {
    app = startTestApp({ stored: { hospitalInfo: { id: '2101' } } })
    await app.pass()
    memory().set(CACHE_CONSTANTS.MEMORY_CACHE.CURRENT_USER_RECORD, { ...accounts.value[0].record })
    memory().set(CACHE_CONSTANTS.MEMORY_CACHE.IS_LOGIN, true)
    // The cache gets a copy of the demo patient. With a shared object, a change on the server side
    // would show up in the cache by itself and the comparisons below would prove nothing.
    memory().set(CACHE_CONSTANTS.MEMORY_CACHE.CURRENT_CUSTOM_PATIENT, { ...me() })
    app.router.go('custom_patient')
  })
  const open = () => app.go<CommPatientDetailController>('comm_patient_detail')

  it('a new picture is sent with the save; when that fails the page stays for another try', async () => {
    const detail = await open()
    // The two bytes in front are the JPEG start marker. With 9000 more there are 9002 bytes, which
    // base64 turns into 3001 groups of four, 12004 characters.
    const src = `data:image/jpeg;base64,${btoa('\xff\xd8' + 'x'.repeat(9000))}`
    detail.picture = { address: src, src }
    setFault('uploadPatientImage', 'fail')
    const save = async () => {
      detail.submit()
      // submit is not awaited, so time is passed until the controller reports that it is idle,
      // however many requests the save takes.
      while (detail.sending.isBusy) await app.pass()
    }
    await save()
    expect([toast(), app.router.name]).toEqual(['上传头像失败请重试！', 'comm_patient_detail'])
    setFault('uploadPatientImage', null)
    await save()
    expect([me().IMAGE_PATH, current()?.IMAGE_PATH]).toEqual(['/demo/photo/1', '/demo/photo/1'])
    expect(app.router.name).toBe('custom_patient')
  })

  it('an insurance card is bound with a digest of its password, past the page to where that came from', async () => {
    const detail = await open()
    expect(detail.healthCard).toBe('未绑定')
    detail.toBindinsuredCard()
    const form = await app.go<BindMSCardController>('bindMSCard')

    form.userInfo.insuranceCardNum = 'bad'
    form.getValidateNum()
    await app.pass(500)
    // A malformed number is turned down without locking the countdown, so the user can correct it
    // and ask again at once.
    expect([toast(), form.countdown.isLocked]).toEqual(['医保卡号不正确，请核对后重新输入', false])
    Object.assign(form.userInfo, { insuranceCardNum: 'A12345678', validationNum: '123456' })
    form.doBindInsuranceCard()
    // No time has passed since the call, so the empty password is noticed before any answer could
    // have come.
    expect(toast()).toBe('请输入密码！')
    form.userInfo.insuranceCardPassword = '888888'
    form.doBindInsuranceCard()
    await app.pass()
    expect([toast(), app.router.name]).toEqual(['请稍后查询绑定状态！', 'custom_patient'])

    // The binding is not settled when the page closes. Only after this wait does a newly opened
    // page show the card as bound, and a further attempt then stays where it is.
    await app.pass(15_000)
    const later = await open()
    expect(later.healthCard).toBe('已绑定')
    later.toBindinsuredCard()
    expect([toast(), app.router.name]).toEqual(['您的医保卡已绑定成功！', 'comm_patient_detail'])
  })

  it('the reason of a failed binding is shown as text', async () => {
    const detail = await open()
    detail.insuranceCard = { STATUS: '0000', ERROR_MSG: '<b>停用</b>' }
    detail.toBindinsuredCard()
    // The popup text carries real line breaks as markup, so the server's reason has to be escaped
    // before it is put in. Turning each < into &lt; is enough to keep the tag from taking effect.
    expect(popup()?.spec.content).toBe(
      '您的医保卡绑定失败，失败原因：<br>&lt;b>停用&lt;/b>。<br>是否重新绑定？',
    )
  })
})
