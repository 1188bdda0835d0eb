import { textsOf } from '@/common/text'
import { injector } from '@/screen_framework/injector'

/** Tells what has to be known before `goOn`; who closes it by a tap beside it stays where they are. */
export function tellBefore(goOn: () => void, content: string | undefined, title: string) {
  if (!content) return goOn()
  injector.get('VumoMessageService').message({
    title,
    content,
    okText: textsOf('appointment')('ok', '知道了'),
    tapBgToClose: true,
    onOk: (isTapped) => isTapped && goOn(),
  })
}
