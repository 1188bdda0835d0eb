import { injector, isRegistered } from '@/screen_framework/injector'
import type { Params, Router } from '@/screen_framework/router'
import type { State, StateName } from '@/screen_framework/states'
import { LOGIN_SCREENS } from '@/modules/business/login/login_records'
import { kindOf } from '@/modules/business/payment/order_kinds'
import type { PayOrder } from '@/modules/business/payment/pay_order'
import './CacheServiceBus'
import { CACHE_CONSTANTS, OF_PAGE } from './CACHE_CONSTANTS'
import {
  forgetLaunchAddress,
  forgetPersonOfPage,
  isFramedByApp,
  isLinkForLogin,
  isLinkUsedUp,
  isOpenedByLink,
  keepValues,
  putBackValues,
  resumePerson,
} from './launch_link'

/** Where the page goes on once it has been loaded anew. */
const NEXT_SCREEN = 'nextScreen'
/** In place of an address: the link leads there once more. */
const BY_LINK = 'link'
const HOME = 'home->MAIN_TAB'
/** Whose screen it was. */
const NEXT_OF = 'nextScreenOf'
/** At which hospital. */
const NEXT_PLACE = 'nextPlace'
/** When it was last loaded anew. */
const LOADED_AT = 'loadedAt'
const SOON = 10_000

const RECORDS = 'appointment_regist_list'
const CONSULTATIONS = 'consultation_order'
/** Where the patient finds what these screens show, once the record that they were opened with is gone. */
const FOUND_AT: { [N in StateName]?: StateName | ((record: Params) => StateName | undefined) } = {
  appointment_result: RECORDS,
  appointment_regist_detil: RECORDS,
  video_interrogation: RECORDS,
  purchase_medince: RECORDS,
  // What waits for its money stands among the records; a bill or a top-up where it was chosen.
  payOrder: ({ payData }) => {
    if (!payData) return undefined
    const { kind } = payData as PayOrder
    const { business, state } = kindOf({ kind })
    return business === 0 || kind === 'consultation' ? state : undefined
  },
  consult_pay: CONSULTATIONS,
  wait_chatting: CONSULTATIONS,
  consult_order_detail: CONSULTATIONS,
  consult_satisfaction: CONSULTATIONS,
  // These find by themselves what there is to pay.
  clinic_payment_revise: 'clinic_payment_revise',
  clinic_payment_hos: 'clinic_payment_hos',
  patient_card_recharge: 'patient_card_recharge',
  perpaid: 'perpaid',
  consulationnote: 'consulationnote',
  rush_clinic_success: 'rush_clinic_record_list_new',
  rush_clinic_detail: 'rush_clinic_record_list_new',
  waiting_for_payment_detail: 'rush_clinic_record_list_new',
  vip_appoint_detail: 'vip_appoint_record',
  clinicPaid: 'clinicPaid',
  perpaid_record: 'perpaid_record',
  patient_card_records: 'patient_card_records',
  recharge_records: 'recharge_records',
}

/** It says all by itself, and opening it does nothing else. */
const isBare = (state: State, record: Params) =>
  !state.acts &&
  Object.entries(record).every(
    ([name, value]) => value === undefined || name === 'onBack' || value === state.params[name],
  )

/** The present screen, or the nearest one behind it that is something without a record. */
export function screenAfterReload({ entries, index }: Pick<Router, 'entries' | 'index'>): string {
  for (const { state, record } of entries.slice(0, index + 1).reverse()) {
    const found = FOUND_AT[state.name as StateName]
    const name = typeof found === 'function' ? found(record) : found
    if (name) return name
    if (isBare(state, record)) return state.name
  }
  return HOME
}

/** The link has yet to log somebody in: whoever looks up its code in another app comes back to the link. */
const isOnTheWayIn = ({ acts, name }: State) =>
  acts === 'login' || (LOGIN_SCREENS.includes(name) && isLinkForLogin())

/** The first screen that this page has led to by itself, and whether the patient has left it since. */
let first: { name: string; isLeft: boolean } | null = null

function followFirst({ name }: State) {
  if (first) first.isLeft ||= name !== first.name
  else if (name !== HOME) first = { name, isLeft: false }
}

/** Only the link knows which report or doctor is shown. */
const isWhereLinkLed = ({ name }: State) =>
  isOpenedByLink() && !isLinkUsedUp() && first?.name === name && !first.isLeft

/** Its code has not come: the next try follows it. */
const isLinkLost = () => isOpenedByLink() && !isRegistered('LaunchHandlingService')

const accountOnDevice = () =>
  String(injector.get('CacheServiceBus').getStorageCache().get(CACHE_CONSTANTS.STORAGE_CACHE.USER_ID) ?? '')

let isGoingHome = false
export function reloadAtHome() {
  isGoingHome = true
  location.reload()
}

/** Where the patient is, for the start that follows. */
export function noteScreen(router: Router) {
  const { current } = router
  if (!current || isFramedByApp() || isLinkLost()) return
  if (isOnTheWayIn(current)) return sessionStorage.removeItem(NEXT_SCREEN)
  const name = isGoingHome ? HOME : screenAfterReload(router)
  const isLost = name !== current.name && isWhereLinkLed(current)
  sessionStorage.setItem(NEXT_OF, accountOnDevice())
  keepValues(NEXT_PLACE, OF_PAGE)
  sessionStorage.setItem(NEXT_SCREEN, isLost ? BY_LINK : router.states.get(name)!.address)
}

/** Phones end a page that is out of sight when their memory is short, and load it anew when it is looked at. */
export function followVisibility(router: Router) {
  first = null
  isGoingHome = false
  router.onChangeDone(() => {
    if (router.current && !isOnTheWayIn(router.current)) followFirst(router.current)
  })
  addEventListener('pagehide', () => noteScreen(router))
  document.addEventListener('visibilitychange', () => {
    if (document.visibilityState === 'hidden') noteScreen(router)
    else sessionStorage.removeItem(NEXT_SCREEN)
  })
}

/** Only an address that was opened anew has no place in the browser's history yet. */
export const isLoadedAnew = () => !!history.state && !isFramedByApp() && !!sessionStorage.getItem(NEXT_SCREEN)

/** Its address; null after any other start. */
export function takeNextScreen() {
  if (isFramedByApp()) return null
  if (!history.state) forgetPersonOfPage()
  resumePerson()
  const address = isLoadedAnew() ? sessionStorage.getItem(NEXT_SCREEN) : null
  sessionStorage.removeItem(NEXT_SCREEN)
  if (!address) return null
  const last = Number(sessionStorage.getItem(LOADED_AT))
  sessionStorage.setItem(LOADED_AT, String(Date.now()))
  const owner = sessionStorage.getItem(NEXT_OF)
  const isOfOther = !!owner && owner !== accountOnDevice()
  // Another tab has logged them off: nothing here is for whoever comes now.
  if (isOfOther) forgetLaunchAddress()
  else putBackValues(NEXT_PLACE)
  // Whoever loads it once more sees nothing good there.
  const next = isOfOther || Date.now() - last < SOON ? `/${HOME}` : address
  if (next === BY_LINK) return null
  // The patient had gone on from where the link led.
  first = { name: HOME, isLeft: true }
  return next
}
