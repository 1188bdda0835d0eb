import type { DeptRecord } from '@/common/records'
import { textsOf } from '@/common/text'
import { injector } from '@/screen_framework/injector'
import '@/vumo_framework/VumoMessageService'
import { type DoctorRecord, isNetworkDept } from '../booking'

/** The terms of a doctor, each under its heading. */
export function termsOf(
  { APPOINT_NOTIFICATION, REGISTER_NOTIFICATION, NETWORK_REGIST_NOTIFICATION }: DoctorRecord,
  dept: DeptRecord,
) {
  const text = textsOf('doctor_info')
  const registration = text('registRule', '挂号条款')
  const all = isNetworkDept(dept)
    ? [[registration, NETWORK_REGIST_NOTIFICATION]]
    : [
        [text('appointRule', '预约条款'), APPOINT_NOTIFICATION],
        [registration, REGISTER_NOTIFICATION === APPOINT_NOTIFICATION ? '' : REGISTER_NOTIFICATION],
      ]
  return all.flatMap(([heading, terms]) => (terms ? [{ heading: heading!, terms }] : []))
}

/** Goes on once the patient agrees; at once where there is nothing to agree to. */
export function agreeTo(terms: string | undefined, onAgreed: () => void) {
  if (!terms) return onAgreed()
  injector.get('VumoMessageService').confirm({
    title: textsOf('doctor_info')('appointRegistRule', '预约挂号条款'),
    content: terms,
    onSelect: (isOk) => isOk && onAgreed(),
  })
}
