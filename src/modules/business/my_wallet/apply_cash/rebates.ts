import { isCode } from '@/common/flags'
import { type Amount, money } from '@/common/money'
import type { Code } from '@/common/records'
import type { Tone } from '@/common/status'
import { textsOf } from '@/common/text'

/** What came into the rebate account, or was taken out of it. */
export interface RebateDetailRecord {
  /** 1: a cash-out. */
  TYPE?: Code
  /** "2026-12-23" */
  OPERATE_TIME?: string
  AMOUNT?: Amount
  /** The rest is known of cash-outs only. */
  BANK_CARD_NO?: string
  FLAG?: Code
  /** Why it failed. */
  DETAIL_INFO?: string
}

export interface RebateAccount {
  CURRENT_BALANCE?: Amount
  /** What the fund is, as markup. */
  fundExplain?: string
  /** Off: the balance can't be taken out now. */
  SHOW_CASH_DETAIL?: unknown
  /** Holds "1" for a bank card and "2" for credit of the phone. */
  CASH_WAYS?: Code | string[]
  DETAIL_RECORD?: RebateDetailRecord[]
}

export const isCashOut = ({ TYPE }: RebateDetailRecord) => isCode(TYPE, 1)

/** "+¥12.50", "-¥30.00" */
export const convertAmount = (record: RebateDetailRecord) =>
  (isCashOut(record) ? '-' : '+') + (money(record.AMOUNT) || '0')

/** The end of a card's number. */
export const convertBankCardNoF = (cardNo?: string) =>
  cardNo ? cardNo.slice(-4) : textsOf('apply_cash')('hasDeleted', '已删')

/** How a cash-out stands. */
export function convertFlag(flag?: Code): [text: string, tone: Tone] {
  const text = textsOf('apply_cash')
  switch (Number(flag ?? 0)) {
    case 0:
    case 7:
    case 10:
      return [text('handling', '正在处理'), 'warning']
    case 1:
      return [text('handledSuccess', '申请成功'), 'success']
    case 8:
      return [text('rechargeSuccess', '充值成功'), 'success']
    case 9:
      return [text('rechargeFail', '充值失败'), 'danger']
    default:
      return [text('handledFail', '申请失败'), 'danger']
  }
}
