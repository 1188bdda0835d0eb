/*
 * Fetches a patient's visit tree and turns its four lists by kind into one group per hospital.
 * loadStore sends the request, groupLatest regroups the answer without touching any state, and a
 * successful result is kept together with a check of whose it is. resultData hands the kept groups
 * out only while that check holds.
 */
import { HttpServiceBus } from '@/app/HttpServiceBus'
import { Current } from '@/common/Current'
import type { OnReply } from '@/common/LoadedRecord'
import type { Amount } from '@/common/money'
import type { KeepsPerson } from '@/common/person'
import type { Code, HospitalInfo } from '@/common/records'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { ListedRecord } from '../appointment/AppointmentRegistListService'
import { VISITS } from './ZeredeService'

export interface UnpaidFee {
  VISIT_DATE?: string
  ACCOUNT_SUM?: Amount
  /** How many items it has. */
  TOTAL?: Code
  HOSPITAL_ID?: string
  HOSPITAL_NAME?: string
}
interface LatestReport {
  ITEM_NAME?: string
  REPORT_DATE?: string
  REPORT_TYPE?: Code
  HOSPITAL_ID?: string
  HOSPITAL_NAME?: string
}
interface VisitTree {
  appointNodeInfo?: ListedRecord[] | null
  registNodeInfo?: ListedRecord[] | null
  treatmentCostsInfo?: UnpaidFee[] | null
  doctorReportInfo?: LatestReport[] | null
}

/** What is latest at one hospital. */
export interface MedicalGuideGroup {
  hospitalId: string
  hospitalName: string
  appointList: ListedRecord[]
  registList: ListedRecord[]
  feeList: UnpaidFee[]
  reportList: LatestReport[]
}
type Lists = Omit<MedicalGuideGroup, 'hospitalId' | 'hospitalName'>

/** Of each kind, over all hospitals. */
const MOST = 3

/** Records without a hospital belong to the current one. */
export function groupLatest(tree: VisitTree, { id, name }: Pick<HospitalInfo, 'id' | 'name'>) {
  const groups = new Map<string, MedicalGuideGroup>()
  const add = <K extends keyof Lists>(kind: K, rows: Lists[K][number][] | null | undefined) => {
    // The cut comes before the grouping, so three rows of a kind remain in total, not per
    // hospital: of bookings at hospitals 7, 7, 8 and 9 the last is left out. A null list counts as
    // empty.
    for (const row of (rows ?? []).slice(0, MOST)) {
      // Ids become text because a Map holds 12 and '12' apart.
      const hospitalId = String(row.HOSPITAL_ID || id)
      const group = groups.get(hospitalId) ?? {
        ...{ hospitalId, hospitalName: '' },
        ...{ appointList: [], registList: [], feeList: [], reportList: [] },
      }
      // The first name that is not empty stays, and a later row can still fill in a missing one.
      group.hospitalName ||= (row.HOSPITAL_ID ? row.HOSPITAL_NAME : name) ?? ''
      ;(group[kind] as (typeof row)[]).push(row)
      groups.set(hospitalId, group)
    }
  }
  add('appointList', tree.appointNodeInfo)
  add('registList', tree.registNodeInfo)
  // Sorted in a copy, as sort would reorder the answer itself. Newest come first, compared as
  // text, and undated bills come last; this has to precede add, which keeps just the first three.
  const fees = [...(tree.treatmentCostsInfo ?? [])]
  add(
    'feeList',
    fees.sort((one, other) => (other.VISIT_DATE ?? '').localeCompare(one.VISIT_DATE ?? '')),
  )
  add('reportList', tree.doctorReportInfo)
  // Numeric ids are ordered by value, so 9 stands before 10; other ids follow them.
  const rank = ({ hospitalId }: MedicalGuideGroup) =>
    /^\d+$/.test(hospitalId) ? Number(hospitalId) : Infinity
  // The test for equal ranks avoids Infinity - Infinity, which is NaN; such groups keep the order
  // in which they were added.
  return [...groups.values()].sort((one, other) => (rank(one) === rank(other) ? 0 : rank(one) - rank(other)))
}

/** The latest of a patient's bookings, open bills and reports. */
export class MedicalGuideService extends Live implements KeepsPerson {
  private kept: { groups: MedicalGuideGroup[]; isSame: () => boolean } | null = null

  constructor(
    private readonly http: HttpServiceBus,
    private readonly current: Current,
  ) {
    super()
  }

  /** As it was loaded last for the patient of now at this hospital. */
  get resultData() {
    return this.kept?.isSame() ? this.kept.groups : null
  }
  forgetPerson() {
    this.kept = null
  }

  loadStore(onReply: OnReply<MedicalGuideGroup[]>, onError: () => void) {
    const { user, patient, hospital } = this.current
    const isSame = this.current.mark('user', 'patient', 'hospital')
    this.http.connect<VisitTree | null>({
      url: VISITS,
      params: {
        op: 'getVisitTreeActionC',
        queryMethod: 'visitTree',
        USER_VS_ID: patient.USER_VS_ID,
        USER_ID: user.USER_ID,
        HOSPITAL_ID: hospital.id,
        LIMIT: 3,
        LIMIT_AR: 10,
      },
      showLoading: false,
      onSuccess: ({ success, message, data }) => {
        // An answer that arrives after a switch of user, patient or hospital is dropped, so it is
        // neither kept nor shown for somebody else.
        if (!isSame()) return
        const groups = groupLatest(data ?? {}, hospital)
        // A failed answer leaves the earlier groups in place, though its own still go to onReply.
        if (success) this.kept = { groups, isSame }
        onReply({ success, message, data: groups })
      },
      onError,
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    MedicalGuideService: MedicalGuideService
  }
}

VumoModule()
  .group('vumo.helvaran.zerede.medicalGuide.service')
  .type('service')
  .name('MedicalGuideService')
  .params(['HttpServiceBus', 'Current'])
  .action((...services) => new MedicalGuideService(...services))
  .build()
