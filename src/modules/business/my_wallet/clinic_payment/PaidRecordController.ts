import { OperationMonitor } from '@/app/services/OperationMonitor'
import { Current } from '@/common/Current'
import { isCode } from '@/common/flags'
import { underHeadings } from '@/common/headings'
import { LoadedRecord } from '@/common/LoadedRecord'
import { openedFor } from '@/common/owner'
import { Sending } from '@/common/Sending'
import { textsOf } from '@/common/text'
import { knownHospital } from '@/common/known_hospitals'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { BillItem, PaidBill, PaidInfo } from './bills'
import { PaidRecordService } from './PaidRecordService'

const STATE = 'paid_record'

declare module '@/screen_framework/states' {
  interface Opened {
    paid_record: { params: PaidBill }
  }
}

const isConfirmed = ({ IS_CONFIRM }: BillItem) => isCode(IS_CONFIRM, 1)
const placeOf = ({ DRUG_WINDOWS, PERFORMED_BY }: BillItem) =>
  String(DRUG_WINDOWS ?? '').trim() || String(PERFORMED_BY ?? '').trim()

/** One paid bill: where to get what, and whether it was refunded. */
export class PaidRecordController extends Scope {
  readonly record: LoadedRecord<PaidInfo>
  readonly isOwn: () => boolean
  isPermit = false
  tipText = ''
  /** Items that the patient is about to confirm. */
  ticked: BillItem[] = []
  readonly sending = new Sending()
  /** What the open dialog shows. */
  code = { picture: '', name: '', width: 230 }

  constructor(
    private readonly router: Router,
    private readonly service: PaidRecordService,
    private readonly message: VumoMessageService,
    private readonly monitor: OperationMonitor,
    listeners: VumoListenerRegister,
    private readonly current: Current,
  ) {
    super()
    const opened = router.opened(STATE)
    const { params = {} } = opened
    this.isOwn = openedFor('account', opened)
    this.record = new LoadedRecord('opened', (onReply, onError) => {
      if (!this.isOwn()) return onReply({ success: true, data: null })
      service.loadPaidRecord(params, {
        onBill: (data) => {
          if (onReply({ success: true, data })) this.ticked = []
        },
        onSeveral: (rows: PaidInfo[]) => {
          router.makeBehindCurrent()
          router.go('clinic_paid_message', { params, rows })
        },
        onNone: (message) => onReply({ success: false, message, data: null }),
        onError,
      })
    })
    service.isPermitAddConfirm((isPermitted, tip = '') => {
      this.isPermit = isPermitted
      this.tipText = tip
    }, params.HOSPITAL_ID)
    // A refund changes it: how it stood before is not shown in its place.
    listeners.regist({ when: 'ENTER', direction: 'back', action: () => this.record.loadOther() })
  }

  get bill() {
    return this.record.data ?? {}
  }
  /** Whoever was led here by a notice may have another patient chosen. */
  get patientName() {
    const { PATIENT_NAME, CARD_NO } = this.bill
    const { card, patient } = this.current
    return PATIENT_NAME ?? (CARD_NO && isCode(card.CARD_NO, CARD_NO) ? patient.OFTEN_NAME : undefined)
  }
  get hospital() {
    return knownHospital(this.bill.HOSPITAL_ID)
  }
  /** What has no place comes first. */
  get groups() {
    const groups = underHeadings(this.bill.PAYDETAIL ?? [], placeOf)
    return [...groups.filter(({ heading }) => !heading), ...groups.filter(({ heading }) => heading)]
  }
  /** The server marks where the code of the receipt belongs. */
  get successMessage() {
    return (this.bill.PAYMENT_FEE_SUCCESS_MSG ?? '').replace('<show>', '')
  }
  get hasReceiptCode() {
    const { PAYMENT_FEE_SUCCESS_MSG = '', RECEIPT_NO, IS_OPEN_ONEDIMENCODE } = this.bill
    return PAYMENT_FEE_SUCCESS_MSG.includes('<show>') && !!RECEIPT_NO && isCode(IS_OPEN_ONEDIMENCODE, 1)
  }
  /** Why the payment or its refund failed, where that can be said. */
  get failure() {
    const { ERROR_MSG, ORIG_ACCOUNT_FLAG, ACCOUNT_FLAG, PAYTYPE_FLAG, SHOW_ERROR_MSG } = this.bill
    const isRefund = !isCode(ORIG_ACCOUNT_FLAG, 1) && isCode(ACCOUNT_FLAG, 5)
    const isPayment = isCode(ACCOUNT_FLAG, 2) && isCode(PAYTYPE_FLAG, 3) && isCode(SHOW_ERROR_MSG, 1)
    return isRefund || isPayment ? ERROR_MSG : undefined
  }

  // Confirming what was given

  private get open() {
    return (this.bill.PAYDETAIL ?? []).filter((item) => !isConfirmed(item))
  }
  get allChoose() {
    return this.open.every((item) => this.ticked.includes(item))
  }
  get canSelectAll() {
    return this.open.length > 0
  }
  selectPic(item: BillItem) {
    if (isConfirmed(item)) return
    this.ticked = this.ticked.includes(item)
      ? this.ticked.filter((other) => other !== item)
      : [...this.ticked, item]
  }
  toAllChoose() {
    this.ticked = this.allChoose ? [] : this.open
  }
  confirm() {
    const items = this.ticked.splice(0)
    if (!items.length) return
    for (const item of items) item.IS_CONFIRM = 1
    // Nobody is told that they have confirmed what the hospital does not know of.
    this.service.updatePaidRecordConfirm(
      this.bill,
      items.map(({ REC_DETAIL_ID }) => String(REC_DETAIL_ID)),
      () => {
        for (const item of items) item.IS_CONFIRM = 0
      },
    )
  }

  // Codes

  /** 1: the visit card; any other: the receipt. */
  async getOneDimenCode(kind: string | number) {
    const { barCode } = await import('@/common/code_pictures')
    const isCard = isCode(kind, 1)
    this.showCode(isCard ? this.bill.CARD_NO : this.bill.RECEIPT_NO, barCode, isCard ? '就诊卡号' : '收据号')
  }
  async getTwoDimenCode() {
    const { qrCode } = await import('@/common/code_pictures')
    this.showCode(this.bill.RECEIPT_NO, qrCode, '二维码')
  }
  private showCode(text: string | undefined, draw: (text: string) => string, name: string) {
    if (!text || !this.$isShown) return
    this.code = { picture: draw(text), name: `${name} ${text}`, width: 230 }
    this.message.dialog({
      title: this.code.name,
      template: 'modules/business/my_wallet/clinic_payment/views/delay_views/oneDimenCode',
      scope: this,
      buttons: [],
      tapBgToClose: true,
    })
  }

  // Refund and removal

  errorMsgClick() {
    this.monitor.record('showErrorMsg', STATE)
    this.message.message({
      title: textsOf(STATE)('failDetail', '失败详情'),
      content: this.failure,
      okText: textsOf('commonText')('iknowMsg', '我知道了'),
    })
  }
  refundApply() {
    this.monitor.record('refundApply', STATE)
    const open = (refundInformation: Parameters<Parameters<PaidRecordService['refundApply']>[0]>[0]) =>
      this.router.go('clinic_refund_apply', { refundInformation, HOSPITAL_ID: this.bill.HOSPITAL_ID })
    this.sending.start(() => this.service.refundApply(open, this.bill))
  }
  refundDetail() {
    this.monitor.record('refundDetail', STATE)
    const { HOSPITAL_ID, REC_MASTER_ID, ORDER_NO, RETURN_BALANCE } = this.bill
    const { PAYTYPE_FLAG, READ_FLAG_ID, IS_ADD, EXTRA_KEY } = this.bill
    this.router.go('refund_detail', {
      params: {
        flag: 'clinicPaid',
        ...{ HOSPITAL_ID, REC_MASTER_ID, OUT_TRADE_NO: ORDER_NO, refundSum: RETURN_BALANCE },
        ...{ PAYTYPE_FLAG, READ_FLAG_ID },
        EXTRA_KEY: isCode(IS_ADD, 1) ? EXTRA_KEY : undefined,
      },
    })
  }
  delete() {
    const { REC_MASTER_ID, EXTRA_KEY, ITEM_CLASS } = this.bill
    const leave = () => this.router.back()
    this.message.confirm({
      title: textsOf('commonText')('msgTitle', '消息'),
      about: ITEM_CLASS,
      content: textsOf(STATE)('delTip', '该记录删除后，将无法恢复。请确认是否删除？'),
      okText: textsOf('commonText')('delete', '删除'),
      isLoss: true,
      onSelect: (isOk) => {
        if (!isOk) return
        this.monitor.record('deletePaidRecord', STATE)
        this.sending.start(() => this.service.deleteClinicPaid(leave, REC_MASTER_ID, EXTRA_KEY))
      },
    })
  }
}

VumoModule()
  .group('vumo.helvaran.myWallet.paidRecord.controller')
  .type('controller')
  .name('PaidRecordController')
  .params([
    'Router',
    'PaidRecordService',
    'VumoMessageService',
    'OperationMonitor',
    'VumoListenerRegister',
    'Current',
  ])
  .action((...services) => new PaidRecordController(...services))
  .build()
