import type { FieldName } from '@/common/field_names'
import { textsOf } from '@/common/text'
import { injector } from '@/screen_framework/injector'
import '@/vumo_framework/VumoMessageService'

/** Han, letters, digits, the space and the usual marks: what the doctors' side can show. Line breaks are none. */
const READABLE =
  /^[\u4e00-\u9fa5A-Za-z0-9 ，。、？！“”（）／：；【】《》｛｝—～·…¥£•./(){}[\]#%^*+=_\\|$&:;~,?!<>@"'-]*$/

/** Says so when a text has anything else; `field` is its row in the form. */
export function isReadable(text: string, field?: FieldName) {
  if (READABLE.test(text)) return true
  const content = textsOf('consultation')('readable', '请勿输入中文、英文、数字和常用标点之外的内容！')
  injector.get('VumoMessageService').broadcast({ content, field, duration: 3000 })
  return false
}
