import { setFault } from '@demo/core/operations'
import { expect, it } from 'vitest'
import { startAtHospital } from '../appointment/testing'
import { scoreText, starsOf } from './consult_doctor'
import type { ConsultDoctorListController } from './ConsultDoctorListController'
import type { ConsultFamousDoctorController } from './ConsultFamousDoctorController'
import type { StatusDetailController } from './StatusDetailController'

it.each([
  [4.96, '5.0', 5],
  [2.25, '2.3', 2.5],
  ['4.5', '4.5', 4.5],
  [0.4, '0.4', 0.5],
  [0, '', 0],
  [null, '', 0],
  ['null', '', 0],
])('the score %j reads "%s" and shows %d stars', (score, text, stars) => {
  expect([scoreText(score), starsOf(score)]).toEqual([text, stars])
})

it('only the list of all doctors goes on; what it is narrowed by comes at once', async () => {
  const app = await startAtHospital()
  const screen = await app.go<ConsultDoctorListController>('consult_doctor_list')
  for (let page = 0; page < 2; page++) {
    screen.doctors.more()
    await app.pass()
  }
  expect([screen.doctors.rows.length, screen.doctors.isFinished]).toEqual([20, false])

  screen.chooseDept('3')
  // Nobody may be taken for a doctor of the new department.
  expect(screen.doctors.rows).toEqual([])
  await app.pass()
  expect(new Set(screen.doctors.rows.map(({ dept }) => dept))).toEqual(new Set(['骨科']))
  expect(screen.doctors.isFinished).toBe(true)
})

it('the search finds doctors of the hospital that the list was limited to, or of all', async () => {
  const app = await startAtHospital()
  const hospitalsFor = async (hospital?: string) => {
    const screen = await app.go<ConsultDoctorListController>('consult_doctor_list_search', { hospital })
    screen.keyWords = ' 眼科 '
    screen.search()
    await app.pass()
    return new Set(screen.found!.rows.map(({ hospitalId }) => hospitalId))
  }
  expect(await hospitalsFor('2201')).toEqual(new Set(['2201']))
  expect((await hospitalsFor()).size).toBeGreaterThan(2)
})

it('a comment written on the single post shows in the feed too', async () => {
  const app = await startAtHospital()
  app.get('CacheServiceBus').getStorageCache().set('userActInfo', { scUserId: 'sc1', userPetname: '思远' })
  const feed = await app.go<ConsultFamousDoctorController>('consult_famous_doctor')
  feed.doctorActionList.load()
  await app.pass()
  const [first] = feed.doctorActionList.rows
  const before = first.comments!.length
  feed.viewDetail(first)
  await app.pass()
  const screen = app.router.shown!.scope as StatusDetailController
  screen.comment(screen.post!)
  screen.foo = '谢谢医生'
  screen.submitComment()
  await app.pass()
  const own = screen.post!.comments!.find((comment) => screen.isOwn(comment))!
  expect(own.content).toBe('谢谢医生')

  // The server has it, but nobody hears so.
  setFault('doctor_dynamics/comment', 'lose')
  screen.comment(screen.post!)
  screen.foo = '每天都测'
  screen.submitComment()
  await app.pass(500)
  await app.pass()
  expect([screen.commentAction, screen.post!.comments!.at(-1)!.content]).toEqual([null, '每天都测'])

  app.router.back()
  await app.pass()
  expect(feed.doctorActionList.rows[0].comments).toHaveLength(before + 2)
  expect(feed.doctorActionList.rows).toHaveLength(10)
})
