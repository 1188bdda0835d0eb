/*
 * Lists the diseases that fit the user's answers and opens the one that is selected. The complete
 * complaint arrives from the symptom screen and goes to the guide service as it is. The figure
 * travels on with the selected disease, because the description of a disease is requested per
 * figure.
 */
import { LoadedList } from '@/common/LoadedRecord'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { type Complaint, DiseaseGuideService, type TriageDisease } from './DiseaseGuideService'

declare module '@/screen_framework/states' {
  interface Opened {
    DiagnosticResult: Complaint
  }
}

/** What the user may have. */
export class DiagnosticResultController extends Scope {
  readonly diseases: LoadedList<TriageDisease>
  readonly opened

  constructor(
    private readonly router: Router,
    guide: DiseaseGuideService,
  ) {
    super()
    // Assigned before the list is created, since the loader reads the complaint from it.
    this.opened = router.opened('DiagnosticResult')
    this.diseases = new LoadedList(
      'everybody',
      (onReply, onError) => guide.loadResultData(this.opened, onReply, onError),
      { empty: textsOf('triage')('noDisease', '没有找到对应的疾病，请到导医台咨询') },
    )
  }

  /** "85.6" reads 85. */
  percentOf = ({ correlation }: TriageDisease) =>
    String(correlation ?? '')
      .trim()
      .split('.')[0]

  select(disease: TriageDisease) {
    // Falls back to the same figure as `roleOf` in the service, so the description is asked for in
    // the role that the diseases were found with.
    this.router.go('diagnosticInfo', { figure: this.opened.figure ?? 'man', disease })
  }
}

VumoModule()
  .group('vumo.helvaran.DiagnosticResult.controller')
  .type('controller')
  .name('DiagnosticResultController')
  .params(['Router', 'DiseaseGuideService'])
  .action((...services) => new DiagnosticResultController(...services))
  .build()
