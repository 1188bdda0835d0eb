import { exact } from '@/common/money'
import type { Code } from '@/common/records'
import type {
  ClinicDetail,
  ClinicSourceRow,
  Confirming,
  DoctorRecord,
  ScheduleRecord,
} from '@/modules/business/appointment/booking'

/** Doctor, schedule and number in one. */
type FoundRecord = DoctorRecord &
  ScheduleRecord &
  ClinicSourceRow &
  ClinicDetail & { REG_DATE?: string; AMOUNT?: Code }

/** A number that the server found for the patient, as its notice brings it. */
export interface FoundSlot {
  HOSPITAL_ID?: string
  BUSSINESS_TYPE?: Code
  RUSH_ID?: string
  APPOINT_PAY_WAY?: Code
  /** How many screens back leads, as a negative number. */
  historyRoute?: Code
  POST_DATA?: FoundRecord
}

/** Makes a booking of the number that a confirm page was opened with. */
export function openFoundSlot(opened: Partial<Confirming>) {
  const { POST_DATA, ...found } = opened.found ?? {}
  delete opened.found
  if (!POST_DATA) return
  const { HOSPITAL_ID, BUSSINESS_TYPE, RUSH_ID, APPOINT_PAY_WAY, historyRoute } = found
  const { REG_DATE, AMOUNT, isHidden, ARCHIVE_FEE, DEPT_CODE, DEPT_NAME, IS_ONLINE } = POST_DATA
  const record: FoundRecord = {
    ...POST_DATA,
    ...{ HOSPITAL_ID, BUSSINESS_TYPE, RUSH_ID },
    CLINIC_DATE: REG_DATE,
    SUM_FEE: exact(AMOUNT)?.toFixed(2) ?? '0',
  }
  const booking: Confirming = {
    SELECT_DEPTGROUPDATA: { DEPT_CODE, DEPT_NAME, IS_ONLINE },
    doctorInfo: record,
    selSchedule: record,
    CLINIC_DETAIL: {
      rows: [record],
      isHidden,
      ARCHIVE_FEE,
      APPOINT_PAY_WAY: POST_DATA.APPOINT_PAY_WAY ?? APPOINT_PAY_WAY,
    },
    steps: Math.abs(Number(historyRoute)) || 1,
  }
  Object.assign(opened, booking)
}
