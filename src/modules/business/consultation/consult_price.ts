import { exact } from '@/common/money'
import type { Code } from '@/common/records'

/** What a doctor asks for one kind of consultation. */
export interface ConsultPrices {
  /** Nobody pays. */
  free?: boolean
  /** The price for everybody, and that for patients whom the doctor knows, where there is one. */
  beforeConsultAmount?: Code
  afterConsultAmount?: Code
}

/** What a patient pays; 0 where it is free. `isRegular`: the doctor knows them. */
export function priceFor(prices: ConsultPrices & { isRegular?: boolean }): Code {
  const { free, beforeConsultAmount, afterConsultAmount, isRegular } = prices
  const amount = isRegular && exact(afterConsultAmount) ? afterConsultAmount : beforeConsultAmount
  return free || exact(amount)?.eq(0) ? 0 : (amount ?? '')
}
