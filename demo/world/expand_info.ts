import { store } from '../core/operations'
import type { DemoPatient } from './accounts'

/** What the hospitals ask of a patient who books: living address, occupation, marriage, a child's parent. */
const asked: Record<string, string> = { '2101': '2,3,4,5' }
const occupations = ['职员', '教师', '医务人员', '工人', '农民', '学生', '学龄前儿童', '退休人员', '其他']

const known = store(() => new Map<string, object>())

export const expandInfoOf = ({ USER_VS_ID }: DemoPatient, hospitalId = '') => ({
  PATIENT_EXT_INFO: asked[hospitalId] ?? 0,
  OCCUPATIONS_LIST: occupations.map((ITEM_NAME) => ({ ITEM_NAME })),
  CHILDREN_AGE_SHOW: 14,
  EXPAND_INFO: known.value.get(USER_VS_ID),
})

export function keepExpandInfo({ USER_VS_ID }: DemoPatient, text = '{}') {
  const info = JSON.parse(text)
  // -1: the app was not to ask.
  if (info.LIVE_PROVINCE_CODE !== -1) known.value.set(USER_VS_ID, info)
}
