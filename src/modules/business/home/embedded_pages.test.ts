/*
 * Tests the `homeWeb` page inside a started test app: the title and address it gets for a mode or
 * an advert, what the partner is told about the user, and how a refusal and a campaign address are
 * handled. `start` prepares an app with a stored hospital and, on request, a logged-in demo
 * account; its `open` enters the page with a mode. The tests then read the returned controller or
 * the requests that were sent.
 */
import { setFault } from '@demo/core/operations'
import { accounts } from '@demo/world/accounts'
import { expect, it, vi } from 'vitest'
import { startTestApp } from '@/app/testing'
import type { HomeWebController } from './HomeWebController'

function start(isLogin = false) {
  const app = startTestApp({
    stored: { hospitalInfo: { id: '2101', name: '北京澄湖医院', cityCode: '110105' } },
  })
  const memory = app.get('CacheServiceBus').getMemoryCache()
  if (isLogin) {
    memory.set('isLogin', true)
    memory.set('currentUserRecord', accounts.value[0].record)
  }
  const open = (withTheDiagnosis: number) => app.go<HomeWebController>('homeWeb', { withTheDiagnosis })
  return { app, memory, open }
}
const topicOf = ({ page }: HomeWebController) => new URL(page.data!).searchParams.get('topic')

// Each row holds the mode, the expected title and the expected topic in the address; modes 1 and 3
// share theirs.
it.each([
  [1, '护士陪诊', '护士陪诊'],
  [3, '护士陪诊', '护士陪诊'],
  [5, '治疗陪护', '治疗陪护'],
  [6, '护士上门', '护士上门'],
])('mode %i shows %s, also after an advert', async (mode, title, topic) => {
  const { app, open } = start()
  const ADV_DATA = { ADV_LOCAL: 'https://advert.test/', ADV_NAME: '睡个好觉' }
  // The advert is opened first on purpose: if its name or address stayed behind, the checks on the
  // service below would fail.
  const advert = await app.go<HomeWebController>('homeWeb', { ADV_DATA })
  expect([advert.advName, advert.page.data]).toEqual(['睡个好觉', 'https://advert.test/'])
  const service = await open(mode)
  expect([service.advName, topicOf(service)]).toEqual([title, topic])
})

it('the nurses are told who asks by a signature over the plain values', async () => {
  const { app, memory, open } = start(true)
  const { USER_ID } = accounts.value[0].record
  // The first name holds a space and '&', which would cut the query short if it were not encoded.
  // The missing name has to arrive as empty text, not as 'undefined'.
  for (const name of ['陈 & 远', undefined]) {
    await app.go('home->MAIN_TAB')
    memory.set('currentCustomPatient', { OFTEN_NAME: name })
    const { searchParams } = new URL((await open(2)).page.data!)
    const { userId, userName, timestamp, signature } = Object.fromEntries(searchParams)
    expect([userId, userName]).toEqual([`HV_APP_${USER_ID}`, name ?? ''])
    // `searchParams` has already decoded the values, so this hash covers the plain text; a
    // signature made over the encoded name would not match.
    expect(signature).toBe(app.get('Md5UtilService').md5(`demo${timestamp}${userId}${userName}`))
  }
})

it('a guest tells the partner nothing of themselves', async () => {
  const { open } = start()
  // The spy only records, requests still go through. It has to be set before the page opens.
  const asked = vi.spyOn(globalThis, 'fetch')
  await open(6)
  const address = asked.mock.calls.map(([url]) => String(url)).find((url) => url.includes('Tendra'))!
  const { searchParams } = new URL(address)
  // `get` returns null for a parameter that is absent, so the two nulls prove that those names are
  // not sent at all, not even blank.
  expect(
    ['goodsType', 'tag', 'isLog', 'ID_NO', 'HOSPITAL_NAME'].map((name) => searchParams.get(name)),
  ).toEqual(['2', '8', '0', null, null])
})

it('says why there is no page, and asks again', async () => {
  const { app, open } = start()
  setFault('DealDiagnosisUrlFromSysParam', 'refuse')
  const { page } = await open(1)
  expect([page.data, page.status.state]).toEqual([null, 'refused'])
  // The fault is lifted before the retry, which would otherwise be refused again.
  setFault('DealDiagnosisUrlFromSysParam', null)
  page.status.retry!()
  await app.pass()
  expect(page.data).toMatch(/^http/)
})

// A logged-in user's own number takes the place of the uid in the address, while a guest's address
// stays as it was.
it.each([
  [false, 'https://a.test/?uid=88888889&way=app_banner'],
  [true, 'https://a.test/?uid=900006&way=app_banner'],
])('a campaign replaces the app; logged in: %s', async (isLogin, expected) => {
  const { app } = start(isLogin)
  // Mocked so that the test's own page is not navigated away.
  const replace = vi.spyOn(location, 'replace').mockReturnValue()
  const ADV_DATA = { ADV_LOCAL: 'https://a.test/?uid=88888889&way=app_banner' }
  const { page } = await app.go<HomeWebController>('homeWeb', { ADV_DATA })
  // Exactly one call with one argument is expected, and nothing is left to embed.
  expect([replace.mock.calls, page.data]).toEqual([[[expected]], null])
  replace.mockRestore()
})
