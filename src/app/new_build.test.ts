import { expect, it } from 'vitest'
import type { Params } from '@/screen_framework/router'
import { screenAfterReload } from './new_build'
import { startTestApp } from './testing'

const booking = { payData: { kind: 'appointment' } }
const bill = { payData: { kind: 'bill' } }

it.each<[string, [state: string, record?: Params][], expected: string]>([
  ['the screen itself', [['hospital_selector']], 'hospital_selector'],
  ['a way back is no record', [['set_up', { onBack: () => {} }]], 'set_up'],
  ['the list of what was opened', [['schedule'], ['schedule_bydoctor', { item: {} }]], 'schedule'],
  ['home, when all behind it had a record', [['schedule_bydoctor', { item: {} }]], 'home->MAIN_TAB'],
  ['the records of a booking', [['appointment_result', { RECORD: {} }]], 'appointment_regist_list'],
  ['the records of an unpaid one', [['schedule'], ['payOrder', booking]], 'appointment_regist_list'],
  ['where a bill was chosen', [['schedule'], ['payOrder', bill]], 'schedule'],
  [
    'bills that are paid',
    [
      ['payOrder', bill],
      ['clinicPaid', { hospitalId: '2101' }],
    ],
    'clinicPaid',
  ],
])('a page that is loaded anew goes on at %s', async (_, screens, expected) => {
  const app = startTestApp()
  const states = screens.map(([name, record = {}]) => ({ state: app.router.states.get(name)!, record }))
  const home = { state: app.router.states.get('home->MAIN_TAB')!, record: {} }
  const entries = [home, ...states].map((entry, at) => ({ ...entry, id: String(at), view: null }))
  expect(screenAfterReload({ entries, index: entries.length - 1 })).toBe(expected)
})
