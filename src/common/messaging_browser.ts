export const isMessagingBrowser = () => /micromessenger/i.test(navigator.userAgent)
