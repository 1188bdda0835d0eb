import { textsOf } from '@/common/text'
import { injector } from '@/screen_framework/injector'
import { plugins } from '@/screen_framework/plugins'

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

/** Doctors of network departments see their patients by video, which only the phone app can show. */
export function whyNoVideo() {
  if (plugins().device) return undefined
  const text = textsOf('appoint_confirm')
  const elsewhere = text('bookElsewhere', '请在手机应用中预约，或选择其他科室')
  return text('notSuportnetWork', '网络科室暂不支持网页版！') + elsewhere
}
