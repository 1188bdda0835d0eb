import { HttpServiceBus } from '@/app/HttpServiceBus'
import { readsAsZero } from '@/common/flags'
import { groupByLetter, type LetterGroup } from '@/common/letters'
import type { Code } from '@/common/records'
import { Live } from '@/screen_framework/scope'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** A department; whoever enters with a doctor leaves the doctor's fields in it as well. */
export interface DeptRecord {
  DEPT_CODE?: string
  DEPT_NAME?: string
  /** An introduction. */
  DEPT_DIC?: string | null
  HOSPITAL_ID?: string
  /** 1: a department that consults online. */
  IS_ONLINE?: Code
  /** "1": a featured department. */
  IS_KEY?: Code
  /** Capital pinyin. */
  FULL_UPPER_SPELL?: string
  DISPLAY_ORDER?: Code
  IS_REFERRAL?: Code
}

/** A group of departments, at hospitals that have them in groups. */
export interface DeptGroupRecord extends DeptRecord {
  children?: DeptRecord[]
}
/** A department in a list from A to Z. */
export interface DeptListItem {
  text: string
  value: string
  pinyin: string
  deptData: DeptRecord
}

/** What is told before the doctors of a department are shown. */
export interface DeptReasonTip {
  DEPT_CODE: string
  RELEASE_MSG: string
}

/** By letter, or with `isGroupDept` in the hospital's own groups. */
type OnDepartments = (
  departments: LetterGroup<DeptListItem>[] | DeptGroupRecord[],
  isGroupDept: boolean,
  tips?: DeptReasonTip[],
) => void

/** The department chosen for a booking. */
export class AppointmentDeptGroupService extends Live {
  SELECT_DEPTGROUPDATA: DeptRecord = {}
  /** The hospital to switch back to when the department list is left in referral mode. */
  HOSPITAL_ID_HISTORY?: string
  REFERRAL_REG_ID?: string
  /** 0 ordinary booking, 2 referral. */
  IS_REFERRAL?: Code
  /** Who opened the department list, and where its choice leads. */
  ROUTER_STATE?: string
  TO_ROUTER_STATE?: string

  constructor(
    private readonly http: HttpServiceBus,
    private readonly message: VumoMessageService,
  ) {
    super()
  }

  /** The departments that take bookings; a refusal is shown here. */
  queryDept(hospitalId: string, onDone: OnDepartments, onFail?: () => void) {
    interface Reply {
      rows?: DeptGroupRecord[]
      isGroupDept?: Code
      DEPT_REASON_TIPS?: DeptReasonTip[]
    }
    this.http.connect<Reply | undefined>({
      url: 'appoint/action/AppointActionC.jspx',
      params: { op: 'getAppointAndRegistDeptActionC', hospitalId },
      cache: { by: 'TIME', value: 300 },
      onSuccess: ({ success, message, data }) => {
        if (!success) {
          this.message.refused({ message }, undefined, 3000)
          return onFail?.()
        }
        const rows = data?.rows ?? []
        const isGroupDept = !readsAsZero(data?.isGroupDept)
        const departments = isGroupDept ? this.dealGroupDeptData(rows) : this.dealDeptData(rows)
        onDone(departments, isGroupDept, data?.DEPT_REASON_TIPS)
      },
      onError: () => onFail?.(),
    })
  }

  dealDeptData(rows: DeptRecord[]): LetterGroup<DeptListItem>[] {
    const items = inDisplayOrder(rows).map((deptData) => ({
      text: deptData.DEPT_NAME ?? '',
      value: deptData.DEPT_CODE ?? '',
      pinyin: deptData.FULL_UPPER_SPELL ?? '',
      deptData,
    }))
    return groupByLetter(items, ({ pinyin }) => pinyin)
  }

  dealGroupDeptData(groups: DeptGroupRecord[]): DeptGroupRecord[] {
    return groups.map((group) =>
      group.children ? { ...group, children: inDisplayOrder(group.children) } : group,
    )
  }
}

/** Equal places by the name's spelling. */
const inDisplayOrder = (rows: DeptRecord[]) =>
  [...rows].sort((a, b) => {
    const difference = Number(a.DISPLAY_ORDER ?? 0) - Number(b.DISPLAY_ORDER ?? 0)
    return difference || ((a.FULL_UPPER_SPELL ?? '') < (b.FULL_UPPER_SPELL ?? '') ? -1 : 1)
  })

declare module '@/screen_framework/injector' {
  interface Injectables {
    AppointmentDeptGroupService: AppointmentDeptGroupService
  }
}

VumoModule()
  .group('vumo.helvaran.appointment.service')
  .type('service')
  .name('AppointmentDeptGroupService')
  .params(['HttpServiceBus', 'VumoMessageService'])
  .action((...services) => new AppointmentDeptGroupService(...services))
  .build()
