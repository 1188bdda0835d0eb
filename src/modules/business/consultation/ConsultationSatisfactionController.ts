import { Current } from '@/common/Current'
import { LoadedList } from '@/common/LoadedRecord'
import { LONGEST_COMMENT, Rating } from '@/common/Rating'
import { Sending } from '@/common/Sending'
import { textsOf } from '@/common/text'
import { UnansweredService } from '@/common/UnansweredService'
import type { Router } from '@/screen_framework/router'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { lostText } from '../satisfaction/Survey'
import { ConsultOrderDetailService } from './ConsultOrderDetailService'
import { ConsultSatisfactionService } from './ConsultSatisfactionService'
import { type ConsultOrder, isOver, isRated, type OrderKey, type RatedConsultItem } from './consult_order'
import { inReadableSigns, isReadable } from './consult_text'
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
  items: LoadedList<RatedConsultItem> | null = null
  readonly sending = new Sending()

  constructor(
    router: Router,
    current: Current,
    details: ConsultOrderDetailService,
    message: VumoMessageService,
    listeners: VumoListenerRegister,
    private readonly service: ConsultSatisfactionService,
    private readonly unanswered: UnansweredService,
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
    this.items ??= new LoadedList(
      'opened',
      (onReply, onError) =>
        this.service.querySurveyItems(
          hospitalId,
          (reply) => {
            if (onReply(reply)) this.rating.items = this.items?.data ?? []
          },
          onError,
        ),
      { empty: textsOf('consult_satisfaction')('noItems', '获取医生评价项异常，请稍后重试') },
    )
  }

  async submit() {
    const { rating, sending, service } = this
    const comment = inReadableSigns(rating.comment)
    if (!rating.items.length || sending.isBusy || !isReadable(comment, 'comment', LONGEST_COMMENT)) return
    rating.complete(5)
    const evaluation = service.evaluationOf(this.order!, rating.items, comment)
    const release = sending.hold()
    const result = await service.calculateDoctorScore(evaluation)
    release()
    if (!this.$isShown) return
    const text = textsOf('consult_satisfaction')
    if (!result) return this.message.broadcast({ content: text('noScore', '评价医生失败，请稍后重试') })
    const save = () => this.save({ ...evaluation, DOCTOR_SCORE: result.score })
    if (!result.isPoor || comment) return save()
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
    const { reply, found } = await this.unanswered
      .send(['consult_satisfaction', this.id], null, {
        send: async () => (await this.service.submitSatisfactionData(evaluation)) ?? null,
        look: () => this.findRating(),
      })
      .finally(release)
    if (!this.$isShown) return
    if (reply?.success || found) return this.openInstead('consult_order_detail')
    if (!reply) return this.message.refused(null, lostText(found))
    this.message.refused(reply)
    // Perhaps as it was rated from another device.
    this.record.load()
  }
  /** The order knows whether it is rated. */
  private findRating() {
    return new Promise<true | null | undefined>((resolve) =>
      this.details.getOrderDetail(
        this.id,
        ({ success, data }) => resolve(success && data ? isRated(data) || null : undefined),
        () => resolve(undefined),
      ),
    )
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
    'UnansweredService',
  ])
  .action((...services) => new ConsultationSatisfactionController(...services))
  .build()
