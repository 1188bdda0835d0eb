import { expect, it } from 'vitest'
import { startTestApp } from '@/app/testing'
import { priceFor } from '@/modules/business/consultation/consult_price'
import type { ConsultDoctor, ConsultKind } from '../DoctorConsultationService'
import { offerOf, pricesOf } from './consult_offer'

startTestApp()

const open = { imState: 1, imPrice: 30, phoneState: 1, phonePrice: 50, phonePreferentialPrice: 30 }
it.each<[string, ConsultKind, ConsultDoctor, boolean, string, string?, unknown?]>([
  ['for a day', 'im', { ...open, imAutoFinishTime: 86400 }, false, '30元(24小时)', undefined, 30],
  ['without an end', 'im', open, false, '30元/次', undefined, 30],
  ['for nothing', 'im', { ...open, imPrice: 0 }, false, '免费义诊', undefined, 0],
  ['for a known patient', 'phone', open, true, '30元/次', '原价：50元', 30],
  ['at the same price', 'phone', { ...open, phonePrice: 30 }, true, '30元/次', undefined, 30],
  [
    'free for known patients',
    'phone',
    { ...open, phonePreferentialPrice: 0 },
    true,
    '免费义诊',
    '原价：50元',
    0,
  ],
  [
    'without a price for them',
    'phone',
    { ...open, phonePreferentialPrice: '' },
    true,
    '50元/次',
    undefined,
    50,
  ],
  ['full', 'phone', { ...open, phoneIsFull: true }, false, '已约满'],
  ['paused', 'video', { videoState: 2 }, false, '暂停咨询'],
  ['at other times', 'video', { videoState: 3 }, false, '暂未开诊'],
  ['not by text', 'im', { imState: 3 }, false, '暂未开通'],
  ['unknown', 'video', {}, true, '暂未开通'],
])('a consultation %s by %s', (_, kind, doctor, isKnown, text, original, amount) => {
  const offer = offerOf(doctor, kind, isKnown)
  expect([offer.text, offer.original]).toEqual([text, original])
  expect(offer.isOpen).toBe(amount !== undefined)
  if (offer.isOpen) expect(priceFor({ ...pricesOf(doctor, kind), isRegular: isKnown })).toBe(amount)
})
