import { accounts } from '@demo/world/accounts'
import { patientRow } from '@demo/world/patients'
import { describe, expect, it, vi } from 'vitest'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { startAtHospital } from '../appointment/testing'
import { hidden, resultLineOf } from './archive'
import type { ClinicHospitalDetailController } from './ClinicHospitalDetailController'
import type { MyPersonalInformationController } from './MyPersonalInformationController'
import type { TreatmentCheckDetailController } from './TreatmentCheckDetailController'
import type { TreatmentCheckListController } from './TreatmentCheckListController'
import type { TreatmentInformationListController } from './TreatmentInformationListController'

const { URL_INFO_HOSPITAL } = CACHE_CONSTANTS.MEMORY_CACHE
const people = () => accounts.value[0].patients

async function start(launch?: object) {
  const app = await startAtHospital()
  if (launch) app.get('CacheServiceBus').getMemoryCache().set(URL_INFO_HOSPITAL, launch)
  const sent = vi.spyOn(app.get('HttpServiceBus'), 'connect')
  const lastParams = () => sent.mock.calls.at(-1)?.[0].params
  return { app, lastParams, sent }
}
const openVisits = async (app: Awaited<ReturnType<typeof start>>['app']) =>
  app.go<TreatmentInformationListController>('treatment_info_list')

describe('whose archive is read', () => {
  const typed = { idCard: '999001195511030426', name: '李桂兰', phoneNumber: '13800138005' }

  it('is the current patient’s, whatever a typed address says', async () => {
    const { app, lastParams } = await start({ state: 'other', ...typed })
    await openVisits(app)
    const { ID_NO, OFTEN_NAME } = people()[0]
    expect(lastParams()).toMatchObject({
      ID_NO,
      PATIENT_NAME: OFTEN_NAME,
      idCardNo: '',
      name: '',
      phoneNumber: '',
    })
  })

  it('is nobody’s when an address pretends to come from a partner', async () => {
    const { app, lastParams } = await start({ state: 'my_health_archive', ...typed })
    const screen = await openVisits(app)
    expect(lastParams()).toMatchObject({
      ID_NO: '',
      PATIENT_NAME: '',
      idCardNo: '',
      name: '',
      phoneNumber: '',
    })
    expect(screen.visits).toEqual([])
  })

  it('is that of the user whom the partner app has handed over, until they leave', async () => {
    const { app, lastParams } = await start({ state: 'my_health_archive' })
    const partner = app.get('VarnelLoginService')
    Object.assign(partner, { idCard: people()[1].ID_NO, name: '李桂兰', phoneNumber: '13800138005' })
    const screen = await openVisits(app)
    expect(lastParams()).toMatchObject({ ID_NO: '', idCardNo: people()[1].ID_NO, name: '李桂兰' })
    expect(screen.visits.length).toBeGreaterThan(0)
    app.get('LoginService').loginOff()
    expect([partner.idCard, partner.name, screen.record.data]).toEqual(['', '', null])
  })

  it('an account of the card bank without a person is not asked about', async () => {
    const { app, sent } = await start({ state: 'my_health_archive' })
    const memory = app.get('CacheServiceBus').getMemoryCache()
    memory.set(CACHE_CONSTANTS.MEMORY_CACHE.CURRENT_USER_SOURCE, '3')
    memory.remove(CACHE_CONSTANTS.MEMORY_CACHE.CURRENT_CUSTOM_PATIENT)
    memory.remove(CACHE_CONSTANTS.MEMORY_CACHE.CURRENT_USER_RECORD)
    await app.pass()
    sent.mockClear()
    const screen = await app.go<MyPersonalInformationController>('my_personal_information')
    expect(screen.record.data).toEqual({ SHEN_FEN: '空' })
    expect(sent.mock.calls.filter(([{ params }]) => params?.op === 'getPersonalInfoActionC')).toEqual([])
  })
})

it('nothing of a visit is left for the next patient', async () => {
  const { app } = await start()
  const list = await openVisits(app)
  list.open(list.visits.find(({ DIAGNOSIS }) => DIAGNOSIS === '急性上呼吸道感染')!)
  await app.pass()
  const visit = app.router.shown!.scope as ClinicHospitalDetailController
  expect([visit.reports.length, visit.prescriptionCount, visit.advices.length]).toEqual([2, 1, 0])
  visit.openReports()
  await app.pass()
  const reports = app.router.shown!.scope as TreatmentCheckListController
  reports.open(reports.opened.DETAIL_CHECK_LIST![1])
  await app.pass()
  const report = app.router.shown!.scope as TreatmentCheckDetailController
  // An examination has one result.
  expect([report.isLab, report.lines.data?.length]).toEqual([false, 1])

  app.get('CustomPatientService').makeCurrent(patientRow(people()[1], '2101'), 'chosen')
  expect([list.record.data, visit.opened.isOwn!(), reports.opened.isOwn!(), report.opened.isOwn!()]).toEqual([
    null,
    false,
    false,
    false,
  ])
})

it.each([
  ['1', '5', '✓ 正常', false],
  ['2', '5', '！异常', true],
  ['H', '5', '！异常', true],
  ['', '11', undefined, true],
  [null, '11', undefined, true],
])('a line flagged "%s" with the result %s says "%s"', (TEST_RESULTS_EXCEPTION_ID, RESULT, said, isOpen) => {
  const line = resultLineOf({ IS_EXAMINATION: '0', TEST_RESULTS_EXCEPTION_ID, RESULT, NORMAL_RANGE: '3-9' })
  expect([line.mark?.text, line.isOpen]).toEqual([said, isOpen])
})

it('of a short number nothing is left', () => {
  expect([hidden('999001198604120311'), hidden('12345'), hidden('')]).toEqual([
    '999***********0311',
    '*****',
    '',
  ])
})
