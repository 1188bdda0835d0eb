/** The server writes "off" as 0 or "0"; what is absent or empty says nothing. */
export const readsAsZero = (value: unknown) => Number.parseInt(String(value), 10) === 0
