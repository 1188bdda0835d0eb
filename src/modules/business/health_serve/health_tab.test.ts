/*
 * Tests the health tab through a test app: its nurse entries, pictures and insurance offer, and
 * the loading of the health-information page. Most cases go through `open()`, which prepares the
 * caches and system settings, opens the tab and hands back helpers that read its present state.
 * The tests then act on the controller directly and judge the outcome by the router's state or the
 * toast. `DeploymentConfig` is shared by the cases, so whatever a case changes there has to be
 * undone afterwards.
 */
import { systemParams } from '@demo/operations/system'
import { accounts } from '@demo/world/accounts'
import { afterEach, describe, expect, it, vi } from 'vitest'
import { DeploymentConfig } from '@/app/DeploymentConfig'
import { startTestApp } from '@/app/testing'
import type { HealthConsultationListController } from './HealthConsultationListController'
import type { HealthController } from './HealthController'
import type { HealthNurseServiceController } from './HealthNurseServiceController'

const TAB = 'health->MAIN_TAB'
// The edition sits in a shared module object, so without this reset the value of one case would
// leak into the next.
afterEach(() => {
  DeploymentConfig.BRANCH_VER_CODE = '00'
})

/**
 * Everything is in place before `app.go`, so the controller meets the source, the login and the
 * settings when it is built. Without `isLogin` no user or patient is stored.
 */
async function open({ userSource = '', isLogin = false, params = {} } = {}) {
  const app = startTestApp({ stored: { hospitalInfo: { id: '2101' } } })
  const memory = app.get('CacheServiceBus').getMemoryCache()
  memory.set('currentUserSource', userSource)
  if (isLogin) {
    const [{ record, patients }] = accounts.value
    memory.set('isLogin', true)
    memory.set('currentUserRecord', record)
    memory.set('currentCustomPatient', patients[0])
  }
  Object.assign(systemParams.value, params)
  const tab = await app.go<HealthController>(TAB)
  // Reads the toast on each call, so that a test sees the one that its last action brought.
  const toast = () => app.get('Overlays').toast?.content
  return { app, memory, tab, toast, names: () => tab.nurseEntries.map(({ name }) => name) }
}

describe("the nurses' services", () => {
  const off = { DIAGNOSIS_SWITCH: '0', CUS_SERVICE_SWITCH: '0' }
  it.each([
    ['', {}, ['护士陪诊', '护士咨询', '护士上门']],
    ['', { SECURE_KEY: 'null' }, ['护士陪诊', '护士上门']],
    ['', { DIAGNOSIS_URL_WEIXIN: '' }, ['护士咨询', '护士上门']],
    ['4001', {}, ['健康咨询', '护士上门']],
    ['3', { DIAGNOSIS_SWITCH: '0' }, ['健康咨询']],
    ['3', off, []],
  ])('for users of the source "%s" with %o are %o', async (userSource, params, expected) => {
    const { app, tab, names, toast } = await open({ userSource, params })
    expect(names()).toEqual(expected)
    tab.goNurseService()
    // With no services the tab must stay open and explain itself in a toast. The case ends here,
    // as there is no list to compare.
    if (!expected.length) return expect([app.router.name, toast()]).toEqual([TAB, '该功能暂不可用'])
    const page = await app.go<HealthNurseServiceController>('health_nurse_service')
    expect(page.entries.map(({ name }) => name)).toEqual(expected)
  })

  it.each([
    [false, '00', ['login', 'login', 'homeWeb']],
    [true, '00', ['homeWeb', 'homeWeb', 'homeWeb']],
    [true, '54', [TAB, 'homeWeb', 'homeWeb']],
  ])('of a user (logged in: %s) in edition %s lead to %o', async (isLogin, edition, states) => {
    const { app, tab } = await open({ isLogin })
    // Changed only after the tab was opened, so the entries have to look at the edition when they
    // are tapped.
    DeploymentConfig.BRANCH_VER_CODE = edition
    for (const [at, state] of states.entries()) {
      // The entry and the expected state share a position: in edition 54 the first entry stays on
      // the tab, while the second and third reach `homeWeb`.
      tab.nurseEntries[at].open()
      expect(app.router.name).toBe(state)
      // Back to the tab, so that the next check cannot pass on the screen which the previous entry
      // opened.
      await app.go(TAB)
    }
  })
})

describe('the pictures', () => {
  // Takes the address paired with a screen from the configuration, so the cases follow it when it
  // changes.
  const at = (state: string) => DeploymentConfig.ADVERT_SCREENS.find(([screen]) => screen === state)![1]
  it.each([
    [{ web_url: 'https://a.test/' }, 'homeWeb'],
    [{ web_url: at('crowdFunding') }, 'crowdFunding'],
    [{ web_url: at('pthisis') }, 'pthisis'],
    [{ id: '103' }, 'homeHtml'],
  ])('%o leads to %s', async (slide, state) => {
    const { app, tab } = await open()
    // In this edition the picture leads nowhere. The same picture is tapped again under 00, which
    // shows that the edition made the difference.
    DeploymentConfig.BRANCH_VER_CODE = '01'
    tab.viewHospitalDetail({ url: 'a.png', ...slide })
    expect(app.router.name).toBe(TAB)
    DeploymentConfig.BRANCH_VER_CODE = '00'
    tab.viewHospitalDetail({ url: 'a.png', ...slide })
    expect(app.router.name).toBe(state)
  })

  it('begin with the marketing picture', async () => {
    const { app, tab } = await open()
    expect(tab.slideboxData.map(({ adv_name }) => adv_name)).toEqual([
      '家庭药箱 按需搭配',
      '护士上门 温暖到家',
      '一份保障 全家安心',
      '睡个好觉',
    ])
    tab.viewHospitalDetail(tab.slideboxData[0])
    expect(app.router.opened('precisionMarketing').PM_BUSINESS_ID).toBe('31')
  })
})

it.each([
  ['true', true],
  ['false', false],
])('offers the insurance when its switch is %s', async (RISK_SWITCH, isOffered) => {
  const { app, tab } = await open({ isLogin: true, params: { RISK_SWITCH } })
  expect(tab.withMyInsurance).toBe(isOffered)
  if (!isOffered) return
  tab.HealthInsurance()
  await app.pass()
  expect(app.router.name).toBe('homeWebNoTitle')
})

it('the health-information site is asked for without the tab, and once more when that failed', async () => {
  const app = startTestApp()
  await app.pass()
  // Emptied so that the page has to ask for the address itself.
  app.get('HomeService').HEALTH_URL = ''
  // Only the first call fails; the retry below reaches the real method, which fills `HEALTH_URL`.
  vi.spyOn(app.get('HomeService'), 'getNetParams').mockImplementationOnce((_, onError) => onError!())
  const { page } = await app.go<HealthConsultationListController>('health_consultation_list')
  expect(page.status.state).toBe('failed')
  page.status.retry!()
  await app.pass()
  expect(page.data).toMatch(/^http.*\/appHealthInfo\/$/)
})
