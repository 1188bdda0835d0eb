import { store } from '../core/operations'

/** What people have on their visit cards and in small change; everybody begins with the same. */
const balances = store(() => new Map<string, number>())

export const changePurse = (userId?: string) => `change ${userId}`
/** The cards of a patient at one hospital share their money. */
export const cardPurse = (userVsId?: string, hospitalId?: string) => `card ${userVsId} ${hospitalId}`

export const balanceOf = (purse: string) =>
  balances.value.get(purse) ?? (purse.startsWith('change') ? 60 : 100)

/** Pays in, or takes out what is below zero. */
export const payInto = (purse: string, yuan: number) =>
  balances.value.set(purse, Number((balanceOf(purse) + yuan).toFixed(2)))
