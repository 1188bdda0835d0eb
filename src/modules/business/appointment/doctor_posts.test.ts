import { expect, it } from 'vitest'
import { PagedRows } from '@/common/PagedRows'
import type { DoctorDynamic } from '../consultation/doctor_post'
import { POSTS } from './AppointmentDoctorActionService'
import { startAtHospital } from './testing'

it("a doctor's posts come page by page and show who has praised and commented", async () => {
  const app = await startAtHospital()
  const doctor = { hospitalId: '2101', deptCode: '210101', doctorCode: '2101011' }
  const posts = new PagedRows<DoctorDynamic>(
    'account',
    (page, answer) => app.get('AppointmentDoctorActionService').getDoctorAction(doctor, page, answer),
    POSTS,
  )
  const lengths = []
  while (!posts.isFinished) {
    posts.more()
    await app.pass()
    lengths.push(posts.rows.length)
  }
  expect(lengths).toEqual([10, 20, 25])

  const [{ id, praiseRecordNum = 0 }] = posts.rows
  const service = app.get('ConsultDoctorMainService')
  app.get('CacheServiceBus').getStorageCache().set('userActInfo', { scUserId: 'sc1', userPetname: '思远' })
  service.changePraiseStatus(id, true, () => {})
  service.comment({ doctorDynamicsId: id, content: '谢谢', type: 'comment' }, () => {})
  await app.pass()
  let post: DoctorDynamic | undefined
  service.getDynamicDetail(id, (found) => (post = found))
  await app.pass()
  expect(post).toMatchObject({ isMyPraise: true, praiseRecordNum: Number(praiseRecordNum) + 1 })
  expect(post?.comments?.pop()).toMatchObject({ content: '谢谢', commentatorDoctorCode: 'sc1' })
})
