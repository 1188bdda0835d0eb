/*
 * Fetches departments from the server and brings them into the shape and order that the screens
 * show. queryDept sends its reply through arrange, which chooses between a flat list under letters
 * and groups with children; queryGroupDeptByCity first renames its fields and then uses the same
 * group sorting. Both end in inDisplayOrder. hidRemindCare stands apart and only switches a
 * reminder.
 */
import { HttpServiceBus } from '@/app/HttpServiceBus'
import { isCode, isOn } from '@/common/flags'
import { groupByLetter, type LetterGroup } from '@/common/letters'
import type { OnReply } from '@/common/LoadedRecord'
import type {
  Code,
  Departments,
  DeptGroupRecord,
  DeptListItem,
  DeptReasonTip,
  DeptRecord,
} from '@/common/records'
import { listOf } from '@/common/requests'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

export const BOOKING = 'appoint/action/AppointActionC.jspx'

/** Departments of one kind, anywhere in the user's city. */
interface AreaDeptGroup {
  SENIORDEPT_NAME?: string
  JUNIOR_DEPT_LIST?: { JUNIORDEPT_ID: string; JUNIORDEPT_NAME: string; DISPLAY_ORDER?: Code }[]
}

export interface DepartmentsReply {
  /**
   * Departments themselves when isGroupDept is 0, otherwise groups with their departments in
   * children.
   */
  rows?: DeptGroupRecord[]
  /** 0: they are no groups. */
  isGroupDept?: Code
  DEPT_REASON_TIPS?: DeptReasonTip[]
}

/** The department chosen for a booking. */
export class AppointmentDeptGroupService extends Live {
  constructor(private readonly http: HttpServiceBus) {
    super()
  }

  /** The departments that take bookings: every reply, a refusal included. */
  queryDept(hospitalId: string, onReply: OnReply<Departments>, onError?: () => void) {
    this.http.connect<DepartmentsReply | undefined, DepartmentsReply>({
      url: BOOKING,
      params: { op: 'getAppointAndRegistDeptActionC', hospitalId },
      cache: { by: 'TIME', value: 300 },
      showLoading: false,
      // The marks may stand beside the data.
      onSuccess: (reply) =>
        onReply({
          success: reply.success,
          message: reply.message,
          data: this.arrange({ ...reply, ...reply.data }),
        }),
      onError,
    })
  }

  /** Nothing for a hospital that has none. */
  arrange({ rows: sent, isGroupDept, DEPT_REASON_TIPS }: DepartmentsReply = {}): Departments | null {
    // No rows gives null rather than two empty lists, so a caller can tell a hospital without
    // departments from one that has some.
    const rows = listOf(sent)
    if (!rows.length) return null
    const isFlat = isCode(isGroupDept, 0)
    // One of the two lists is always empty, so the filled one tells which layout applies. The tips
    // are passed on untouched.
    return {
      data: isFlat ? this.dealDeptData(rows) : [],
      groupDept: isFlat ? [] : this.dealGroupDeptData(rows),
      DEPT_REASON_TIPS,
    }
  }

  /** What kinds of departments there are in the user's city: every reply, a refusal included. */
  queryGroupDeptByCity(onReply: OnReply<DeptGroupRecord[]>, onError?: () => void) {
    this.http.connect<AreaDeptGroup[] | null>({
      url: BOOKING,
      params: { op: 'getDeptByAreaActionC' },
      showLoading: false,
      onSuccess: ({ success, message, data }) => {
        // The city's answer uses other field names; they are mapped to those of a group record so
        // that dealGroupDeptData can sort it. Missing data becomes an empty list, and a group
        // without departments gets empty children.
        const groups = (data ?? []).map(({ SENIORDEPT_NAME, JUNIOR_DEPT_LIST }) => ({
          DEPT_NAME: SENIORDEPT_NAME,
          children: (JUNIOR_DEPT_LIST ?? []).map(({ JUNIORDEPT_ID, JUNIORDEPT_NAME, DISPLAY_ORDER }) => ({
            DEPT_CODE: JUNIORDEPT_ID,
            DEPT_NAME: JUNIORDEPT_NAME,
            DISPLAY_ORDER,
          })),
        }))
        onReply({ success, message, data: this.dealGroupDeptData(groups) })
      },
      onError,
    })
  }

  /** Whether the account's owner is told when a department gives out numbers; `onDone` gets how it is then. */
  hidRemindCare(
    hospitalID: string,
    { DEPT_CODE, DEPT_NAME }: DeptRecord,
    isWanted: boolean,
    onDone: (isOn: boolean) => void,
  ) {
    this.http.connect<{ CARE?: Code } | null, { CARE?: Code }>({
      url: BOOKING,
      params: { op: 'hidRemindActionC', hospitalID, DEPT_CODE, DEPT_NAME, REMIND_CARE: isWanted ? 1 : 0 },
      refusal: 'TOAST',
      // The state is read from the reply and not taken from isWanted. CARE inside data comes
      // first; the one beside it counts only when that is missing.
      onSuccess: ({ data, CARE }) => onDone(isOn(data?.CARE ?? CARE)),
    })
  }

  dealDeptData(rows: DeptRecord[]): LetterGroup<DeptListItem>[] {
    // Sorted before the grouping, so the rows reach groupByLetter in display order. Missing texts
    // become empty strings, and deptData keeps the whole record for whoever picks the item.
    const items = inDisplayOrder(rows).map((deptData) => ({
      text: deptData.DEPT_NAME ?? '',
      value: deptData.DEPT_CODE ?? '',
      pinyin: deptData.FULL_UPPER_SPELL ?? '',
      deptData,
    }))
    return groupByLetter(items, ({ pinyin }) => pinyin)
  }

  dealGroupDeptData(groups: DeptGroupRecord[]): DeptGroupRecord[] {
    // Groups keep the server's order; only their children are sorted. Each group is copied, so the
    // reply itself stays as it came.
    return groups.map((group) => ({ ...group, children: inDisplayOrder(group.children ?? []) }))
  }
}

/** Equal places by the name's spelling. */
const inDisplayOrder = (rows: DeptRecord[]) =>
  [...rows].sort((a, b) => {
    // Compared as numbers, so '9' comes before '10', and a missing order counts as 0: orders 2,
    // none and 1 end up as none, 1, 2. A difference of 0, or one that is no number, leaves the
    // decision to the spelling, where 'ERKE' precedes 'NEIKE'.
    const difference = Number(a.DISPLAY_ORDER ?? 0) - Number(b.DISPLAY_ORDER ?? 0)
    return difference || ((a.FULL_UPPER_SPELL ?? '') < (b.FULL_UPPER_SPELL ?? '') ? -1 : 1)
  })

declare module '@/screen_framework/injector' {
  interface Injectables {
    AppointmentDeptGroupService: AppointmentDeptGroupService
  }
}

// The names in params must keep the order of the constructor's parameters, because action passes
// the services on by position.
VumoModule()
  .group('vumo.helvaran.appointment.service')
  .type('service')
  .name('AppointmentDeptGroupService')
  .params(['HttpServiceBus'])
  .action((...services) => new AppointmentDeptGroupService(...services))
  .build()
