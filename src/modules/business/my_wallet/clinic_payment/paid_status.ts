import type { Code } from '@/common/records'
import type { Tone } from '@/common/status'
import { textsOf } from '@/common/text'

const states: [text: string, tone: Tone][] = [
  ['正在处理', 'warning'],
  ['支付成功', 'success'],
  ['支付失败', 'danger'],
  ['已退费', 'plain'],
  ['退费中', 'warning'],
  ['退费失败', 'danger'],
]

/** How a payment stands, by its `ACCOUNT_FLAG`, in the words of a page. */
export function paidStatus(page: 'clinicPaid' | 'clinicPaidHos' | 'paid_record', flag?: Code) {
  const [text, tone] = states[Number(flag ?? NaN)] ?? []
  if (!text) return { tone: undefined, text: '' }
  // A hospital's own page speaks of its fees.
  if (page !== 'clinicPaidHos') return { tone, text: textsOf(page)(`accountFlag${flag}`, text) }
  const ofFees = text.replace('支付', '缴费')
  return { tone, text: ofFees === text ? textsOf('clinicPaid')(`accountFlag${flag}`, text) : ofFees }
}
