/** Where the page keeps the address that opened it, for a reload. */
export const KEPT_ADDRESS = 'launchAddress'

/** A link, a partner or a message has opened the app: its address says more than the screen. */
export const isOpenedByLink = () =>
  /\?|telappoint\/|insuranceToAPP\//.test(location.href) || !!sessionStorage.getItem(KEPT_ADDRESS)

/** After a log-off a reload logs nobody in. */
export const forgetLaunchAddress = () => sessionStorage.removeItem(KEPT_ADDRESS)
