/*
 * Gives insurance claims their data: a fixed list of insurers, the bills already paid and past
 * hospital stays. Bills and stays travel as one JSON string inside a single row, and an empty
 * result has no row at all.
 */
import { operation, reply } from '../core/operations'
import { personOf } from '../world/patients'
import { pastStays } from '../world/stays'
import { paidRows } from './paid_bills'
import { pastRow } from './stays'

operation(
  'onlineClaims/action/OnLineClaimsActionC.jspx',
  'getCompanyName',
  () => '安禾人寿保险,明川健康保险,东岭财产保险',
)

operation(
  'payment/action/PaymentActionC.jspx',
  'getClaimsPayHis',
  (call) => {
    // Rows with a REG_ID get the time and amount under the names used here. Setting PAYMENT_INFO
    // to undefined makes JSON.stringify drop it.
    const rows = paidRows(call).map((row) => ({
      ...row,
      ...('REG_ID' in row && { ORDER_TIME: row.PAY_DATE, ACTUAL_AMOUNT: row.ACCOUNT_SUM }),
      PAYMENT_INFO: undefined,
    }))
    return reply({
      data: { rows: rows.length ? [{ PAYMENT_INFO: JSON.stringify(rows) }] : [] },
      message: JSON.stringify({ TIPS: '' }),
    })
  },
  { login: true },
)

operation(
  'inHospitalPat/action/InHospitalPatientHistoryFeeActionC.jspx',
  'queryInHospitalPatientHistoryClaimsFeeNew',
  (call) => {
    const stays = pastStays(personOf(call), call.params.HOSPITALID_TREE).map(pastRow)
    // TOTAL counts the stays, although INFO holds at most one element.
    return { TOTAL: stays.length, INFO: stays.length ? [{ PAYMENT_INFO: JSON.stringify(stays) }] : [] }
  },
  { login: true },
)
