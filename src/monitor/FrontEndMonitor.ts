import type { LaunchParam } from '@/app/launch_params'
import { appIDCheck, getUrlQueryParam, stored } from './Common'
import { Config } from './Config'
import { getRequest } from './Http'
import { Oculark } from './Oculark'
import { complain, safely, whenQuiet } from './safely'
import { Trailo } from './Trailo'

declare global {
  interface Window {
    /** The monitoring agent; missing where its script did not load. */
    VumoMonitor?: { FrontEndMonitor: typeof FrontEndMonitor }
    /** Reports errors, once the agent is started. */
    oculark?: Oculark
    /** Counts clicks and records routes, once the agent is started. */
    trailo?: Trailo
  }
}

const FAILURE = '前端监控初始化失败'

/** Starts the agent; create it once. */
export class FrontEndMonitor {
  private oculark?: Oculark
  private trailo?: Trailo

  constructor(appId?: string, appVersion?: string) {
    safely(FAILURE, () => {
      const id = appId || import.meta.env.HV_MONITOR_DEFAULT_CODE || ''
      const version = appVersion || storedVersion() || 'Unknown'
      const aps = getUrlQueryParam(location.href, 'aps' satisfies LaunchParam)
      window.oculark = this.oculark = new Oculark(id, version)
      window.trailo = this.trailo = new Trailo(id, version, aps)
      // Errors are reported from its answer on, also those of the start.
      this.initConfig(id)
      whenQuiet(FAILURE, () => this.pvRecord(id, aps))
    })
  }

  private initConfig(appId: string) {
    if (!appIDCheck(appId)) return complain('前端监控初始化失败，appId不合法')
    getRequest(`${Config.SERVER_URL}${Config.QUERY_CONFIG}?appId=${appId}`).then((text) =>
      safely('前端监控获取配置参数JSON解析失败', () => this.applyConfig(text)),
    )
  }

  private applyConfig(text: string) {
    const reply = JSON.parse(text || '{}')
    if (reply?.success !== true) return complain('前端监控初始化失败,', reply?.message)
    const { active, configParams } = reply.data
    const params = JSON.parse(configParams || '{}')
    if (!params || typeof params !== 'object') throw new TypeError(configParams)
    const record = { ...params, active }
    this.oculark?.config(record)
    this.trailo?.config(record)
  }

  private pvRecord(appId: string, aps: string) {
    const from = aps && `&aps=${aps}`
    getRequest(`${Config.SERVER_URL}${Config.PV_RECORD}?appId=${encodeURIComponent(appId)}${from}`)
  }
}

function storedVersion() {
  try {
    return stored('appVersion')
  } catch {
    return null
  }
}
