import type { FieldName } from '@/common/field_names'
import { textsOf } from '@/common/text'
import { injector } from '@/screen_framework/injector'
import '@/vumo_framework/VumoMessageService'

/** All but Han, letters, digits, the space and the usual marks: the doctors' side cannot show it. */
const UNREADABLE =
  /[^\u4e00-\u9fa5A-Za-z0-9 ，。、？！“”（）／：；【】《》｛｝—～·…¥£•./(){}[\]#%^*+=_\\|$&:;~,?!<>@"'-]/gu

const plain = (sign: string) => sign.normalize('NFKC')

/** What phones write that is unreadable, and the same in signs that are not. */
const SIGNS: [RegExp, string | ((sign: string) => string)][] = [
  // Digits in a frame come apart into several signs.
  [/(\d)\ufe0f?\u20e3/g, '($1)'],
  [/[\p{Cf}\ufe00-\ufe0f]|[^\P{Cc}\s]/gu, ''],
  [/[^\S\n]/g, ' '],
  // Units of one sign, full-width letters and signs, Roman numbers.
  [/[\u338d-\u338f\u3395-\u3398\u339b-\u339e\u2160-\u217f]/g, plain],
  [/[\uff01-\uff5e]/g, (sign) => (/[，？！（）／：；｛｝～]/.test(sign) ? sign : plain(sign))],
  [/[\u2460-\u2473]/g, (sign) => `(${plain(sign)})`],
  [/℃|[°˚º](?!F)C?/g, '度'],
  [/×(?= *\d)/g, '*'],
  [/[μµ]g/g, '微克'],
  [/[μµ](?=[A-Za-z])/g, '微'],
  [/[≥≧]/g, '>='],
  [/[≤≦]/g, '<='],
  [/[\u2010-\u2013\u2015\u2212]/g, '-'],
  [/[‘’]/g, "'"],
  [/￥/g, '¥'],
  [/〇/g, '零'],
]

/** A text as the doctors' side can show it; what has no readable sign stays. */
export function inReadableSigns(text: string, { hasLines = false } = {}) {
  const lines = text.replace(/\r\n?|[\v\f\u0085\u2028\u2029]/g, '\n')
  const written = SIGNS.reduce((said, [sign, other]) => said.replace(sign, other as string), lines)
  if (hasLines) return written
  return written
    .replace(/^\s*\n|\n\s*$/g, '')
    .replace(/(.) *\n\s*/gu, (_, last: string) => last + (/\p{P}/u.test(last) ? ' ' : '；'))
}

/** Says what nobody can read there, or that it has become too long; `field` is its row in the form. */
export function isReadable(text: string, field: FieldName, most = Infinity) {
  const say = (key: string, chinese: string, values: Record<string, unknown>) => {
    const content = textsOf('consultation')(key, chinese, values)
    injector.get('VumoMessageService').broadcast({ content, field, duration: 3000 })
    return false
  }
  const unreadable = [...new Set(text.match(UNREADABLE))].slice(0, 5)
  const signs = unreadable.map((sign) => `“${sign}”`).join('、')
  if (signs) return say('unreadable', '不能输入{{signs}}，请改用文字', { signs })
  const count = text.length - most
  return count <= 0 || say('tooLong', '内容过长，请删减{{count}}个字', { count })
}
