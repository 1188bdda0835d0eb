/*
 * Shows the prescriptions of the patients under the user's account, as a list and as full sheets.
 * Nothing is stored: prescriptionsOf builds the same three sheets anew for whichever patient it is
 * given. List and detail agree because the number is derived from the patient's USER_VS_ID and the
 * position of the sheet.
 */
import dayjs from 'dayjs'
import type { PrescriptionSheet } from '../../src/modules/business/my_prescription/MyPrescriptionsService'
import { type Call, operation, Refusal } from '../core/operations'
import { type DemoPatient, ownAccount } from '../world/accounts'
import { font, picture } from '../world/pictures'

const RECIPES = 'myrecipe/action/MyRecipeActionC.jspx'

const signature = picture(
  120,
  40,
  `<text x="8" y="30" ${font} font-size="26" font-style="italic" fill="#1d2b36">沈怀谷</text>`,
)
const drugs = [
  {
    DRUG_NAME: '苯磺酸氨氯地平片',
    SPEC: '5mg×28片',
    AMOUNT: 2,
    UNITS: '盒',
    USAGE: '口服，每日一次，每次1片',
  },
  { DRUG_NAME: '阿托伐他汀钙片', SPEC: '20mg×7片', AMOUNT: 4, UNITS: '盒', USAGE: '口服，每晚一次，每次1片' },
]

function prescriptionsOf({ OFTEN_NAME, PHONE, SEX, DATE_OF_BIRTH, USER_VS_ID, IS_CHILD }: DemoPatient) {
  // Patient 7 gets the numbers CF71, CF72 and CF73. The fields in more are spread last and win:
  // the second sheet has RECIPE_FLAG 'J' even for a child, who would otherwise get 'E'. Age counts
  // full years, so the day before a tenth birthday still gives 9.
  const sheet = (number: number, daysAgo: number, more: PrescriptionSheet) => ({
    no: `CF${USER_VS_ID}${number}`,
    sheet: {
      PRESCRIPTION_TYPE: '0',
      RECIPE_FLAG: Number(IS_CHILD) === 1 ? 'E' : '',
      HOSPITAL_NAME: '北京澄湖医院',
      PATIENT_NAME: OFTEN_NAME,
      GENDER: SEX,
      AGE: `${dayjs().diff(DATE_OF_BIRTH, 'year')}岁`,
      PHONE_NUMBER: PHONE,
      PRESCRIPTION_DATE: dayjs().subtract(daysAgo, 'day').format('YYYY-MM-DD'),
      DETAILS_OBJ: drugs,
      VERIFY: '顾清',
      ASSIGN: '何叶',
      TOTAL_PRICE: '186.40',
      DOCTOR_NAME: '沈怀谷',
      DOCTOR_SIGN_PATH: signature,
      ...more,
    } satisfies PrescriptionSheet,
  })
  return [
    sheet(1, 6, { DIAGNOSIS: '原发性高血压，高脂血症' }),
    sheet(2, 90, { DIAGNOSIS: '急性上呼吸道感染', RECIPE_FLAG: 'J', DOCTOR_SIGN_PATH: '' }),
    sheet(3, 200, { DIAGNOSIS: '失眠', PRESCRIPTION_TYPE: '1' }),
  ]
}
/** A prescription that only the hospital's own pharmacy may show. */
const HIDDEN = '3'

const patientsOf = (call: Call) => ownAccount(call).patients

operation(
  RECIPES,
  'queryMyRecipeList',
  (call) => {
    const { phoneNum, patientName } = call.params
    // Phone and name must both equal what is stored; no match leads to an empty list, not to a
    // refusal.
    const person = patientsOf(call).find((one) => one.PHONE === phoneNum && one.OFTEN_NAME === patientName)
    // Who is not proved has none to be found.
    const found = person && Number(person.FLAG) === 1 ? prescriptionsOf(person) : []
    // HIDDEN is compared with the end of the number, so it means the third sheet only as long as
    // there are fewer than thirteen. The list still shows that sheet, with IS_VIEW 0 and a tip.
    return {
      list: found.map(({ no, sheet }) => ({
        PRESCRIPTION_NO: no,
        HOSPITAL_CODE: '2101',
        HOSPITAL_NAME: sheet.HOSPITAL_NAME,
        PATIENT_NAME: sheet.PATIENT_NAME,
        GENDER: sheet.GENDER,
        PRESCRIPTION_DATE: sheet.PRESCRIPTION_DATE,
        DIAGNOSIS: sheet.DIAGNOSIS,
        IS_VIEW: no.endsWith(HIDDEN) ? 0 : 1,
        VIEW_TIP: no.endsWith(HIDDEN) ? '中草药处方请在医院药房查看。' : '',
      })),
    }
  },
  { login: true },
)
operation(
  RECIPES,
  'queryRecipeDetailInfo',
  (call) => {
    // The number alone does not say whose prescription it is, so the sheets of all the account's
    // patients are built and searched. One that belongs to another account is not among them and
    // is refused as not found.
    const found = patientsOf(call)
      .flatMap(prescriptionsOf)
      .find(({ no }) => no === call.params.prescriptionNo)
    if (!found) throw new Refusal('没有找到该处方')
    return found.sheet
  },
  { login: true },
)
