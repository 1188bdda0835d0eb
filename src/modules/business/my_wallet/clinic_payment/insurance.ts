import { exact, money } from '@/common/money'
import { isCode } from '@/common/flags'
import { textsOf } from '@/common/text'
import type { ClinicBill } from './bills'

/** What the insurance leaves to the patient of a bill that is paid by itself, which may be nothing; else all of it. */
export const dueOf = ({ CHOOSE_MODEL, PATIENT_PAY_AMOUNT, ACCOUNT_SUM }: ClinicBill) =>
  isCode(CHOOSE_MODEL, 0) && exact(PATIENT_PAY_AMOUNT) ? PATIENT_PAY_AMOUNT : ACCOUNT_SUM
/** What the patient pays, and what the insurance. */
export const userPay = (bill: ClinicBill) => money(dueOf(bill))
export function medPay(bill: ClinicBill) {
  if (isPricing(bill)) return money(0)
  const sum = exact(bill.ACCOUNT_SUM)
  return money(sum?.minus(exact(bill.PATIENT_PAY_AMOUNT) ?? 0).toString())
}

export const isInsured = ({ MS_STATUS }: ClinicBill) => isCode(MS_STATUS, 1)
/** Nobody knows yet what the insurance pays. */
const isPricing = ({ ETL_READ, STATUS = '' }: ClinicBill) =>
  !isCode(ETL_READ, 1) || ['1000', '1002'].includes(STATUS)
/** It was paid before: there is a settlement to ask for. */
export const isUnderWay = (bill: ClinicBill) => isInsured(bill) && (bill.STATUS ?? '') > '1001'

type Tone = 'red' | 'green' | 'canPay'
export interface Prompt {
  tone: Tone
  text: string
}

/** What the insurance says of a bill; `screen` is the page whose texts are used. */
export class InsuranceTexts {
  private readonly text: ReturnType<typeof textsOf>

  constructor(private readonly screen: 'clinicPayment' | 'clinic_payment_revise') {
    this.text = textsOf(screen)
  }

  promptOf(bill: ClinicBill): Prompt | null {
    if (!isInsured(bill)) return null
    if (isPricing(bill))
      return {
        tone: 'red',
        text: this.text(
          'mdStatus1000',
          '此订单包含医保费用，医保订单正在处理您的医保费用，请您稍候，当医保划价完成后，点击去支付按钮缴纳余款即可。',
        ),
      }
    if (bill.STATUS === '1001')
      return { tone: 'canPay', text: this.text('mdStatus1001', '医保划价已完成，请您支付余款！') }
    return this.outcomeOf(bill)
  }

  /** How a settlement stands. */
  outcomeOf({ STATUS, PATIENT_PAY_AMOUNT, ERROR_MSG }: ClinicBill): Prompt | null {
    switch (STATUS) {
      case '2000':
        return { tone: 'red', text: this.text('payFailTip', '缴费失败，请重新缴费！') }
      case '2002':
        return {
          tone: 'green',
          text: this.text('mdSelfPayTip', '您的医保自费部分正在处理，请稍后查询！'),
        }
      case '3000':
        return { tone: 'red', text: this.failure(exact(PATIENT_PAY_AMOUNT)?.eq(0), ERROR_MSG) }
      case '3001':
        return { tone: 'green', text: this.text('paySuccess', '结算成功。') }
      case '3002':
      case '6000':
      case '6001':
        return { tone: 'green', text: this.text('mdProcessing', '您的医保结算正在处理，请稍后查询！') }
      default:
        return null
    }
  }

  private failure(isAllInsured: boolean | undefined, reason?: string) {
    if (isAllInsured)
      return reason
        ? this.text('errorReason', '结算失败，失败原因：') + reason
        : this.text('errorMsg', '结算失败。')
    return reason
      ? this.text(
          'errorRefundMsg',
          '结算失败，请再次结算（如果您尚未退费，则不需要支付自费部分金额）。失败原因：',
        ) + reason
      : this.text('errorRefundMsg', '结算失败（如果您尚未退费，则不需要支付自费部分金额）。')
  }

  /** What the button for a bill says, and whether it does what the patient came for. */
  buttonOf(bill: ClinicBill): { text: string; tone: 'red' | 'green' | 'grey' } {
    const pay = this.text('goPay', this.screen === 'clinicPayment' ? '去支付' : '结 算')
    if (!isInsured(bill)) return { text: pay, tone: 'red' }
    if (!isUnderWay(bill))
      return { text: pay, tone: !isCode(bill.ETL_READ, 1) || bill.STATUS === '1000' ? 'grey' : 'red' }
    return bill.STATUS === '3000'
      ? { text: this.text('continuePay', '继续支付'), tone: 'red' }
      : { text: this.text('payStatus', '查询状态'), tone: 'green' }
  }

  /** Whether the insurance may be asked to pay its part of these bills. */
  mayPayInsured(bills: ClinicBill[], model: unknown) {
    const tones = bills.map((bill) => this.promptOf(bill)?.tone)
    if (isCode(model, 0))
      return (
        bills.length > 0 &&
        bills.every((bill, at) => !tones[at] || tones[at] === 'canPay' || isUnderWay(bill))
      )
    return (
      bills.length > 0 && tones.every((tone) => tone === 'canPay' || (isCode(model, 2) && tone === 'green'))
    )
  }
}
