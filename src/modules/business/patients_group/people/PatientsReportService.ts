/*
 * Sends a report on a member to the server and holds the reasons that can be chosen. The
 * controller passes on the keys of the chosen reasons, and the request is built from the whole
 * table, so it names the unchosen ones too.
 */
import { HttpServiceBus } from '@/app/HttpServiceBus'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { tellRefusal } from '../refusal'

/** What somebody is reported for, each with its text. */
export const REASONS = {
  sqds: '色情低俗',
  zzmg: '政治敏感',
  sxqz: '涉嫌欺诈',
  ggsr: '广告骚扰',
  blkb: '暴力恐怖',
}
export type Reason = keyof typeof REASONS

interface Report {
  reportedUserId: string
  /** Where the user has met them. */
  formGroupId?: string
}

declare module '@/screen_framework/states' {
  interface Opened {
    patients_report: Report
  }
}

/** Reports those who abuse the patient groups. */
export class PatientsReportService {
  constructor(private readonly http: HttpServiceBus) {}

  submitReportInfo(
    { reportedUserId, formGroupId = '' }: Partial<Report>,
    reasons: Reason[],
    otherReason: string,
    onDone: () => void,
  ) {
    // Each reason gets an entry, in the order of REASONS: for ['ggsr', 'sxqz'], sxqz comes before
    // ggsr with its text, and the other three hold an empty string.
    const chosen = Object.entries(REASONS).map(([name, text]) => [
      name,
      reasons.includes(name as Reason) ? text : '',
    ])
    // The reasons and otherReason travel as one JSON string within the parameters.
    this.http.connect({
      url: 'third:groupmanage/report',
      params: {
        reportedUserId,
        reportType: '',
        groupId: formGroupId,
        reportContent: JSON.stringify({ ...Object.fromEntries(chosen), otherReason }),
      },
      ...tellRefusal(),
      onSuccess: onDone,
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    PatientsReportService: PatientsReportService
  }
}

VumoModule()
  .group('vumo.helvaran.patients_group.patients_report.service')
  .type('service')
  .name('PatientsReportService')
  .params(['HttpServiceBus'])
  .action((...services) => new PatientsReportService(...services))
  .build()
