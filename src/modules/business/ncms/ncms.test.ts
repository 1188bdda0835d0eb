/*
 * Runs the household pages in a started app with demo accounts, from the route down to the
 * requests sent. Each test calls start, opens a page by its route and works on the page's scope;
 * app.pass lets waiting replies arrive. What is checked is the state of the page, the popup and
 * the parameters given to the spied connect.
 */
import { accounts } from '@demo/world/accounts'
import { expect, it, vi } from 'vitest'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { startAtHospital } from '../appointment/testing'
import type { FamilyMembersController } from './FamilyMembersController'
import type { HospitalizationReimbursementController } from './HospitalizationReimbursementController'
import { hiddenId, schemeYears } from './HouseholdPage'
import type { Household } from './MyFamilyService'
import type { NcmsMainController } from './NcmsMainController'
import type { OutReimController } from './OutReimController'
import type { PaymentRecordController } from './PaymentRecordController'

type State =
  'ncms.famialy' | 'ncms.famialy_member' | 'ncms.payment_record' | 'ncms.out_reim' | 'ncms.hosp_reimbursement'

/**
 * The change is laid over the account's record, so that a test can blank a single field.
 */
async function start(account = 0, change = {}) {
  const app = await startAtHospital()
  // Can be called again later to switch the account while a page is open.
  const use = (at: number) =>
    app
      .get('CacheServiceBus')
      .getMemoryCache()
      .set(CACHE_CONSTANTS.MEMORY_CACHE.CURRENT_USER_RECORD, { ...accounts.value[at].record, ...change })
  use(account)
  // Spied on after the app has started, so calls made during the start are not counted.
  const sent = vi.spyOn(app.get('HttpServiceBus'), 'connect')
  const open = async <Page>(state: State) => {
    app.router.go(state)
    await app.pass()
    // The page sits in a slot whose key only begins with ncms_view, so it is searched for by that
    // prefix.
    const slot = Object.entries(app.router.shown!.slots).find(([key]) => key.startsWith('ncms_view'))
    return slot![1].scope as Page
  }
  const main = () => app.router.shown!.scope as NcmsMainController
  const asked = () => sent.mock.calls.map(([{ params }]) => params?.op)
  const popup = () => app.get('Overlays').popup
  return { app, use, open, main, asked, sent, popup }
}
const NOT_FOUND = '对不起，你绑定的身份证无效，不能使用该功能!'

// Each row holds the changed fields, the account, the text expected and whether the family is
// asked for. A blank name or ID number must stop before the request; the last two rows fail on the
// reply.
it.each([
  [{ ID_NO: '' }, 0, NOT_FOUND, false],
  [{ NAME: '' }, 0, NOT_FOUND, false],
  [{}, 1, NOT_FOUND, true],
  [{}, 7, '连接新农合服务器失败。', true],
])(
  'whoever the scheme cannot tell anything reads why: %j of account %i',
  async (change, account, why, isAsked) => {
    const { open, main, asked } = await start(account, change)
    await open('ncms.out_reim')
    expect([main().household.status.text, asked().includes('getFamilyInfo')]).toEqual([why, isAsked])
    expect(asked()).not.toContain('getClinicReimbursement')
  },
)

it('a page that is opened before the household is known waits for it, and forgets it with the account', async () => {
  const { open, use, main } = await start()
  const page = await open<OutReimController>('ncms.out_reim')
  expect([page.memberName, page.records?.data?.length]).toEqual(['陈思远', 2])
  // There is no pass after the switch: the old household must be gone at once, before any new
  // reply.
  use(1)
  expect(main().household.data).toBeNull()
})

it('what was found for one member is gone when another is asked about', async () => {
  const { open, app, popup } = await start()
  const page = await open<OutReimController>('ncms.out_reim')
  page.chooseMember()
  // Closing with -1 picks nobody, so the first member stays.
  app.get('Overlays').closeSheet(-1)
  expect(page.memberName).toBe('陈思远')
  page.chooseMember()
  app.get('Overlays').closeSheet(1)
  // Choosing a member clears the records but does not load new ones; that takes the query below.
  expect([page.memberName, page.records]).toEqual(['李桂兰', null])
  page.query()
  await app.pass()
  expect(popup()?.spec.content).toBe('没有查到您的门诊报销信息！')

  const stays = await open<HospitalizationReimbursementController>('ncms.hosp_reimbursement')
  // Set directly, without the sheet, to the second member, who has one stay but no outpatient
  // visits.
  stays.member = stays.household!.FAMILY_DATA[1]
  stays.query()
  await app.pass()
  expect(stays.records?.data).toHaveLength(1)
})

it('asks for a whole day or none', async () => {
  const { open, app, sent, popup } = await start()
  const page = await open<OutReimController>('ncms.out_reim')
  // No month is chosen yet, so there are no days to offer.
  expect(page.choicesOf('day')).toEqual([])
  page.chooseDate('year', '2024')
  page.chooseDate('month', '02')
  // February of 2024 has 29 days.
  expect(page.choicesOf('day').at(-1)).toEqual({ value: '29', text: '29日' })
  // A month without a day must bring up the popup and leave this count as it is.
  const before = sent.mock.calls.length
  page.query()
  expect([popup()?.spec.content, sent.mock.calls.length]).toEqual(['请完善就诊日期!', before])
  app.get('Overlays').popup!.close(true)

  page.chooseDate('day', '29')
  page.query()
  expect(sent.mock.calls.at(-1)![0].params).toMatchObject({ YEAR: '2024', CLINIC_DATE: '2024-02-29' })
  page.chooseDate('year', '2023')
  // February of 2023 ends on the 28th, so the chosen 29 is dropped.
  expect(page.day).toBe('')
})

it('the contributions of each year since 2010', async () => {
  expect(schemeYears({ FAMILY_YEAR: '2012-01-01' } as Household)).toEqual([2012, 2011, 2010])
  const { open, app } = await start()
  const page = await open<PaymentRecordController>('ncms.payment_record')
  expect(page.records?.data).toHaveLength(3)
  page.year = page.years.indexOf(2010)
  // The setter puts a new list in place at once, so the earlier three records are gone before the
  // reply.
  expect(page.records?.data).toBeNull()
  await app.pass()
  expect(page.records?.status).toMatchObject({ state: 'empty', text: '暂无数据' })
})

it('members show most of their ID number only', async () => {
  const { open } = await start()
  const page = await open<FamilyMembersController>('ncms.famialy_member')
  expect([page.chosenName, page.members?.data?.length]).toEqual(['陈思远', 3])
  // Characters 11 to 14 are replaced by four stars. An ID of 18 characters keeps its last four,
  // one of 15 only its last, and a missing ID gives an empty text.
  expect([hiddenId('999001198604120311'), hiddenId('999001860412031'), hiddenId()]).toEqual([
    '9990011986****0311',
    '9990018604****1',
    '',
  ])
})
