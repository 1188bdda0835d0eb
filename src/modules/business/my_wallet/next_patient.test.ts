/*
 * Checks that going back to a payment screen after the patient or the account has changed reveals
 * nothing of the earlier one. A marker number is put into the record each screen is opened with;
 * then the test moves to 'price', switches the person and returns. The first group looks for the
 * marker in the record, the requests and some fields of the screen. The second expects isOwn() to
 * turn false and no request to carry the marker. Each case runs with the router's kept screens and
 * after clearKept().
 */
import { accounts } from '@demo/world/accounts'
import { patientRow } from '@demo/world/patients'
import { expect, it, vi } from 'vitest'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { startAtHospital } from '../appointment/testing'
import type { Scope } from '@/screen_framework/scope'
import type { PerpaidController } from './perpaid/PerpaidController'

/**
 * One value for all fields, so a single search finds a leak whichever field it came through.
 */
const NUMBER = 'NUMBER-BEFORE'
const pages: [state: string, record: Record<string, unknown>][] = [
  ['clinic_payment_revise', { queryObj: { patientId: NUMBER, cardNo: NUMBER } }],
  ['clinic_payment_hos', { CLINIC_NO: NUMBER, PHONE_NUMBER: NUMBER }],
  ['clinicPayment', { queryObj: { patientId: NUMBER } }],
  ['clinicPaid', { queryObj: { patientId: NUMBER, cardNo: NUMBER } }],
  ['inpatient_general', { queryObj: { hospitalCode: NUMBER } }],
  ['inpatient_payment_record', { hospitalCode: NUMBER }],
  ['inpatient_payment_query', { permissionData: { INP_NO: NUMBER } }],
  ['perpaid', { permissionData: { PERMISSION: 1, QUERY_TYPE: 1, INP_NO: NUMBER } }],
  ['perpaid_pay_info', { INPATIENT_NO: NUMBER, HOME_INP_NO: NUMBER }],
  [
    'patient_card_recharge',
    { rechargeInfo: { T_VERSION: '2.2.0', PATIENT_RECHARGE: 1, PATIENT_QUERY: 1, CARD_NO: NUMBER } },
  ],
  ['card_recharge_confirm', { rechargeInfo: { total: 1, STATUS: '0', rows: [{ CARD_NO: NUMBER }] } }],
  ['patient_card_refund', { rechargeInfo: { CARD_NO: NUMBER, TOTAL_AMOUNT: 5 } }],
  ['recharge_records', { card: { CARD_NO: NUMBER } }],
]

// 13 pages, each kept and not kept, make 26 cases.
it.each(pages.flatMap(([state, record]) => [true, false].map((isKept) => ({ state, record, isKept }))))(
  '$state for the next patient, kept: $isKept',
  async ({ state, record, isKept }) => {
    const app = await startAtHospital()
    // The cast only satisfies the type of go(), as the states come from a table of plain strings.
    await app.go(state as 'price', record)
    await app.pass()
    await app.go('price')
    if (!isKept) app.router.clearKept()
    // The switch comes after the page was left and before back(), so the page has to notice it on
    // its return.
    app.get('CustomPatientService').makeCurrent(patientRow(accounts.value[0].patients[1], '2101'), 'chosen')
    // The spy starts after the switch: requests made for the earlier patient rightly carried the
    // number and must not count.
    const send = vi.spyOn(app.get('HttpServiceBus'), 'connect')
    app.router.back()
    await app.pass()
    await app.pass()
    const { name, shown } = app.router
    expect(name).toBe(state)
    // As JSON text the record and all parameters are searched at any depth.
    expect(JSON.stringify([shown!.record, send.mock.calls.map(([{ params }]) => params)])).not.toContain(
      NUMBER,
    )
    // The hospital is told that its offer is wanted for somebody else.
    expect(send.mock.calls.some(([{ params }]) => params?.SWITCH === 1)).toBe(state === 'perpaid')
    // The pages keep the number in different fields; one that a page lacks is '' or undefined and
    // cannot equal the marker.
    const {
      inHospitalNo = '',
      card,
      userInfo,
    } = shown!.scope as Partial<PerpaidController> & {
      card?: { CARD_SHOW: string }
      userInfo?: { hospitalCode: string }
    }
    // On an array toContain compares whole elements, so this finds a field that equals the marker,
    // not one that merely contains it.
    expect([inHospitalNo, card?.CARD_SHOW, userInfo?.hospitalCode]).not.toContain(NUMBER)
  },
)

/**
 * The third value tells whose change must close the screen: the next patient of the same account,
 * or the next account.
 */
const records: [state: string, record: Record<string, unknown>, next: 'patient' | 'account'][] = [
  ['inpatient_payment_detail', { detailItem: { INP_NO: NUMBER } }, 'patient'],
  ['inpatient_paid_detail', { stay: { INP_NO: NUMBER } }, 'patient'],
  ['zerede_inpatient_payment', { stay: { INP_NO: NUMBER } }, 'patient'],
  ['zerede_inpatient_payment', { messageId: NUMBER }, 'account'],
  ['paid_record', { params: { PLACE: '0', REC_MASTER_ID: NUMBER } }, 'account'],
  ['clinic_paid_message', { params: { PLACE: '2', REC_MASTER_ID: NUMBER } }, 'account'],
  ['clinic_refund_apply', { refundInformation: { rows: [{ REC_MASTER_ID: NUMBER }] } }, 'account'],
  ['refund_apply', { applyInfo: { OUT_TRADE_NO: NUMBER } }, 'account'],
  ['refund_detail', { params: { OUT_TRADE_NO: NUMBER } }, 'account'],
  ['refund_detail_new', { OUT_TRADE_NO: NUMBER }, 'account'],
]

it.each(
  records.flatMap(([state, record, next]) =>
    [true, false].map((isKept) => ({ state, record, next, isKept })),
  ),
)('$state shows nothing to the next $next, kept: $isKept', async ({ state, record, next, isKept }) => {
  const app = await startAtHospital()
  // Looks up the shown scope on each call, since the screen may have been built anew after the
  // return.
  const isOwn = () => (app.router.shown!.scope as Scope & { isOwn: () => boolean }).isOwn()
  await app.go(state as 'price', record)
  await app.pass()
  // Without this check the false at the end would prove little, as a screen that never belonged to
  // anyone would pass too.
  expect(isOwn()).toBe(true)
  await app.go('price')
  if (!isKept) app.router.clearKept()
  // Either the current patient or the user record in the memory cache is replaced; the latter is a
  // copy, so the demo account itself is not handed over.
  if (next === 'patient')
    app.get('CustomPatientService').makeCurrent(patientRow(accounts.value[0].patients[1], '2101'), 'chosen')
  else
    app
      .get('CacheServiceBus')
      .getMemoryCache()
      .set(CACHE_CONSTANTS.MEMORY_CACHE.CURRENT_USER_RECORD, { ...accounts.value[1].record })
  const send = vi.spyOn(app.get('HttpServiceBus'), 'connect')
  app.router.back()
  await app.pass()
  expect(app.router.name).toBe(state)
  expect(isOwn()).toBe(false)
  expect(JSON.stringify(send.mock.calls.map(([{ params }]) => params))).not.toContain(NUMBER)
})
