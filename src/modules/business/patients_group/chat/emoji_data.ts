/*
 * Builds the fixed table of chat emoji, pairing a code and a bracketed Chinese sign with a
 * picture. The pictures are bundled as raw SVG text, through the ?raw suffix of the icon imports,
 * and the emoji helper turns each into a data URL when the module is first loaded. Showing one
 * therefore needs no request of its own. The code, the sign and the drawing are all plain strings,
 * so the compiler can't notice a wrong pair: a new entry has to name the same code in its import,
 * its first argument and its last.
 */
import ue056 from '~icons/fluent-emoji-flat/slightly-smiling-face?raw'
import ue40b from '~icons/fluent-emoji-flat/face-screaming-in-fear?raw'
import ue416 from '~icons/fluent-emoji-flat/face-with-symbols-on-mouth?raw'
import ue412 from '~icons/fluent-emoji-flat/crying-face?raw'
import ue105 from '~icons/fluent-emoji-flat/smirking-face?raw'
import ue415 from '~icons/fluent-emoji-flat/seal?raw'
import ue414 from '~icons/fluent-emoji-flat/flushed-face?raw'
import ue020 from '~icons/fluent-emoji-flat/thinking-face?raw'
import ue407 from '~icons/fluent-emoji-flat/downcast-face-with-sweat?raw'
import ue057 from '~icons/fluent-emoji-flat/neutral-face?raw'
import ue409 from '~icons/fluent-emoji-flat/pleading-face?raw'
import ue418 from '~icons/fluent-emoji-flat/face-blowing-a-kiss?raw'
import ue404 from '~icons/fluent-emoji-flat/smiling-face-with-sunglasses?raw'
import ue411 from '~icons/fluent-emoji-flat/face-holding-back-tears?raw'
import ue106 from '~icons/fluent-emoji-flat/smiling-face-with-heart-eyes?raw'
import ue410 from '~icons/fluent-emoji-flat/face-with-spiral-eyes?raw'
import ue402 from '~icons/fluent-emoji-flat/smiling-face-with-horns?raw'
import ue00e from '~icons/fluent-emoji-flat/clapping-hands?raw'
import ue408 from '~icons/fluent-emoji-flat/sleeping-face?raw'
import ue403 from '~icons/fluent-emoji-flat/face-exhaling?raw'
import ue107 from '~icons/fluent-emoji-flat/grinning-face-with-smiling-eyes?raw'
import ue413 from '~icons/fluent-emoji-flat/loudly-crying-face?raw'
import ue406 from '~icons/fluent-emoji-flat/persevering-face?raw'
import ue108 from '~icons/fluent-emoji-flat/grinning-face-with-sweat?raw'
import ue420 from '~icons/fluent-emoji-flat/waving-hand?raw'
import ue405 from '~icons/fluent-emoji-flat/winking-face-with-tongue?raw'

export interface Emoji {
  emojiCode: string
  /** How it is written in a text. */
  chineseSign: string
  /** Its picture. */
  emojiUrl: string
}

/**
 * The namespace is put in because an SVG used as an image, unlike one inline in HTML, isn't drawn
 * without it. Replacing with a string pattern touches only the first match, the root element.
 * Encoding comes last, over the finished text: a raw # from a colour would otherwise end the URL
 * there, while as %23 it stays part of the drawing.
 */
const emoji = (emojiCode: string, chineseSign: string, drawing: string): Emoji => ({
  emojiCode,
  chineseSign,
  emojiUrl: `data:image/svg+xml,${encodeURIComponent(drawing.replace('<svg', '<svg xmlns="http://www.w3.org/2000/svg"'))}`,
})

/** In the order of the panel. */
export const emojiData = [
  emoji('ue056', '[微笑]', ue056),
  emoji('ue40b', '[吓]', ue40b),
  emoji('ue416', '[咒骂]', ue416),
  emoji('ue412', '[流泪]', ue412),
  emoji('ue105', '[坏笑]', ue105),
  emoji('ue415', '[装海豹]', ue415),
  emoji('ue414', '[糗大了]', ue414),
  emoji('ue020', '[疑问]', ue020),
  emoji('ue407', '[擦汗]', ue407),
  emoji('ue057', '[发呆]', ue057),
  emoji('ue409', '[可怜]', ue409),
  emoji('ue418', '[亲亲]', ue418),
  emoji('ue404', '[得意]', ue404),
  emoji('ue411', '[哭瞎]', ue411),
  emoji('ue106', '[色]', ue106),
  emoji('ue410', '[晕]', ue410),
  emoji('ue402', '[阴险]', ue402),
  emoji('ue00e', '[鼓掌]', ue00e),
  emoji('ue408', '[睡]', ue408),
  emoji('ue403', '[叹气]', ue403),
  emoji('ue107', '[憨笑]', ue107),
  emoji('ue413', '[大哭]', ue413),
  emoji('ue406', '[揪心]', ue406),
  emoji('ue108', '[流汗]', ue108),
  emoji('ue420', '[再见]', ue420),
  emoji('ue405', '[调皮]', ue405),
]
