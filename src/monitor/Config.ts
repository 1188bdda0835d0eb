export const Config = {
  /** Without a setting it is the server that the page came from. */
  SERVER_URL: import.meta.env.HV_MONITOR_URL || '/vumo_nextframework_glimmark/',
  QUERY_CONFIG: 'config/qureyConfig.next',
  PV_RECORD: 'pvCounter/record.next',
  EXCEPTION_INTERFACE: 'monitorController/request.next',
  STATISTICS_INTERFACE: 'clickCounter/statistics.next',
  BEHAVIOR_RECORD: 'behavior/record.next',
}

/** What the back end sends for an application; any field may be missing or rubbish. */
export interface ConfigParams {
  active?: unknown
  console?: unknown
  phoneKey?: unknown
  storageKey?: unknown
  windowKey?: unknown
  prodEnvHost?: unknown
}

export const isOn = (flag: unknown) => String(flag) === '1'
export const textOf = (value: unknown) => (typeof value === 'string' ? value : '')
export const textsOf = (value: unknown): string[] =>
  Array.isArray(value) ? value.filter((one) => typeof one === 'string') : []
