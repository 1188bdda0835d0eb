const levelMapping: Record<string, number> = { DEBUG: 0, INFO: 1, WARN: 2, ERROR: 3 }

/** Writes to the console, in builds of mode "DEV" only. */
export const VumoLogger = {
  level: 0,
  levelMapping,
  isOn: import.meta.env.HV_MODE === 'DEV',
  /** A name outside the mapping silences every level. */
  setLevel(name: string) {
    this.level = levelMapping[name] ?? Infinity
  },
  debug: (text: string) => write('debug', 0, text),
  info: (text: string) => write('info', 1, text),
  warn: (text: string) => write('warn', 2, text),
  error: (text: string) => write('error', 3, text),
}

function write(channel: 'debug' | 'info' | 'warn' | 'error', level: number, text: string) {
  if (VumoLogger.isOn && level >= VumoLogger.level) console[channel](text)
}
