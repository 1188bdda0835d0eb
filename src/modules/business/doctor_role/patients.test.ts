/*
 * Checks that the screening screen turns its choices into the right request, in a whole test app
 * with a spy on the HTTP bus, and that incomplete rows are dropped without ending a paged list too
 * early.
 */
import { expect, it, vi } from 'vitest'
import { startTestApp } from '@/app/testing'
import { PagedRows } from '@/common/PagedRows'
import { answerWhole } from './care_me/CareMeService'
import type { PatientScreeningController } from './patient_screening/patientScreeningController'

it('screens patients by days, visit and number of visits', async () => {
  const app = startTestApp({ stored: { hospitalInfo: { id: '2101' } } })
  await app.pass()
  app.get('LoginService').doLogin({ user: '13800138001', pwd: 'demo123' }, undefined)
  await app.pass(3000)
  app.get('AppScope').ROLE_CODE = 3
  const connect = vi.spyOn(app.get('HttpServiceBus'), 'connect')
  const screen = await app.go<PatientScreeningController>('patientScreening')
  // Looks up the latest request at each call, so it has to be called after the step that it
  // checks.
  const sent = () => connect.mock.lastCall![0].params!

  // Sets the fields directly, which sends nothing; the request comes from the setDate that
  // follows.
  Object.assign(screen, { startDate: '2024/01/31', endDate: '2024/03/10' })
  screen.setDate('startDate', '2024/02/15')
  expect(sent()).toMatchObject({ REG_DATE_BEGIN: '2024-02-15', REG_DATE_END: '2024-03-10' })
  const calls = connect.mock.calls.length
  // One day before the start: the filter is refused, so the number of requests must not grow.
  screen.setDate('endDate', '2024/02/14')
  expect(connect.mock.calls.length).toBe(calls)
  expect(app.get('Overlays').toast?.content).toBe('起始日期不能大于结束日期！')
  screen.setDate('startDate', '2024/03/01')
  // 2024 is a leap year, so the day before 1 March is the 29th, and the end date moves there too.
  screen.move(-1)
  expect(sent()).toMatchObject({ REG_DATE_BEGIN: '2024-02-29', REG_DATE_END: '2024-02-29' })

  screen.setCount([2])
  // The old choice is still marked beside the new one, and the new one has to win.
  screen.setCount([2, 6])
  expect(sent()).toMatchObject({ REG_COUNT_BEGIN: 6, REG_COUNT_END: 10 })
  screen.setCount([])
  expect(sent()).toMatchObject({ REG_COUNT_BEGIN: 0, REG_COUNT_END: '' })
})

it('leaves out incomplete rows, which still count for whether more may follow', () => {
  // An age of 0 is falsy, yet this row has to count as whole.
  const whole = { name: '王建国', age: 0 }
  const list = (rows: Partial<typeof whole>[]) => {
    const paged = new PagedRows<Partial<typeof whole>>('everybody', (_, answer) =>
      answerWhole(answer, rows, ['name', 'age'], 3),
    )
    paged.load()
    return [paged.rows.length, paged.isFinished]
  }
  // Three rows fill a page of three, so more may follow although one alone is kept. Two rows do
  // not fill it, and the list is finished.
  expect(list([whole, { name: '' }, { age: 1 }])).toEqual([1, false])
  expect(list([whole, whole])).toEqual([2, true])
})
