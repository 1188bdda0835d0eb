import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import type { CacheServiceBus } from '@/app/CacheServiceBus'
import { isCode } from '@/common/flags'
import { exact } from '@/common/money'
import type { Code } from '@/common/records'
import type {
  ClinicDetail,
  ClinicSourceRow,
  DoctorRecord,
  ScheduleRecord,
  SlotChoice,
} from '@/modules/business/appointment/booking'

/** A slot that the server found for the patient: doctor, schedule and number in one. */
type GrabbedRecord = DoctorRecord &
  ScheduleRecord &
  ClinicSourceRow &
  ClinicDetail & { REG_DATE?: string; AMOUNT?: Code }

interface GrabNotice {
  /** 1: the slot waits to be confirmed. */
  status?: Code
  pageData?: {
    HOSPITAL_ID?: string
    BUSSINESS_TYPE?: Code
    RUSH_ID?: string
    APPOINT_PAY_WAY?: Code
    /** How many screens back leads, as a negative number. */
    historyRoute?: Code
    POST_DATA?: GrabbedRecord
  }
}

/** The slot of the notice that the user has just followed; it is handed over once. */
export function takeGrabbedSlot(caches: CacheServiceBus): { booking: SlotChoice; steps: number } | null {
  const memory = caches.getMemoryCache()
  const { RUSH_MESSAGE_DATA } = CACHE_CONSTANTS.MEMORY_CACHE
  const { status, pageData } = memory.get<GrabNotice>(RUSH_MESSAGE_DATA) ?? {}
  if (!isCode(status, 1) || !pageData?.POST_DATA) return null
  memory.remove(RUSH_MESSAGE_DATA)
  const { HOSPITAL_ID, BUSSINESS_TYPE, RUSH_ID, APPOINT_PAY_WAY, historyRoute, POST_DATA } = pageData
  const { REG_DATE, AMOUNT, isHidden, ARCHIVE_FEE, DEPT_CODE, DEPT_NAME, IS_ONLINE } = POST_DATA
  const record: GrabbedRecord = {
    ...POST_DATA,
    HOSPITAL_ID,
    BUSSINESS_TYPE,
    RUSH_ID,
    CLINIC_DATE: REG_DATE,
    SUM_FEE: exact(AMOUNT)?.toFixed(2) ?? '0',
  }
  return {
    booking: {
      SELECT_DEPTGROUPDATA: { DEPT_CODE, DEPT_NAME, IS_ONLINE },
      doctorInfo: record,
      selSchedule: record,
      CLINIC_DETAIL: {
        rows: [record],
        isHidden,
        ARCHIVE_FEE,
        APPOINT_PAY_WAY: POST_DATA.APPOINT_PAY_WAY ?? APPOINT_PAY_WAY,
      },
    },
    steps: Math.abs(Number(historyRoute)) || 1,
  }
}
