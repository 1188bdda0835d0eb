import { textsOf } from '@/common/text'
import { injector } from '@/screen_framework/injector'
import '@/app/services/OperationMonitor'
import '@/vumo_framework/VumoMessageService'

/** What a visit card is, and where to get one; `state` is the screen that the patient asks on. */
export function explainVisitCard(state: string) {
  injector.get('OperationMonitor').record('countShowChardNoInf', state)
  const text = textsOf(state)
  injector.get('VumoMessageService').message({
    title: text('messageTitle', '温馨提示'),
    content: text(
      'cardNoinfo',
      '就诊卡是医院存储您就诊卡资料的磁性卡，是您与医院挂号，付款等交互的唯一实体凭据（某些地区可由医保卡代替），由于医疗的特殊和保密性需要，每家医院的就诊卡不通用。为保证您的挂号等操作的顺利进行，请正确填选您正在使用的就诊卡。没有就诊卡的患者，请到您就诊的医院凭个人身份证办理就诊卡。',
    ),
    okText: text('isOk', '确定'),
  })
}
