import { exact, money, sumOf } from '@/common/money'
import { isCode } from '@/common/flags'
import { textsOf } from '@/common/text'
import type { ClinicBill } from './bills'

export const isInsured = ({ MS_STATUS }: ClinicBill) => isCode(MS_STATUS, 1)
/** Nobody knows yet what the insurance pays. */
const isPricing = ({ ETL_READ, STATUS }: ClinicBill) => !isCode(ETL_READ, 1) || isCode(STATUS, 1000, 1002)
/** It was paid before: there is a settlement to ask for. */
const isUnderWay = (bill: ClinicBill) => isInsured(bill) && Number(bill.STATUS) > 1001

/** What the insurance leaves to the patient, which may be nothing; null while that is unknown. */
export const ownShareOf = (bill: ClinicBill) =>
  isInsured(bill) && !isPricing(bill) ? exact(bill.PATIENT_PAY_AMOUNT) : null
export function ownSum(bills: ClinicBill[]) {
  const shares = bills.map((bill) => ownShareOf(bill)?.toString())
  return shares.includes(undefined) ? null : sumOf(shares)
}
/** Of a bill that is paid by itself the insurance's share is taken off; else it is all of it. */
export const dueOf = (bill: ClinicBill) =>
  (isCode(bill.CHOOSE_MODEL, 0) && ownShareOf(bill)?.toString()) || bill.ACCOUNT_SUM
/** What the insurance pays. */
export function medPay(bill: ClinicBill) {
  if (isPricing(bill)) return money(0)
  const sum = exact(bill.ACCOUNT_SUM)
  return money(sum?.minus(exact(bill.PATIENT_PAY_AMOUNT) ?? 0).toString())
}

/** Which of the chosen bills has to be asked after first: an order would pay it once more. */
export function settlingOf(chosen: ClinicBill[], model: unknown) {
  const bills = chosen.filter(isUnderWay)
  // While prices are on their way several bills can still be paid without the insurance.
  if (isCode(model, 1)) return bills.find(({ STATUS }) => !isCode(STATUS, 1002))
  // What is settled or being priced does not hold up the rest of a day.
  return bills.find((bill) => bill === chosen[0] || !isCode(bill.STATUS, 1002, 3001))
}

type Tone = 'red' | 'green' | 'canPay'
interface Prompt {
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
    if (isCode(bill.STATUS, 1001))
      return { tone: 'canPay', text: this.text('mdStatus1001', '医保划价已完成，请您支付余款！') }
    return this.outcomeOf(bill)
  }

  /** How a settlement stands. */
  outcomeOf({ STATUS, PATIENT_PAY_AMOUNT, ERROR_MSG }: ClinicBill): Prompt | null {
    switch (String(STATUS)) {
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

  /** What the button for the chosen bills says; grey: the insurance cannot be used yet. */
  buttonOf(chosen: ClinicBill[], model: unknown): { text: string; tone: 'red' | 'green' | 'grey' } {
    const settling = settlingOf(chosen, model)
    if (!settling)
      return {
        text: this.text('goPay', this.screen === 'clinicPayment' ? '去支付' : '结 算'),
        tone: chosen.some((bill) => isInsured(bill) && isPricing(bill)) ? 'grey' : 'red',
      }
    return isCode(settling.STATUS, 3000)
      ? { text: this.text('continuePay', '继续支付'), tone: 'red' }
      : { text: this.text('payStatus', '查询状态'), tone: 'green' }
  }

  /** Whether the insurance may be asked to pay its part of these bills; plain ones do not stand in its way. */
  mayPayInsured(chosen: ClinicBill[], model: unknown) {
    const bills = chosen.filter(isInsured)
    const isReady = (bill: ClinicBill) => {
      const tone = this.promptOf(bill)?.tone
      if (isCode(model, 0)) return !tone || tone === 'canPay' || isUnderWay(bill)
      return tone === 'canPay' || (isCode(model, 2) && tone === 'green')
    }
    return bills.length > 0 && bills.every(isReady)
  }
}
