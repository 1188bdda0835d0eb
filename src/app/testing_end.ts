/** What each test file leaves behind and has to end: the code of the app lives on in the next one. */
export const endings = new Set<() => unknown>()
