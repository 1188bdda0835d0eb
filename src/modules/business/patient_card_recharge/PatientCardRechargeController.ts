import { DeploymentConfig } from '@/app/DeploymentConfig'
import { Current } from '@/common/Current'
import { isCode } from '@/common/flags'
import { LoadedRecord } from '@/common/LoadedRecord'
import type { Amount } from '@/common/money'
import { openedQuestion } from '@/common/owner'
import type { CardInfo } from '@/common/records'
import { Sending } from '@/common/Sending'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import type { RecordOf } from '@/screen_framework/states'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { cardsIn, PatientCardRechargeService } from './PatientCardRechargeService'
import { PatientCardRefundService, type RefundableInfo } from './PatientCardRefundService'
import { RechargeCard, type RechargeModule, type RechargeModuleInfo } from './recharge'

const STATE = 'patient_card_recharge'
/** A card that a hospital gives out for a while has settings of its own. */
const TEMPORARY = 7

/** A patient's visit card at the current hospital: its balance, topping it up and getting the money back. */
export class PatientCardRechargeController extends Scope {
  readonly module: LoadedRecord<RechargeModuleInfo>
  readonly sending = new Sending()
  card = new RechargeCard()
  rest?: Amount
  /** Text of the button that asks for the balance. */
  button = ''
  private tempCard?: 1

  constructor(
    private readonly router: Router,
    readonly current: Current,
    private readonly service: PatientCardRechargeService,
    private readonly refunds: PatientCardRefundService,
    private readonly message: VumoMessageService,
    listeners: VumoListenerRegister,
  ) {
    super()
    const opened = router.opened(STATE)
    let isFirst = true
    this.module = new LoadedRecord(
      'person',
      (onReply, onError) => {
        const { tempCard } = this
        const take = ({ rechargeInfo, emptyText }: RechargeModule) => {
          if (!onReply({ success: !!rechargeInfo, message: emptyText, data: rechargeInfo })) return
          if (rechargeInfo) this.show(rechargeInfo)
          if (tempCard) this.queryBalance(1)
        }
        if (isFirst && (opened.rechargeInfo || opened.emptyText)) take(opened)
        else service.getModuleFor(STATE, take, onError, tempCard)
        isFirst = false
        this.tempCard = undefined
      },
      {
        // The card of the one before is not to be topped up for the next.
        question: openedQuestion(opened, ['rechargeInfo', 'emptyText']),
        onClear: () => {
          this.card = new RechargeCard()
          this.forgetRest()
        },
      },
    )
    listeners.regist({
      when: 'ENTER',
      direction: 'back',
      action: () => {
        // What was on the card before a payment would look as if the money had not come.
        this.forgetRest()
        this.queryBalance(1)
      },
    })
  }

  private show({ CARD_NO = '', CARD_LIST, IS_OPEN_RHCMS, HOS_CARD_TYPE }: RechargeModuleInfo) {
    this.card = new RechargeCard()
    this.card.offer(cardsIn(CARD_LIST))
    this.card.CARD_SHOW = CARD_NO
    this.forgetRest()
    if (isCode(IS_OPEN_RHCMS, 1) && isCode(HOS_CARD_TYPE, 2))
      this.message.message({
        content: '未查询到您的社保卡，社保局发卡之后您才能进行在线充值！',
        okText: '我知道了',
      })
  }
  private forgetRest() {
    this.rest = undefined
    this.button = textsOf(STATE)('queryBalance', '查询余额')
  }

  private offers(name: 'PATIENT_RECHARGE' | 'PATIENT_QUERY' | 'PATIENT_RETURN') {
    return isCode(this.module.data?.[name], 1)
  }
  private get isSwitchedOff() {
    return DeploymentConfig.NO_RECHARGE_SERVICE_TYPES.includes(this.current.serviceType)
  }
  /** It has an address, or stands in the phone app. */
  private get hasOwnPage() {
    const { IS_SUPPORT_THIRD_RECHARGE_METHED, ACCESS_TYPE, THIRD_RECHARGE_METHED_URL } =
      this.module.data ?? {}
    return (
      isCode(IS_SUPPORT_THIRD_RECHARGE_METHED, 1) &&
      (isCode(ACCESS_TYPE, 2) || !!THIRD_RECHARGE_METHED_URL?.trim())
    )
  }
  get isEmpty() {
    return !this.canRecharge && !this.canQuery && !this.canRefund
  }
  /** Whoever has switched off all else takes no money on a page of its own either. */
  get canRecharge() {
    const isOpen = this.canQuery || this.offers('PATIENT_RETURN')
    return (this.offers('PATIENT_RECHARGE') || (this.hasOwnPage && isOpen)) && !this.isSwitchedOff
  }
  get canQuery() {
    return this.offers('PATIENT_QUERY')
  }
  get canRefund() {
    return this.offers('PATIENT_RETURN') && !this.isSwitchedOff
  }
  /** The card cannot be typed. */
  get cardIsDisabled() {
    return isCode(this.module.data?.IS_OPEN_RHCMS, 1)
  }

  onChangeCardNo(number: string) {
    this.card.CARD_SHOW = number
    this.forgetRest()
  }
  selectItem(card: CardInfo) {
    this.card.choose(card)
    this.forgetRest()
    if (!isCode(card.CARD_TYPE, TEMPORARY)) return this.queryBalance(1)
    this.tempCard = 1
    this.module.load()
  }

  private hasCard() {
    if (this.card.CARD_SHOW.trim()) return true
    const content = textsOf(STATE)('pHCardNo', '请选择或输入就诊卡')
    this.message.broadcast({ content, field: 'CARD_SHOW' })
    return false
  }

  /** 0: the user asks; 1: nobody does. */
  queryBalance(type: 0 | 1) {
    if (!this.canQuery || (type === 1 ? !this.card.CARD_SHOW : !this.hasCard())) return
    const { card } = this
    const { CARD_SHOW } = card
    const isSame = this.current.mark('user', 'patient', 'hospital')
    this.service.queryBalance(card, type, ({ REST_AMOUNT, BUTTON, cards }) => {
      if (card !== this.card || card.CARD_SHOW !== CARD_SHOW || !isSame()) return
      this.rest = REST_AMOUNT
      this.button = BUTTON || this.button
      if (cards) card.offer(cards)
    })
  }

  goRecharge() {
    const info = this.module.data ?? {}
    if (this.hasOwnPage) return this.openHospitalPage(info)
    if (!this.canRecharge || !this.hasCard()) return
    const isProposed = this.card.CARD_SHOW === info.CARD_NO
    const open = (found: RecordOf<'card_recharge_confirm'>) => this.router.go('card_recharge_confirm', found)
    this.sending.start(() => this.service.goRecharge(this.card, isProposed, open))
  }

  private openHospitalPage({ ACCESS_TYPE, THIRD_RECHARGE_METHED_URL = '' }: RechargeModuleInfo) {
    if (isCode(ACCESS_TYPE, 2))
      return void this.message.message({
        title: '消息',
        content: '请下载岚禾APP进行充值！',
        okText: '我知道了',
      })
    if (!this.hasCard()) return
    const { OFTEN_NAME, ID_NO, PHONE, USER_VS_ID } = this.current.patient
    const query = Object.entries({
      healthCardId: this.card.CARD_SHOW.trim(),
      patientName: OFTEN_NAME,
      idCardCard: ID_NO,
      mobile: PHONE,
      customerId: USER_VS_ID,
      orderSource: 'hvapp',
    }).map(([name, value]) => `${name}=${encodeURIComponent(value ?? '')}`)
    const separator = THIRD_RECHARGE_METHED_URL.includes('?') ? '&' : '?'
    this.router.go('webPay', { url: `${THIRD_RECHARGE_METHED_URL}${separator}${query.join('&')}` })
  }

  refundSubmit() {
    if (!this.canRefund || !this.hasCard()) return
    const open = (rechargeInfo: RefundableInfo) => this.router.go('patient_card_refund', { rechargeInfo })
    this.sending.start(() => this.refunds.getCardChargeRefund(open, this.card.CARD_SHOW.trim()))
  }

  goRecords() {
    this.router.go('patient_card_records')
  }
  goCustomPatient() {
    this.router.go('custom_patient')
  }
  changeHospital() {
    this.router.go('hospital_selector')
  }
  showChardNoInfo() {
    this.message.message({
      title: textsOf('commonText')('warmTipMsg', '温馨提示'),
      content: this.module.data?.HRCM_PATIENTRECHARGE_TIP,
    })
  }
}

VumoModule()
  .group('vumo.helvaran.patient_card_recharge.controller')
  .type('controller')
  .name('PatientCardRechargeController')
  .params([
    'Router',
    'Current',
    'PatientCardRechargeService',
    'PatientCardRefundService',
    'VumoMessageService',
    'VumoListenerRegister',
  ])
  .action((...services) => new PatientCardRechargeController(...services))
  .build()
