/*
 * Holds the notices of the message centre for one demo account and answers queries on them. The
 * builder notice packs the link of a notice into JSON strings, first makes the starting list with
 * it, and a store keeps that list. noticesSince and noticeOf read the stored list and hand out
 * only what belongs to the asking account, while dropNotice replaces it with a shorter one.
 */
import dayjs from 'dayjs'
import { store } from '../core/operations'
import { accountByPhone, type Account, type DemoPatient } from './accounts'
import { PAID_ORDER } from './bills'
import { partnerPage } from './partner_page'
import { reportsOf } from './reports'
import { serverTime } from './time'

/** A notice as the message centre lists it; the servers put records into texts. */
export interface Notice {
  /**
   * A running number as text, which noticeOf compares strictly, so a number would not match.
   */
  MESSAGE_ID: string
  MESSAGE_TYPE: number
  READ_FLAG: number
  /**
   * '1' if the notice opens something, that is, if its link has a key; otherwise '0'.
   */
  URL_FLAG: string
  URL_NEW: string
  URL: string
  /**
   * The link's parameter as JSON, encoded once, or an empty string.
   */
  URL_PARAMETER: string
  /**
   * Empty, or JSON with a URL_DATA that is itself a JSON string, so a reader has to parse twice to
   * reach the link's data.
   */
  MESSAGE_PARAMETER: string
  MESSAGE_TITLE: string
  MESSAGE_DESCRIPTION: string
  CREATE_DATE: string
  HOSPITAL_ID: string
  USER_ID: string
  USER_VS_ID: string
  /** The page of an "html" notice. */
  html?: string
}

/** What a notice hands to the screen that it opens. */
interface Link {
  key: string
  /**
   * Ends up in MESSAGE_PARAMETER, wrapped in URL_DATA.
   */
  data?: object
  /**
   * Ends up in URL_PARAMETER, without a wrapper.
   */
  parameter?: object
  url?: string
  html?: string
}

/**
 * The number of the notice made last. It is shared by all calls of notice, which raises it before
 * use.
 */
let last = 0
/**
 * Fills in the whole record from a person, a type, the two texts and a link. Without a link the
 * key is empty, so URL_FLAG becomes '0' and the other link fields stay empty. What is in more is
 * spread last and wins over everything set before, which is how the welcome notice starts out with
 * READ_FLAG 1.
 */
const notice = (
  person: DemoPatient,
  type: number,
  [title, text]: [title: string, text: string],
  { key = '', data, parameter, url = '', html }: Partial<Link> = {},
  more: Partial<Notice> = {},
): Notice => ({
  MESSAGE_ID: String(++last),
  MESSAGE_TYPE: type,
  READ_FLAG: 0,
  URL_FLAG: key ? '1' : '0',
  URL_NEW: key,
  URL: url,
  URL_PARAMETER: parameter ? JSON.stringify(parameter) : '',
  MESSAGE_PARAMETER: data ? JSON.stringify({ URL_DATA: JSON.stringify(data) }) : '',
  MESSAGE_TITLE: title,
  MESSAGE_DESCRIPTION: text,
  CREATE_DATE: serverTime(),
  HOSPITAL_ID: '2101',
  USER_ID: person.USER_ID ?? '',
  USER_VS_ID: person.USER_VS_ID,
  html,
  ...more,
})

const HOSPITAL = { HOSPITAL_ID: '2101', HOSPITAL_NAME: '北京澄湖医院' }

/** One notice of every kind, the newest first. */
function first(): Notice[] {
  // Starts the count afresh, so that each run gives the same IDs in the order of the rows,
  // beginning with 7001. It has to come before the first call of notice.
  last = 7000
  // Relies on the account having at least two patients, of whom the second is the mother.
  const [self, mother] = accountByPhone('13800138000')!.patients
  const { cards, USER_VS_ID, OFTEN_NAME } = self
  // Goes into the card result as a JSON string inside data, which notice then encodes twice more;
  // CARDS therefore needs a parse of its own after the two for URL_DATA.
  const here = cards.filter(({ HOSPITAL_ID }) => HOSPITAL_ID === '2101')
  // The first report that has lines. The patient must have one, as the report notice below reads
  // its fields without a check.
  const report = reportsOf(self).find(({ lines }) => lines)!
  const medicines = [
    { id: 'M1', drugName: '苯磺酸氨氯地平片', usage: '口服，每日1次，每次1片', time: '08:00' },
    { id: 'M2', drugName: '阿托伐他汀钙片', usage: '口服，每晚1次，每次1片', time: '21:00' },
  ]
  // The order matters: it sets both the IDs and, further down, the dates. A new row in the middle
  // shifts the IDs and dates of all rows after it.
  const rows = [
    notice(self, 1, ['预约成功', '您已约好明天上午心血管内科的门诊，请提前30分钟到院取号。'], {
      key: 'appoint_regist_detail',
      data: { HOSPITAL_ID: '2101', REG_ID: '880001' },
    }),
    notice(self, 2, ['报告已出', '您的血常规检验报告已经出来了。'], {
      key: 'report',
      data: {
        ...HOSPITAL,
        REMIND_MESSAGE: '您的血常规检验报告已经出来了。\n如有疑问，请带报告到开单的诊室咨询。',
        C_REPORT_LAB_TEST_MASTER_EXT: {
          LAB_ID: report.EXAM_ID,
          ITEM_NAME: report.EXAM_SUB_CLASS,
          TEST_NO: report.LAB_TEST_NO,
          PATIENT_ID: report.PATIENT_ID,
          LAB_SOURCE: report.EXAM_SOURCE,
          RECORDING_TIME: report.REPORT_DATE,
          REPORT_DATE: report.REPORT_DATE,
          PICTURE_STATUS: report.PICTURE_STATUS,
          PICTURE_SOURCE: report.PICTURE_SOURCE,
        },
      },
    }),
    notice(self, 9, ['缴费成功', '您的西药费已缴清，请到西药房3号窗口取药。'], {
      key: 'paid_record',
      parameter: { ORDER_NO: PAID_ORDER },
    }),
    notice(self, 57, ['用药提醒', '该服药了：苯磺酸氨氯地平片。'], {
      key: 'medication_push',
      data: {
        patientName: OFTEN_NAME,
        doctorName: '何静和',
        diagnosis: '原发性高血压（1级，中危），血脂异常，建议低盐低脂饮食并每日测量血压',
        medicineList: medicines,
      },
    }),
    notice(self, 8, ['退款已到账', '挂号费50.00元已原路退回。'], { key: 'refund_history' }),
    notice(mother, 2, ['住院费用', '您住院期间的每日费用清单已更新。'], {
      key: 'inpatient_payment_record',
      data: { HOSPITAL_ID: '2101', INP_NO: 'ZY260318' },
    }),
    notice(self, 6, ['预交金不足', '家人李桂兰的住院预交金即将用完，请及时缴纳。'], {
      key: 'clound_his_message',
      data: {
        ...{ patientName: '李桂兰', hospitalName: HOSPITAL.HOSPITAL_NAME, paramValue: '500' },
        ...{ balance: '2500.00', amt: '2104.36', debt: '395.64', cutOffDate: dayjs().format('YYYY-MM-DD') },
      },
    }),
    notice(self, 2, ['医嘱提醒', '医生给您留了出院后的注意事项。'], {
      key: 'doctor',
      data: {
        ...HOSPITAL,
        REMIND_MESSAGE: '出院后请按医嘱休息和复诊。',
        ILLNESS_SUIT:
          '注意休息，一个月内避免提重物和剧烈运动。伤口保持干燥，隔日换药一次，直到拆线。按时服用抗凝药，出现牙龈出血、皮下瘀斑时立即停药并就诊。两周后到骨科门诊复查X光片。',
      },
    }),
    notice(self, 2, ['病历摘要', '您本次就诊的病历摘要可以查看了。'], {
      key: 'case',
      data: {
        ...HOSPITAL,
        REMIND_MESSAGE: '这是您本次就诊的病历摘要。',
        NOW_MEDICAL_HISTORY:
          '反复头晕两周，晨起明显，休息后缓解。自测血压最高156/98mmHg，无胸痛、无视物模糊。',
        AGO_MEDICAL_HISTORY: '否认糖尿病、冠心病史。2019年行阑尾切除术。青霉素过敏。',
      },
    }),
    notice(self, 56, ['治疗方案', '何静和医生为您制定了治疗方案。'], {
      key: 'treatment_plan_push',
      data: {
        title: '高血压三个月治疗方案',
        doctorName: '何静和',
        planList: [
          { date: '第1周', content: '每日早晚测量血压并记录，低盐饮食。' },
          { date: '第4周', content: '门诊复查，根据血压记录调整用药。' },
          { date: '第12周', content: '复查血脂、肝功能。' },
        ],
      },
    }),
    notice(self, 5, ['查卡结果', '在北京澄湖医院找到您的就诊卡。'], {
      key: 'query_card_result',
      data: { ...HOSPITAL, USER_VS_ID, OFTEN_NAME, CARDS: JSON.stringify(here) },
    }),
    notice(self, 20, ['优惠券到账', '您有一张互联网门诊优惠券，本月底前有效。'], { key: 'couponsRecord' }),
    notice(self, 4, ['返现可以领取了', '您参加的优惠活动已满足返现条件。'], { key: 'rebate' }),
    notice(self, 53, ['会诊安排', '您的远程会诊已安排在本周五下午。'], { key: 'consulationnote' }),
    notice(self, 50, ['冬季流感疫苗开始接种', '本市各社区卫生服务中心均可接种，点击查看接种点。'], {
      key: 'url',
      url: partnerPage('流感疫苗'),
      parameter: { BUTTON_TEXT: '去预约', JUMP_ROUTER: 'appointment' },
    }),
    notice(self, 51, ['春节期间门诊安排', '除夕至初三只开急诊，初四起恢复门诊。'], {
      key: 'html',
      html: '<h3>春节期间门诊安排</h3><p>除夕至初三：<b>只开急诊</b>，24小时接诊。</p><p>初四起：各科门诊恢复，可以在应用里预约。</p><p>急诊电话：<a href="tel:01055550120">010-5555 0120</a></p>',
    }),
    notice(self, 7, ['健康讲堂', '本周六上午：高血压患者怎样过冬。'], {
      key: 'home_web',
      data: { ADV_LOCAL: partnerPage('健康讲堂'), ADV_NAME: '健康讲堂' },
    }),
    notice(self, 55, ['复诊提醒', '距您上次就诊已满一个月，请按医生建议复诊。'], {
      key: 'unified_push',
      data: { msgContent: partnerPage('复诊提醒') },
    }),
    notice(self, 55, ['随访问卷', '请花两分钟填写出院随访问卷。'], {
      key: 'questionnaire_search',
      data: { url: partnerPage('随访问卷'), zenthMsgType: 1 },
    }),
    notice(self, 2, ['诊室调整', '心血管内科门诊已搬到门诊楼2层西侧。']),
    notice(self, 54, ['欢迎使用', '在这里可以预约、缴费、查看报告。'], {}, { READ_FLAG: 1 }),
  ]
  // Replaces the dates set by notice, which would be nearly the same for all rows. Each row is
  // seven hours older than the one before: the first is 0.2 hours (12 minutes) old, the second
  // 7.2, the third 14.2. That keeps the newest on top without sorting.
  return rows.map((row, index) => ({
    ...row,
    CREATE_DATE: serverTime(dayjs().subtract(index * 7 + 0.2, 'hour')),
  }))
}
const notices = store(first)

/** What came after the two dates; account-level notices count for everybody that the account acts for. */
const ACCOUNT_TYPES = [7, 14, 29, 50, 51, 52, 54]
/**
 * Account-level types are measured against accountDate, whichever patient is asked for; the other
 * types must belong to userVsId and are measured against patientDate. A notice of type 50 thus
 * shows for the mother too, but one of type 9 only for the patient it was made for. Dates are
 * compared as text and strictly, so a notice with exactly the given date is left out. An empty
 * date lets every dated notice through.
 */
export function noticesSince(
  { record }: Account,
  userVsId: string | undefined,
  patientDate = '',
  accountDate = '',
) {
  return notices.value
    .filter((one) => one.USER_ID === record.USER_ID)
    .filter((one) =>
      ACCOUNT_TYPES.includes(one.MESSAGE_TYPE)
        ? one.CREATE_DATE > accountDate
        : one.USER_VS_ID === userVsId && one.CREATE_DATE > patientDate,
    )
}

/**
 * Gives undefined for an absent or unknown ID, and also for a notice that belongs to another
 * account.
 */
export const noticeOf = ({ record }: Account, id?: string) =>
  notices.value.find((one) => one.MESSAGE_ID === id && one.USER_ID === record.USER_ID)
/**
 * Compares by identity, so it needs the very object from the list, as noticeOf returns it; a copy
 * would remove nothing.
 */
export const dropNotice = (gone: Notice) => void (notices.value = notices.value.filter((one) => one !== gone))
