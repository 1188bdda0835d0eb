/** Switches come as numbers, texts or not at all: absent, empty, 0, "0" and "false" are off. */
export const isOn = (flag: unknown) => !['', '0', 'false'].includes(String(flag ?? ''))

/** Begins with a whole number that is 0: what is absent or empty is not 0. */
export const readsAsZero = (value: unknown) => parseInt(String(value), 10) === 0
