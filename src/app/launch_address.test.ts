import { describe, expect, it, vi } from 'vitest'
import type { InjectionName } from '@/screen_framework/injector'
import { aesEncrypt } from '@/vumo_framework/cipher'
import { memoryStore } from '@/vumo_framework/VumoCacheService'
import { CACHE_CONSTANTS } from './CACHE_CONSTANTS'
import { DeploymentConfig } from './DeploymentConfig'
import { isInsurancePage, keptOpenId, serverBaseAt, takeLaunchAddress, withoutLogin } from './launch_address'
import { isLinkUsedUp, isOpenedByLink, KEPT_ADDRESS, notePerson, personOfPage } from './launch_link'
import { LAUNCH_PARAMS, LAUNCH_PATHS } from './launch_params'
import { startTestApp } from './testing'

type HandOver = [service: InjectionName, fields: object]
const HOME = '/home->MAIN_TAB'
const messageLink =
  'userSource=0&PublicServiceType=020000&wxPublicService=1&openId=o1&userId=7&userVsId=8&messagePkValue=55'

describe('a launch address', () => {
  const cases: [address: string, startPath: string, ...handOvers: HandOver[]][] = [
    ['', HOME],
    ['#/login', HOME],
    ['#/center-%3EMAIN_TAB', '/center-%3EMAIN_TAB'],
    ['#/my_health_archive?state=my_health_archive', '/my_health_archive?state=my_health_archive'],
    ['?a=%E4%zz&&=&wx_forward=a=b#/%', HOME],

    ['?wx_forward=home#/center->MAIN_TAB', HOME],
    ['?wx_forward=medicalGuide#/', '/zerede->MAIN_TAB/medicalGuide'],
    ['?wx_forward=message_main#/', '/message->MAIN_TAB'],
    ['?wx_forward=medication_push&zenthMsgType=1#/', '/message->MAIN_TAB'],
    ['?wx_forward=satisfaction_menu.satisfaction_doctor#/', '/satisfaction_menu/satisfaction_doctor'],
    ['?wx_forward=login', HOME],
    ['?varnelAppQuickEvaluated=triageMain#/', '/triageMain', ['LoginService', { fromVarnel: true }]],

    [
      '?wx_forward=hospital_navigation&hospitalID=2101&deptName=%E5%86%85%E7%A7%91#/',
      '/hospital_navigation',
      ['Router', { startRecord: { fixedPositionInfro: { HOSPITAL_ID: '2101', DEPT_NAME: '内科' } } }],
    ],
    [
      '?wx_forward=consult_doctor_list&deptCode=1&deptName=100%25%zz#/',
      '/consult_doctor_list',
      ['Router', { startRecord: { defaultDept: { code: '1', name: '100%25%zz' } } }],
    ],
    ['?wx_forward=hospital_selector#/', '/hospital_selector'],
    ['?wx_forward=abouthelv_feedback#/', '/abouthelv/newFeedback'],
    ['?wx_forward=goods&goodsInfo=tea#/', '/goods', ['Router', { shown: { record: { goodsInfo: 'tea' } } }]],
    [
      '?wx_forward=insuranceInfoConfirm&riskCode=R1#/',
      '/insuranceWeb',
      ['LaunchHandlingService', { riskData: { page: 'insuranceInfoConfirm', riskCode: 'R1' } }],
    ],
    [
      '?wx_forward=login&riskUrl=https://insurance.test/a$@$b!@!1*@*c!@!2@@top#/',
      '/login',
      ['Router', { startRecord: { insuranceUrl: 'https://insurance.test/a?b=1&c=2#top' } }],
    ],
    ['?wx_forward=login&riskUrl=https://elsewhere.test/#/', '/login', ['Router', { startRecord: {} }]],

    [
      `?wx_forward=report_reminder&patientType=1&hospitalID=2101&${messageLink}#/`,
      '/report_reminder',
      ['Router', { startRecord: { messageId: '55' } }],
      [
        'LoginService',
        {
          isWeiXinReqFlag: 1,
          wxParamObj: { wxUserId: '7', wxHospitalId: '2101', wxRecord: { messageId: '55' } },
        },
      ],
    ],
    [
      `?wx_forward=report_reminder&patientType=0&hospitalId=2101&${messageLink}#/`,
      '/report_reminder',
      ['Router', { startRecord: {} }],
      ['LoginService', { isWeiXinReqFlag: 0 }],
    ],
    [
      '?isShortMessageUrl=2&hospitalID=2101&name=%E6%9D%8E#/',
      '/regist',
      ['LoginService', { isShortMesReqFlag: 2, smParamObj: { smHospitalId: '2101', smName: '李' } }],
    ],
    ['?isShortMessageUrl=1&hospitalId=2101&userId=7#/', HOME, ['LoginService', { isShortMesReqFlag: 0 }]],
  ]

  it.each(cases)('%s starts at %s', (address, startPath, ...handOvers) => {
    DeploymentConfig.INSURANCE_HOSTS = ['insurance.test']
    const app = startTestApp({ path: address })
    expect(app.router.startPath).toBe(startPath)
    for (const [service, fields] of handOvers) expect(app.get(service)).toMatchObject(fields)
  })

  it.each([
    [
      '#/telappoint/2101/13800000000/9/key',
      '/tel_appointment',
      'telUserInfo',
      { HOSPITAL_ID: '2101', PHONE_NUMBER: '13800000000', TEL_USER_ID: '9', KEY: aesEncrypt('key') },
    ],
    [
      '?telappoint/2101/13800000000/9#/tel_appointment',
      '/tel_appointment',
      'telUserInfo',
      { HOSPITAL_ID: '2101', PHONE_NUMBER: '13800000000', TEL_USER_ID: '9' },
    ],
    [
      '#/insuranceToAPP/r/2101/1/2/3',
      '/insurance_back_app',
      'insuranceUserInfo',
      {
        APP_ROUTER: 'r',
        HOSPITAL_ID: '2101',
        REG_ID: '1',
        T_USER_ID: '2',
        USERVS_ID: '3',
        URL_SOURCE: 'insurance',
      },
    ],
    ['#/telappoint/2101/13800000000', HOME, 'telUserInfo', null],
    ['#/insuranceToAPP/r/2101/1/2', HOME, 'insuranceUserInfo', null],
    ['?wx_forward=home#/telappoint/2101/13800000000/9', HOME, 'telUserInfo', null],
  ])('%s names a user for %s', (path, startPath, key, user) => {
    const app = startTestApp({ path, stored: { hospitalInfo: { id: '2201' } } })
    const storage = app.get('CacheServiceBus').getStorageCache()
    expect(app.router.startPath).toBe(startPath)
    expect(storage.get(key)).toEqual(user)
    expect(storage.get('hospitalInfo')).toMatchObject({ id: '2201' })
  })
})

it.each([
  '?wx_forward=home&client=c&credentials=SECRET&phoneNumber=1#/',
  '?userSource=1&quillonhomepwd=SECRET#/',
  '?telappoint/2101/13800000000/9/SECRET',
  '?insuranceToAPP/r/2101/1/2/3/13800000000/SECRET#/',
  '?wx_forward=message_skip_controller&userId=SECRET&userVsId=SECRET#/',
  '?wx_forward=home&openid=SECRET&isNeedAutoRegister=1#/',
  '?wx_forward=qrcode_skip_controller&businessType=3&openId=SECRET#/',
])('the address bar shows no secret of %s, but a reload before the log-off finds it', (path) => {
  const { get } = startTestApp({ path })
  expect(location.href).not.toContain('SECRET')
  expect(takeLaunchAddress()).toContain(path.split('#')[0])
  get('LoginService').logoff({ isOfEntry: true })
  expect(takeLaunchAddress()).toContain(path.split('#')[0])
  get('LoginService').logoff()
  expect(takeLaunchAddress()).toBe(location.href)
})

const named = Object.entries<readonly string[]>(LAUNCH_PARAMS)
  .filter(([, meanings]) => meanings.length)
  .map(([name]) => `?wx_forward=home&hospitalID=2101&${name}=SOMEBODY#/`)
const paths = Object.entries(LAUNCH_PATHS).map(
  ([path, parts]) => `?${path}/${Object.keys(parts).fill('SOMEBODY').join('/')}#/`,
)
it.each([...named, ...paths])('after a log-off a reload of %s finds nobody', async (path) => {
  const first = startTestApp({ path })
  await first.pass()
  first.get('LoginService').logoff()
  const { get, pass, router } = startTestApp({ isReload: true })
  await pass()
  // The messaging app's own name for whoever holds the phone stays for its payments.
  get('CacheServiceBus').getMemoryCache().remove(CACHE_CONSTANTS.MEMORY_CACHE.CURRENT_USER_OPEN_ID)
  const { wxParamObj, smParamObj } = get('LoginService')
  const found = [memoryStore.entries, { ...localStorage }, router.startRecord, wxParamObj, smParamObj]
  expect(JSON.stringify(found)).not.toContain('SOMEBODY')
})

describe('once somebody has logged in or off by hand, a reload', () => {
  const own = { userSource: '0', PublicServiceType: '020000', wxPublicService: '1', patientType: '1' }
  const message = { wx_forward: 'report_reminder', hospitalID: '2101', openId: 'o1', userVsId: '8', ...own }

  it.each([
    ['logs in nobody whom a partner names', { wx_forward: 'goods', client: 'c', credentials: 's' }, 'goods'],
    ['logs nobody off for a code', { wx_forward: 'qrcode_skip_controller', businessType: '6' }, 'home'],
    ['logs nobody off for an insurance page', { wx_forward: 'login', riskUrl: 'https://a.test/' }, 'home'],
    ['shows a message to its own user', { ...message, userId: '7' }, 'report_reminder'],
    ['shows nobody the message of somebody else', { ...message, userId: '9' }, 'home'],
  ])('%s', (_, params, target) => {
    const left = withoutLogin({ params, appParams: {} }, 7).params
    expect(left).toMatchObject({ wx_forward: target })
    expect(left).not.toHaveProperty('client')
  })

  it('finds nothing of who has logged off, though the history does', () => {
    const { get } = startTestApp({ path: '?wx_forward=home&hospitalID=2101&name=SECRET&inpNo=SECRET#/' })
    const address = location.href
    get('LoginService').logoff()
    history.replaceState({ at: 0 }, '', address)
    expect(takeLaunchAddress()).not.toContain('SECRET')
    expect(takeLaunchAddress()).toContain('hospitalID=2101')
    history.replaceState({ at: 0 }, '', address)
    dispatchEvent(new PopStateEvent('popstate'))
    expect(location.href).not.toContain('SECRET')
    history.replaceState(null, '', address)
    expect(takeLaunchAddress()).toContain('SECRET')
  })

  it('still has the open id, which a link that is opened anew does not', () => {
    const { get } = startTestApp({ path: '?wx_forward=home&openid=o1&isNeedAutoRegister=1#/' })
    get('LoginService').logoff()
    history.replaceState({ at: 0 }, '')
    expect(takeLaunchAddress()).not.toContain('o1')
    expect([isLinkUsedUp(), keptOpenId()]).toEqual([true, 'o1'])
    history.replaceState(null, '')
    takeLaunchAddress()
    expect([isLinkUsedUp(), keptOpenId()]).toEqual([false, ''])
  })
})

it('a message link asks a newcomer for the login at once, not for a hospital first', async () => {
  const link = `?wx_forward=report_reminder&patientType=1&hospitalID=2101&${messageLink}#/`
  const app = startTestApp({ path: link })
  await app.pass(3000)
  expect(app.router.name).toBe('login')
})

it('a message about doctors leads to them whoever logs in for it', async () => {
  const link = `?wx_forward=consult_doctor_list&pushType=34&deptCode=1&patientType=1&hospitalID=2101&${messageLink}#/`
  const app = startTestApp({ path: link })
  await app.pass(3000)
  const login = app.get('LoginService')
  login.doLogin({ user: '13800138030', pwd: 'demo123' }, () => login.afterLogin())
  await app.pass(3000)
  expect(app.router.name).toBe('consult_doctor_list')
  expect(app.router.opened('consult_doctor_list').defaultDept).toMatchObject({ code: '1' })
  expect(app.router.behind).toBe('home->MAIN_TAB')
})

it.each([
  ['10.0.0.1:8080', 'https://h.test/APP/', 'https://10.0.0.1:8080/APP/'],
  ['http://10.0.0.1:8080', 'https://h.test:1/APP/', 'http://10.0.0.1:8080/APP/'],
  ['other.test', 'https://h.test:9000/APP/', 'https://other.test:9000/APP/'],
  ['other.test', 'https://h.test/APP/', 'https://h.test/APP/'],
  ['10.0.0.1:8080@evil.test', 'https://h.test/APP/', 'https://h.test/APP/'],
  ['%', 'https://h.test/APP/', 'https://h.test/APP/'],
  [undefined, 'https://h.test/APP/', 'https://h.test/APP/'],
  ['10.0.0.1:8080', '', ''],
])('the launch parameter address %s moves %s to %s', (address, base, moved) => {
  expect(serverBaseAt(address, base, ['10.0.0.1:8080', 'other.test:9000'])).toBe(moved)
})

it.each([
  ['https://insurance.test/a?b=1', true],
  ['https://insurance.test:444/', false],
  ['http://insurance.test/', false],
  ['http://plain.test/a', true],
  ['https://plain.test/', false],
  ['https://insurance.test@evil.test/', false],
  ['javascript:alert(1)//insurance.test', false],
  ['/insurance.test', false],
])('%s is an insurance page: %s', (address, isKnown) => {
  expect(isInsurancePage(address, ['insurance.test', 'http://plain.test'])).toBe(isKnown)
})

it('a page of others that leads its frame to the app neither logs anybody in nor leaves a link behind', () => {
  const frame = document.createElement('iframe')
  frame.setAttribute('sandbox', 'allow-scripts')
  vi.stubGlobal('frameElement', frame)
  try {
    const { get, router } = startTestApp({
      path: '?wx_forward=message_skip_controller&userId=9#/message_skip_controller',
    })
    expect([router.startPath, get('Current').launch]).toEqual([HOME, {}])
    expect(isOpenedByLink()).toBe(false)
    expect(sessionStorage.getItem(KEPT_ADDRESS)).toBeNull()
  } finally {
    vi.unstubAllGlobals()
  }
})

it('a link that is opened in a frame of the app leaves the page around it its patient', () => {
  notePerson('1', '2')
  history.replaceState(null, '', '?wx_forward=home#/')
  vi.stubGlobal('frameElement', document.createElement('iframe'))
  try {
    takeLaunchAddress()
    expect(personOfPage('1')).toBeUndefined()
  } finally {
    vi.unstubAllGlobals()
  }
  expect(personOfPage('1')).toBe('2')
})
