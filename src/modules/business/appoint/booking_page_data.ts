import { isSilent } from '@/app/HttpServiceBus'
import '@/common/Current'
import type { Code } from '@/common/records'
import { awaitRequests } from '@/common/requests'
import { injector } from '@/screen_framework/injector'
import type { BookingFees } from '../appointment/BookingFees'
import type { AppointCardList } from '../appointment/booking_cards'
import '../hospital/HospitalService'
import type { BookingConfirmation } from './BookingConfirmation'
import type { PreferentialInfo } from './BookingConfirmService'
import { type Settings, settingsOf } from './booking_settings'

interface PageData {
  /** Null: the server has not said what the booking costs. */
  page: PreferentialInfo | null
  settings: Settings
}

/** Ends when all that `ask` asked for is over, whatever became of it. */
const whenOver = (ask: () => void) =>
  new Promise<void>((resolve) => {
    if (!awaitRequests(ask, resolve)) resolve()
  })

/** Asks for all that a confirm page depends on; null when some of it did not come. */
export async function loadPageData(
  { options, booking, patient }: BookingConfirmation,
  { fees, onCards }: { fees: BookingFees; onCards: (cards: AppointCardList) => void },
): Promise<PageData | null> {
  const { hospital, user } = injector.get('Current')
  const { IS_ONLINE, DEPT_CODE } = booking.SELECT_DEPTGROUPDATA
  const { USER_ID, USER_VS_ID } = patient
  const data: PageData = { page: options.hasFixedPrice ? {} : null, settings: {} }
  let isAnswered = false
  let hasFailed = false
  const onError = () => void (hasFailed = true)

  const askCards = () =>
    options.service.queryClientinfo(
      {
        ...{ hospitalID: hospital.id, USER_ID, USER_VS_ID, IS_ONLINE },
        ...(options.state === 'appoint_confirm' && {
          DEPT_CODE,
          isConsltation: booking.consultation ? 1 : 0,
        }),
      },
      onCards,
      onError,
    )
  const askSettings = () =>
    injector.get('HospitalService').getParamValueByName(
      hospital.id,
      settingsOf(options.rules),
      (reply) => {
        if (isSilent(reply)) return onError()
        if (reply.data) data.settings = reply.data
        isAnswered ||= !!reply.data
      },
      onError,
    )
  const askPriceOf = (AMOUNT: Code, onPage: (page: PreferentialInfo) => void) => {
    if (options.hasFixedPrice) return
    options.service.getPreferentialType(
      {
        HOSPITAL_ID: hospital.id,
        IS_ONLINE,
        USER_ID: user.USER_ID,
        USER_VS_ID,
        TYPE: booking.selSchedule.BUSSINESS_TYPE,
        AMOUNT,
        DOCTOR_CLINIC_TYPE: booking.doctorInfo.DOCTOR_CLINIC_TYPE,
        CLINIC_TYPE: booking.selSchedule.CLINIC_TYPE,
      },
      onPage,
      onError,
    )
  }
  // Today's numbers have their price before anybody knows the card.
  const asked = () => (options.asksSettingsFirst ? fees.asked : fees.own.SUM_FEE)
  const askPrice = () =>
    askPriceOf(asked(), (page) => {
      data.page = fees.page = page
      isAnswered = true
    })

  const [first, second] = options.asksSettingsFirst ? [askSettings, askPrice] : [askPrice, askSettings]
  await whenOver(() => {
    askCards()
    first()
  })
  // Without an answer to the first question nobody asks the second one.
  if (!hasFailed && isAnswered) await whenOver(second)
  // The patient may still take a card that costs nothing: what is left of their own price then, only the server knows.
  const { SUM_FEE } = fees.own
  if (!hasFailed && fees.hasSpecial && asked() !== SUM_FEE) {
    await whenOver(() => askPriceOf(SUM_FEE, (page) => (fees.pageWithoutCard = page)))
    hasFailed ||= !fees.pageWithoutCard
  }
  return hasFailed ? null : data
}
