/*
 * Shows the chapters about a disease that the opening screen has already loaded; it asks no server
 * itself.
 */
import type { Opened } from '@/screen_framework/states'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { DiseaseText } from './DiseaseInfoQueryService'

declare module '@/screen_framework/states' {
  // Merged into the router's own type, so that `opened` and `go` know the record of this screen.
  interface Opened {
    disease_info: { diseaseName: string; diseaseInfo?: DiseaseText[] }
  }
}

/** All that is known about a disease. */
export class DiseaseInfoController extends Scope {
  readonly diseaseName: string
  readonly dianosticDetail: DiseaseText[]
  tipsIsShow = true

  /**
   * Both fields may be missing, for instance when the texts had not arrived yet; then name and
   * chapters are empty.
   */
  constructor(opened: Partial<Pick<Opened['disease_info'], 'diseaseName' | 'diseaseInfo'>>) {
    super()
    const { diseaseName = '', diseaseInfo = [] } = opened
    this.diseaseName = diseaseName
    this.dianosticDetail = diseaseInfo
  }

  /**
   * Hides the hint, whatever the name suggests; nothing in this class shows it again.
   */
  tipIsShow() {
    this.tipsIsShow = false
  }
}

VumoModule()
  .group('vumo.helvaran.multiplequery.diseaseinfo.controller')
  .type('controller')
  .name('DiseaseInfoController')
  .params(['Router'])
  .action((router) => new DiseaseInfoController(router.opened('disease_info')))
  .build()
