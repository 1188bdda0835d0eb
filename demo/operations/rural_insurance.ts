/*
 * Answers a rural insurance scheme's questions about one household: who belongs to it, what was
 * paid in and what was paid back. The household is drawn from the first account's patients on each
 * request, and the other lists rest on its order. getFamilyInfo hands out the family code, which
 * ownMembers demands before it names anyone.
 */
import dayjs from 'dayjs'
import type { Contribution } from '../../src/modules/business/ncms/PaymentRecordService'
import type { Reimbursement } from '../../src/modules/business/ncms/Reimbursements'
import { type Call, operation, Refusal } from '../core/operations'
import { accountByPhone, accounts } from '../world/accounts'

const SCHEME = 'ncms/action/NCMSAction.jspx'
const FAMILY_CODE = '3301270405'

/** The first account's people are one household; of other accounts the scheme knows nothing. */
const members = () =>
  accounts.value[0].patients.filter(({ PATIENT_TYPE, IS_CHILD }) => PATIENT_TYPE !== 0 && IS_CHILD !== 1)

function ownMembers({ params }: Call) {
  if (params.FAMILY_CODE !== FAMILY_CODE) throw new Refusal('没有找到该家庭')
  return members()
}

operation(SCHEME, 'getFamilyInfo', ({ params }) => {
  // The name on this one account gets a failed request instead of an empty result.
  if (params.NAME === accountByPhone('13800138005')?.record.NAME) throw new Refusal('远程请求失败')
  const [householder] = members()
  // Number and name must belong to the same member; otherwise rows is empty and nothing is
  // refused.
  const isKnown = members().some(
    ({ ID_NO, OFTEN_NAME }) => ID_NO === params.ID_NO && OFTEN_NAME === params.NAME,
  )
  const family = {
    FAMILY_CODE,
    TOWN: '淳安县汾口镇',
    HOUSEHOLDER_NAME: householder.OFTEN_NAME,
    HOUSEHOLDER_ID_NO: householder.ID_NO,
    POPULATION: members().length,
    PROPERTY: '一般农户',
    REGISTER_TYPE: '农业户口',
    FAMILY_PAYMENT: '380.00',
  }
  return { info: { rows: isKnown ? [family] : [] }, year: dayjs().year() }
})

// Relation and first year go by position in members(): the first is 本人 from 2008, the second 母亲
// from 2009.
operation(SCHEME, 'getFamilyMembers', (call) => ({
  rows: ownMembers(call).map(({ OFTEN_NAME: NAME, ID_NO }, index) => ({
    NAME,
    ID_NO,
    RELATION: ['本人', '母亲', '父亲'][index],
    FIRST_ATTEND_TIME: `${2008 + index}-01-01 00:00:00`,
  })),
}))

// A contribution is dated in the December before its year: YEAR 2020 gives 2019-12-08.
operation(SCHEME, 'getPaymentRecord', (call) => ({
  // Nobody paid before the present rates.
  rows:
    Number(call.params.YEAR) < 2016
      ? []
      : ownMembers(call).map(({ OFTEN_NAME: NAME }): Contribution => ({
          NAME,
          PAYMENT_DATE: `${Number(call.params.YEAR) - 1}-12-08 10:20:00`,
          AMOUNT: '380.00',
        })),
}))

/**
 * The field of is a position in members(). An unknown ID_NO gives -1, which matches no row. A
 * date, if sent, replaces the year, and both are compared as the beginning of VISIT_DATE, so
 * "2024" would take in all of 2024. The field of is removed from what goes out.
 */
const paidBack = (call: Call, rows: (Reimbursement & { of: number; VISIT_DATE: string })[], date = '') => {
  const { ID_NO, YEAR = '' } = call.params
  const person = ownMembers(call).findIndex((member) => member.ID_NO === ID_NO)
  return {
    rows: rows
      .filter(({ of, VISIT_DATE }) => of === person && VISIT_DATE.startsWith(date || YEAR))
      .map(({ of: _, ...row }) => row),
  }
}
/**
 * The visits move along with the calendar, so asking for an earlier year finds none.
 */
const thisYear = (day: string) => `${dayjs().year()}-${day}`

// Both visits belong to the first member; the one in getHospitalReimbursement belongs to the
// second.
operation(SCHEME, 'getClinicReimbursement', (call) =>
  paidBack(
    call,
    [
      {
        of: 0,
        HOSPITAL_NAME: '汾口镇中心卫生院',
        VISIT_DATE: thisYear('03-12'),
        DIAGNOSIS: '急性支气管炎',
        TOTAL_COST: '126.40',
        REIMBURSED: '63.20',
      },
      {
        of: 0,
        HOSPITAL_NAME: '杭州云麓医院（湖滨院区）',
        VISIT_DATE: thisYear('01-20'),
        DIAGNOSIS: '高血压',
        TOTAL_COST: '284.00',
        REIMBURSED: '85.20',
      },
    ],
    call.params.CLINIC_DATE,
  ),
)
operation(SCHEME, 'getHospitalReimbursement', (call) =>
  paidBack(
    call,
    [
      {
        of: 1,
        HOSPITAL_NAME: '杭州云麓医院（湖滨院区）',
        VISIT_DATE: thisYear('02-06'),
        DIAGNOSIS: '右膝关节置换术后',
        TOTAL_COST: '41870.00',
        REIMBURSED: '25122.00',
      },
    ],
    call.params.HOSPITALIZED_DATE,
  ),
)
