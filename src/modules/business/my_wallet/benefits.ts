import type { ServerResult } from '@/app/HttpServiceBusService'

/** Rebates, coupons and the fund for free registrations. */
export const BENEFITS = 'freeRgtPay/action/freeRgtPayActionC.jspx'

/** Of its refusals only those are worded for patients that it marks so. */
export const forPatients = <T>({ success, data, message, alertType }: ServerResult<T>) => ({
  success,
  data,
  message: alertType === 'ALERT' ? message : undefined,
})
