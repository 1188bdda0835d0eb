/** The server writes "off" as 0 or "0"; what is absent or empty says nothing. */
export const readsAsZero = (value: unknown) => Number.parseInt(String(value), 10) === 0

/** The server writes "on" as 1, "1", true or "true". */
export const isOn = (value: unknown) => ['1', 'true'].includes(String(value))
