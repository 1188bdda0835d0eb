/*
 * Answers requests for a patient's health archive: personal data, visits, prescriptions and
 * reports. ownerOf finds the patient, visitsOf builds the same three visits for whoever that is,
 * and visitOf picks one by its number for the detail handlers. Nothing is stored: visits are built
 * anew on each request, with dates counted back from today. A number from one answer still works
 * in the next because it is made of the patient's ID and a fixed index.
 */
import dayjs from 'dayjs'
import type {
  ArchiveLine,
  ArchiveReport,
  Visit,
  VisitDetail,
} from '../../src/modules/business/health_archive/archive'
import { type Call, operation, Refusal } from '../core/operations'
import { accounts, type DemoPatient } from '../world/accounts'
import { personOf } from '../world/patients'

const ARCHIVE = 'healthAR/action/HealthARAction.jspx'

/** Whom the archive belongs to: a patient of the account by ID number and name, or whom a partner app vouches for. */
function ownerOf({ params, userId }: Call): DemoPatient {
  // Two sets of names for the same facts. With idCardNo, patients of all accounts are searched,
  // otherwise only those of the user's account; ID number and name must both match.
  const { ID_NO, PATIENT_NAME, idCardNo, name } = params
  const patients = accounts.value
    .filter(({ record }) => idCardNo || record.USER_ID === userId)
    .flatMap((account) => account.patients)
  const found = patients.find(
    (one) => one.ID_NO === (idCardNo || ID_NO) && one.OFTEN_NAME === (name || PATIENT_NAME),
  )
  if (!found) throw new Refusal('没有找到健康档案')
  return found
}

/**
 * Counting back from today keeps the visits equally old whenever the demo runs.
 */
const day = (ago: number) => dayjs().subtract(ago, 'day').format('YYYY-MM-DD')

/**
 * The list needs only the visit; the detail is sent when one visit is opened.
 */
interface ArchivedVisit {
  visit: Visit
  detail: VisitDetail
}

function visitsOf({ USER_VS_ID, OFTEN_NAME }: DemoPatient): ArchivedVisit[] {
  // The fields in more come last and replace the defaults, which is how one visit gets another
  // hospital.
  const visit = (number: number, more: Visit): Visit => ({
    ORGANIZATION_CODE: '2101',
    ORGANIZATION_NAME: '北京澄湖医院',
    IS_IN_HOSPITAL: '0',
    NUMBER: `${USER_VS_ID}-${number}`,
    ...more,
  })
  // The number ends with the kind of report, so a visit can have one report of each kind; a second
  // of the same kind would get the same number. The first visit's reports end in -1-0 and -1-1.
  const report = (of: Visit, REPORT_NAME: string, IS_EXAMINATION: string): ArchiveReport => ({
    REPORT_NO: `${of.NUMBER}-${IS_EXAMINATION}`,
    REPORT_NAME,
    TEST_DATE: of.VISIT_DATE,
    IS_EXAMINATION,
    NUMBER: of.NUMBER,
    IS_IN_HOSPITAL: of.IS_IN_HOSPITAL,
    ORGANIZATION_CODE: of.ORGANIZATION_CODE,
  })
  const cold = visit(1, {
    DIAGNOSIS: '急性上呼吸道感染',
    DEPT_NAME: '呼吸与危重症医学科',
    VISIT_DATE: day(90),
  })
  const check = visit(2, {
    DIAGNOSIS: '高血压随访',
    DEPT_NAME: '心血管内科',
    VISIT_DATE: day(30),
    ORGANIZATION_CODE: '2201',
    ORGANIZATION_NAME: '杭州云麓医院（湖滨院区）',
  })
  // A stay of five days, from 420 to 415 days ago. IS_IN_HOSPITAL '1' puts it on the hospital
  // list.
  const stay = visit(3, {
    DIAGNOSIS: '右膝半月板损伤',
    DEPT_NAME: '骨科',
    VISIT_DATE: day(420),
    LEAVE_DATE: day(415),
    IS_IN_HOSPITAL: '1',
  })
  // Newest first: 30, 90, then 420 days ago. Nothing sorts them later, so this order is the one
  // sent.
  return [
    { visit: check, detail: { RECIPENUM: 0, DETAIL_CHECK_LIST: [], DOCTOR_NAME: '沈怀谷' } },
    {
      visit: cold,
      detail: {
        RECIPENUM: 1,
        DETAIL_CHECK_LIST: [report(cold, '血常规', '0'), report(cold, '胸部X线', '1')],
        DOCTOR_NAME: '顾清',
        COMPLAINT: `${OFTEN_NAME}，咳嗽、咽痛三天。`,
      },
    },
    {
      visit: stay,
      detail: {
        RECIPENUM: 1,
        DETAIL_CHECK_LIST: [report(stay, '膝关节磁共振', '1')],
        DETAIL_ADVICE_LIST: [
          { ADVICE_NAME: '二级护理', START_DATE: day(420), DOCTOR_NAME: '何叶' },
          {
            ADVICE_NAME: '塞来昔布胶囊',
            USAGE: '口服，每日两次，每次1粒',
            START_DATE: day(419),
            DOCTOR_NAME: '何叶',
          },
        ],
      },
    },
  ]
}
function visitOf(call: Call) {
  // Only the owner's visits are searched, so a number belonging to another patient isn't found.
  const found = visitsOf(ownerOf(call)).find(({ visit }) => visit.NUMBER === call.params.NUMBER)
  if (!found) throw new Refusal('没有找到该就诊记录')
  return found
}

operation(ARCHIVE, 'getPersonalInfoActionC', (call) => {
  // With idCardNo the person is looked up as the archive's owner, otherwise through the patient
  // the call names.
  const { OFTEN_NAME, SEX, ID_NO, PHONE, DATE_OF_BIRTH, IMAGE_PATH } = call.params.idCardNo
    ? ownerOf(call)
    : personOf(call)
  return {
    NAME: OFTEN_NAME,
    PATIENT_SEX: SEX,
    ...{ ID_NO, PHONE, IMAGE_PATH },
    BIRTH_DATE: DATE_OF_BIRTH,
    SHEN_FEN: '居民',
    RESIDENCE: '北京市朝阳区澄湖东路 · 常住',
  }
})
operation(ARCHIVE, 'getMyHealthInfoAction', (call) => {
  // Called only for its refusal; the answer is the same for every patient found.
  ownerOf(call)
  return {
    DIS_NAMES: '原发性高血压（2021年起）',
    FW: '',
    IS_OPS: '右膝关节镜手术',
    IS_BLOOD: '',
    EXPOSED_DES: '',
    ALLERGY_DES: '青霉素：皮疹',
  }
})
operation(ARCHIVE, 'getTreatmentInformationActionC', (call) => {
  const visits = visitsOf(ownerOf(call)).map(({ visit }) => visit)
  return {
    DIAG_CLINIC: visits.filter(({ IS_IN_HOSPITAL }) => IS_IN_HOSPITAL === '0'),
    DIAG_HOSPITAL: visits.filter(({ IS_IN_HOSPITAL }) => IS_IN_HOSPITAL === '1'),
  }
})
operation(ARCHIVE, 'getClinicHospitalDetailActionC', (call) => visitOf(call).detail)
operation(ARCHIVE, 'getMediPresDetailActionC', (call) => {
  // The visit gives the number and date; the drugs are the same for each.
  const { visit } = visitOf(call)
  return [
    {
      PRESCRIPTION_NO: `CF${visit.NUMBER}`,
      PRESCRIPTION_DATE: visit.VISIT_DATE,
      DOCTOR_NAME: '顾清',
      DRUGS: [
        {
          DRUG_NAME: '板蓝根颗粒',
          SPEC: '10g×20袋',
          AMOUNT: 2,
          UNITS: '盒',
          USAGE: '口服，每日三次，每次1袋',
        },
      ],
    },
  ]
})

/**
 * Each line gets IS_EXAMINATION '0' at the end, like the report it belongs to.
 * TEST_RESULTS_EXCEPTION_ID is '2' where the result leaves the range, as 11.2 does with 3.5-9.5,
 * and '1' where it stays within, as 146 does with 130-175.
 */
const blood: ArchiveLine[] = [
  {
    ITEM_NAME: '白细胞计数',
    RESULT: '11.2',
    UNITS: '10^9/L',
    NORMAL_RANGE: '3.5-9.5',
    TEST_RESULTS_EXCEPTION_ID: '2',
  },
  {
    ITEM_NAME: '血红蛋白',
    RESULT: '146',
    UNITS: 'g/L',
    NORMAL_RANGE: '130-175',
    TEST_RESULTS_EXCEPTION_ID: '1',
  },
  {
    ITEM_NAME: '血小板计数',
    RESULT: '231',
    UNITS: '10^9/L',
    NORMAL_RANGE: '125-350',
    TEST_RESULTS_EXCEPTION_ID: '1',
  },
  { ITEM_NAME: '异型淋巴细胞', RESULT: '可见', NORMAL_RANGE: '未见', TEST_RESULTS_EXCEPTION_ID: '2' },
].map((line) => ({ ...line, IS_EXAMINATION: '0' }))

operation(ARCHIVE, 'getCheckDetailListActionC', (call) => {
  const { detail } = visitOf(call)
  // The report is sought within the visit, so NUMBER and REPORT_NO have to belong together.
  const report = detail.DETAIL_CHECK_LIST?.find(({ REPORT_NO }) => REPORT_NO === call.params.REPORT_NO)
  if (!report) throw new Refusal('没有找到该报告')
  const findings = {
    IS_EXAMINATION: '1',
    ABNORMAL_ID: '2',
    FINDINGS: '双肺纹理增多。',
    CONCLUSION: '支气管炎改变。',
  }
  // Kind '0' is answered with the table of values, the other kind with the findings as two equal
  // rows.
  return { rows: report.IS_EXAMINATION === '0' ? blood : [findings, findings] }
})
