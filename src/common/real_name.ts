import type { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import type { Code } from './records'

const states = [
  ['isBeingProcessed', '正在处理...'],
  ['isBeingOk', '已通过'],
  ['isBeingFalse', '认证失败'],
] as const

/** How far the proof of a name and ID number is, by its `FLAG`. */
export function realNameText(i18n: VumoI18nService, flag?: Code) {
  const [key, text] = states[parseInt(String(flag))] ?? ['isBeingNoKnow', '未认证']
  return i18n.get(`comm_patient_detail.${key}`, text)
}

/** A name that is proved, or being looked at, stays as it is. */
export const isRealName = (flag?: Code) => ['0', '1'].includes(String(flag))
