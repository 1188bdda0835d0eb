import { Current } from '@/common/Current'
import { LoadedRecord } from '@/common/LoadedRecord'
import { Rating } from '@/common/Rating'
import { Sending } from '@/common/Sending'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { ConsultOrderDetailService } from './ConsultOrderDetailService'
import { ConsultSatisfactionService } from './ConsultSatisfactionService'
import { type ConsultOrder, isOver, isRated, type OrderKey, type RatedConsultItem } from './consult_order'
import { isReadable } from './consult_text'
import { OrderScreen } from './OrderScreen'

declare module '@/screen_framework/states' {
  interface Opened {
    consult_satisfaction: OrderKey
  }
}

/** What a patient says of the doctor, once a consultation is over. */
export class ConsultationSatisfactionController extends OrderScreen {
  rating = new Rating<RatedConsultItem>()
  /** What the hospital asks; absent until the order is known. */
  items: LoadedRecord<RatedConsultItem[]> | null = null
  readonly sending = new Sending()

  constructor(
    router: Router,
    current: Current,
    details: ConsultOrderDetailService,
    message: VumoMessageService,
    listeners: VumoListenerRegister,
    private readonly service: ConsultSatisfactionService,
  ) {
    super('consult_satisfaction', router, current, details, message, listeners)
  }

  protected screenOf(order: ConsultOrder) {
    return isOver(order) && !isRated(order) ? 'consult_satisfaction' : super.screenOf(order)
  }
  protected whyElsewhere(order: ConsultOrder) {
    return isRated(order) ? textsOf('consult_satisfaction')('rated', '您已评价') : undefined
  }
  protected show({ hospitalId }: ConsultOrder) {
    this.items ??= new LoadedRecord(
      'opened',
      (onReply, onError) =>
        this.service.querySurveyItems(
          hospitalId,
          (reply) => {
            if (onReply(reply)) this.rating.items = reply.data ?? []
          },
          onError,
        ),
      { empty: textsOf('consult_satisfaction')('noItems', '获取医生评价项异常，请稍后重试') },
    )
  }

  async submit() {
    const { rating, sending, service } = this
    if (!rating.items.length || sending.isBusy || !isReadable(rating.comment)) return
    rating.complete(5)
    const evaluation = service.evaluationOf(this.order!, rating.items, rating.comment)
    const release = sending.hold()
    const result = await service.calculateDoctorScore(evaluation)
    release()
    if (!this.$isShown) return
    const text = textsOf('consult_satisfaction')
    if (!result) return this.message.broadcast({ content: text('noScore', '评价医生失败，请稍后重试') })
    const save = () => this.save({ ...evaluation, DOCTOR_SCORE: result.score })
    if (!result.isPoor || rating.comment) return save()
    this.message.confirm({
      title: textsOf('commonText')('warmTipMsg', '温馨提示'),
      content: text('why', '医生服务不满意？写下您的评价意见可以帮助医生提高服务质量哦~'),
      okText: textsOf('commonText')('backwriteMsg', '去填写'),
      cancelText: textsOf('commonText')('upMsg', '坚持提交'),
      onSelect: (isOk) => {
        if (isOk) rating.askForComment()
        else if (this.$isShown) void save()
      },
    })
  }

  private async save(evaluation: Parameters<ConsultSatisfactionService['submitSatisfactionData']>[0]) {
    if (this.sending.isBusy) return
    const release = this.sending.hold()
    const isSaved = await this.service.submitSatisfactionData(evaluation)
    release()
    if (!this.$isShown) return
    if (isSaved) this.openInstead('consult_order_detail')
    // The answer may have got lost on its way: the order knows whether it is rated.
    else this.record.load()
  }
}

VumoModule()
  .group('vumo.helvaran.consultation.consult_satisfaction.controller')
  .type('controller')
  .name('ConsultationSatisfactionController')
  .params([
    'Router',
    'Current',
    'ConsultOrderDetailService',
    'VumoMessageService',
    'VumoListenerRegister',
    'ConsultSatisfactionService',
  ])
  .action((...services) => new ConsultationSatisfactionController(...services))
  .build()
