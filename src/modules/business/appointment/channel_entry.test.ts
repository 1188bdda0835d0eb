import { accountByPhone } from '@demo/world/accounts'
import { expect, it, vi } from 'vitest'
import { startTestApp } from '@/app/testing'

it('who comes back from an insurance page is the patient it was for, until somebody else is chosen', async () => {
  const { record, patients } = accountByPhone('13800138020')!
  const [daughter, father] = patients
  const ids = `${record.USER_ID}/${father.USER_VS_ID}/${record.PHONE_NUMBER}`
  const enter = async (isReload: boolean) => {
    const app = startTestApp({ path: `?insuranceToAPP/appointment_result/2101/880001/${ids}/demo`, isReload })
    while (!app.get('Current').patient.USER_VS_ID) await app.pass(100)
    return { app, name: app.get('Current').patient.OFTEN_NAME }
  }
  expect((await enter(false)).name).toBe('林国栋')
  const { app, name } = await enter(true)
  expect(name).toBe('林国栋')
  const onChosen = vi.fn()
  app.get('CustomPatientService').choose(daughter, onChosen, vi.fn())
  while (!onChosen.mock.calls.length) await app.pass()
  expect((await enter(true)).name).toBe('林晓枫')
})
