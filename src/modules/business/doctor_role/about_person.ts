/*
 * Words a patient's sex and age as one short line, in the texts of the screen that shows it.
 */
import { isCode } from '@/common/flags'
import type { Code } from '@/common/records'
import { textsOf } from '@/common/text'

/** "男 · 38岁" */
export function aboutPerson(screen: 'care_me' | 'evaluation_record' | 'patientInfo', sex?: Code, age?: Code) {
  const text = textsOf(screen)
  const name = isCode(sex, 1) ? text('man', '男') : text('woman', '女')
  // An age of digits gets the unit, so 38 gives 38岁; other text stays as it came, and a missing
  // age is filtered out below.
  const years = /^\d+$/.test(String(age)) ? `${age}${text('years', '岁')}` : age
  return [isCode(sex, '') ? '' : name, years].filter(Boolean).join(' · ')
}
