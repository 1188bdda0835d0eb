import { setFault } from '@demo/core/operations'
import { accounts } from '@demo/world/accounts'
import { SHOWCASE } from '@demo/world/booking_doctors'
import { patientRow } from '@demo/world/patients'
import { describe, expect, it, vi } from 'vitest'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import type { HospitalInfo } from '@/common/records'
import type { Opened } from '@/screen_framework/states'
import type { AppointmentDoctorActionController } from './AppointmentDoctorActionController'
import type { AppointmentDoctorInfoController } from './AppointmentDoctorInfoController'
import { startAtHospital } from './testing'

const { MEMORY_CACHE, STORAGE_CACHE } = CACHE_CONSTANTS
const everything: Partial<HospitalInfo> = {
  CONSULT_DOCTOR: 1,
  NETWORK_CLINIC: '1',
  showRush: '1',
  is_video_inteergation_enable: '1',
  is_remote_purchase_enable: '1',
}

/** The first doctors of the first department each show another way to be asked. */
async function openDoctor(
  serial: number,
  more: Partial<Opened['doctor_info']> = {},
  { isGuest = false, hospital = everything } = {},
) {
  const app = await startAtHospital()
  const { hospital: current } = app.get('Current')
  app
    .get('CacheServiceBus')
    .getStorageCache()
    .set(STORAGE_CACHE.HOSPITAL_INFO, { ...current, ...hospital })
  const memory = app.get('CacheServiceBus').getMemoryCache()
  if (isGuest)
    for (const key of ['IS_LOGIN', 'CURRENT_CUSTOM_PATIENT'] as const) memory.remove(MEMORY_CACHE[key])
  const DEPT_CODE = `${SHOWCASE}01`
  const screen = await app.go<AppointmentDoctorInfoController>('doctor_info', {
    SELECT_DEPTGROUPDATA: { DEPT_CODE, DEPT_NAME: '心血管内科' },
    doctorInfo: {
      HOSPITAL_ID: SHOWCASE,
      DEPT_CODE,
      DEPT_NAME: '心血管内科',
      DOCTOR_CODE: DEPT_CODE + serial,
    },
    ...more,
  })
  await app.pass()
  const overlays = app.get('Overlays')
  return {
    app,
    screen,
    toast: () => overlays.toast?.content,
    question: () => overlays.popup?.spec.content,
    async answer(isOk: boolean) {
      overlays.closePopup(isOk)
      await app.pass()
    },
    record: <N extends keyof Opened>(state: N) => {
      expect(app.router.name).toBe(state)
      return app.router.shown!.record as Opened[N]
    },
  }
}

describe('asking the doctor online', () => {
  it('hands on the price of the patient of now', async () => {
    const page = await openDoctor(1, { activeTab: 1 })
    const { offers } = page.screen
    expect(offers.isConsulted).toBe(true)
    offers.chooseConsultItem(1)
    await page.app.pass()
    const { consultParam } = page.record('add_information')
    expect(consultParam).toMatchObject({
      consultType: 1,
      beforeConsultAmount: 30,
      afterConsultAmount: 20,
      isRegular: true,
    })
    expect(consultParam.reminder).toBeTruthy()
  })

  it('names no price until it is known whether the doctor knows the patient', async () => {
    const page = await openDoctor(1)
    const { offers } = page.screen
    setFault('pay_consult/queryIsSecondVisitInfo', 'fail')
    offers.load()
    await page.app.pass(20_000)
    expect([offers.kinds, offers.status?.state]).toEqual([[], 'failed'])
    offers.chooseConsultItem(1)
    await page.app.pass()
    expect(page.app.router.name).toBe('doctor_info')
    setFault('pay_consult/queryIsSecondVisitInfo', null)
    offers.status?.retry?.()
    await page.app.pass()
    expect([offers.kinds[0].text, offers.status]).toEqual([expect.stringContaining('20元'), null])
  })

  it('shows when the doctor takes calls instead', async () => {
    const page = await openDoctor(2, { activeTab: 1 })
    page.screen.offers.chooseConsultItem(2)
    await page.app.pass()
    expect([page.app.router.name, page.screen.offers.paySchedule?.length]).toEqual(['doctor_info', 3])
  })

  it('a stranger is told that only known patients may ask', async () => {
    const page = await openDoctor(3, { activeTab: 1 })
    vi.spyOn(page.screen.offers, 'isConsulted', 'get').mockReturnValue(false)
    page.screen.offers.chooseConsultItem(1)
    await page.app.pass()
    expect(page.question()).toBe('医生仅对复诊患者提供咨询服务。')
  })

  it('a guest logs in first', async () => {
    const page = await openDoctor(1, { activeTab: 1 }, { isGuest: true })
    expect(page.screen.offers.isConsulted).toBe(false)
    page.screen.offers.chooseConsultItem(1)
    await page.app.pass()
    expect(page.app.router.name).toBe('login')
  })
})

describe('the network clinic', () => {
  it.each([
    [1, '正在问诊中', ''],
    [2, '当天服务人数已满', '医生的接诊名额已满'],
    [3, '网络停诊', '医生的接诊名额已满'],
    [4, '暂无网络排班', '当前医生暂无排班'],
  ])('doctor %i: %s', async (serial, statusName, message) => {
    const page = await openDoctor(serial, { activeTab: 2 })
    expect(page.screen.clinic.statusOf('PURCHASE')).toEqual({ statusName, message })
    if (!message) return
    page.screen.clinic.visitDoctor('PURCHASE')
    expect(page.toast()).toBe(message)
  })

  it('a visit by video needs the shell; medicine does not', async () => {
    const page = await openDoctor(1, { activeTab: 2 })
    page.screen.clinic.visitDoctor('VIDEO')
    expect(page.toast()).toContain('请使用岚禾诊APP')
    page.screen.clinic.visitDoctor('PURCHASE')
    await page.app.pass()
    if (page.question()) await page.answer(true)
    expect(page.record('purchase_medince').CLINIC_DETAIL?.rows?.length).toBeGreaterThan(0)
  })

  it('an order that is not finished is opened instead', async () => {
    const page = await openDoctor(1, { activeTab: 2 })
    Object.assign(page.screen.clinic.clinic!.data!.visits, {
      FLAG: 1,
      ONLINE_BUSINESS_TYPE: '0',
      REG_ID: 'R1',
    })
    page.screen.clinic.visitDoctor('PURCHASE')
    await page.answer(true)
    expect(page.record('video_interrogation').REG_ID).toBe('R1')
  })

  it('a hospital without one shows no tab for it, whoever asks', async () => {
    const page = await openDoctor(
      1,
      { activeTab: 2 },
      { hospital: { CONSULT_DOCTOR: 0, NETWORK_CLINIC: '0' } },
    )
    expect([page.screen.tabs, page.screen.activeTab]).toEqual([[0], 0])
  })
})

describe('following', () => {
  it('counts from what it was, and a refusal changes nothing', async () => {
    const onCare = vi.fn()
    const page = await openDoctor(1, { onCare })
    const tap = async () => {
      page.screen.follow.careDoctor()
      await page.app.pass()
      return page.screen.follow.CARE
    }
    setFault('saveCareDoctor', 'refuse')
    expect([await tap(), page.toast()]).toEqual([false, '服务器拒绝了请求'])
    expect(onCare).not.toHaveBeenCalled()
    setFault('saveCareDoctor', null)
    expect([await tap(), page.toast()]).toEqual([true, '您已成功关注该医生'])
    page.app.router.go('login')
    await page.app.pass()
    page.app.router.back()
    await page.app.pass()
    expect(await tap()).toBe(false)
    expect(onCare.mock.calls).toEqual([[1], [-1]])
  })

  it('goes on after the login that it took', async () => {
    const page = await openDoctor(2, {}, { isGuest: true })
    page.screen.follow.careDoctor()
    await page.app.pass()
    expect(page.app.router.name).toBe('login')
    const [{ record, patients }] = accounts.value
    const memory = page.app.get('CacheServiceBus').getMemoryCache()
    memory.set(MEMORY_CACHE.CURRENT_USER_RECORD, { ...record })
    memory.set(MEMORY_CACHE.IS_LOGIN, true)
    page.app.get('CustomPatientService').makeCurrent(patientRow(patients[0], SHOWCASE), 'chosen')
    const { router } = page.app
    page.app.get('UserFilterDef').doFinashIfNeed({ onBefore: () => router.makeBehindCurrent() })
    await page.app.pass()
    await page.app.pass()
    const screen = router.shown!.scope as AppointmentDoctorInfoController
    expect([router.name, screen.follow.CARE, page.toast()]).toEqual([
      'doctor_info',
      true,
      '您已成功关注该医生',
    ])
  })

  it('by a code it happens once, and only for a patient', async () => {
    const page = await openDoctor(2, { isFollowed: true })
    expect([page.screen.follow.CARE, page.toast()]).toEqual([true, '您已成功关注该医生'])
    const guest = await openDoctor(2, { isFollowed: true }, { isGuest: true })
    expect([guest.screen.follow.CARE, guest.toast()]).toEqual([false, undefined])
  })
})

describe('watching for numbers', () => {
  it('whose name is proved sets it up for this doctor; others prove it first', async () => {
    const page = await openDoctor(1)
    const [{ record }] = accounts.value
    record.FLAG = 3
    page.screen.watch.goToAddClinic(0)
    await page.app.pass()
    expect(page.question()).toContain('实名认证')
    await page.answer(false)
    record.FLAG = 1
    page.screen.watch.goToAddClinic(0)
    await page.app.pass()
    expect(page.record('add_clinic_management_new').DOCTOR_INFO).toMatchObject({
      ADD_CLINIC_TYPE: 0,
      DOCTOR_CODE: `${SHOWCASE}011`,
    })
  })

  it('a hospital without automatic grabs offers none', async () => {
    const page = await openDoctor(1, {}, { hospital: { showRush: '0' } })
    page.screen.watch.goToAddClinic(1)
    await page.app.pass()
    expect([page.screen.watch.canGrab, page.app.router.name]).toEqual([false, 'doctor_info'])
  })
})

describe('posts', () => {
  it('come in pages; comments are checked, sent and shown', async () => {
    const { app, screen: doctor, toast, answer } = await openDoctor(1)
    app
      .get('CacheServiceBus')
      .getStorageCache()
      .set(STORAGE_CACHE.USER_ACT_INFO, { scUserId: 'S1', userPetname: '我' })
    doctor.goDoctorAction()
    await app.pass()
    const posts = app.router.shown!.scope as AppointmentDoctorActionController
    for (let page = 0; page < 3; page++) {
      posts.doctorActionList.more()
      await app.pass()
    }
    expect([posts.doctorActionList.rows.length, posts.doctorActionList.isFinished]).toEqual([25, true])

    const [post] = posts.doctorActionList.rows
    const say = async (text: string) => {
      posts.foo = text
      posts.submitComment()
      await app.pass()
    }
    posts.comment(post)
    await say('好'.repeat(101))
    expect(toast()).toBe('当前评论字数限制为100字')
    await say(' ')
    expect(toast()).toBe('评论内容不能为空')
    await say('好'.repeat(100))
    expect([post.comments!.length, posts.commentAction]).toEqual([2, null])

    const [theirs, mine] = post.comments!
    posts.reply(post, theirs)
    expect(posts.defualtText).toBe('回复热心患者:')
    await say('同感')
    expect(post.comments![2]).toMatchObject({ oriDoctorName: '热心患者', content: '同感' })
    posts.reply(post, mine)
    expect(posts.defualtText).toBe('评论')

    posts.deleteComment(post, mine)
    await answer(true)
    expect(post.comments!.map(({ content }) => content)).toEqual([theirs.content, '同感'])

    const before = Number(post.praiseRecordNum)
    posts.changePraiseStatus(post)
    await app.pass()
    posts.changePraiseStatus(post)
    await app.pass()
    expect([post.isMyPraise, Number(post.praiseRecordNum)]).toEqual([false, before])
  })
})
