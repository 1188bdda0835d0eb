import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { DiseaseInfoQueryService, type DiseaseText } from './DiseaseInfoQueryService'

/** All that is known about a disease. */
export class DiseaseInfoController extends Scope {
  readonly diseaseName: string
  readonly dianosticDetail: DiseaseText[]
  tipsIsShow = true

  constructor({ disease }: DiseaseInfoQueryService) {
    super()
    this.diseaseName = disease?.diseaseName ?? ''
    this.dianosticDetail = disease?.diseaseInfo ?? []
  }

  tipIsShow() {
    this.tipsIsShow = false
  }
}

VumoModule()
  .group('vumo.helvaran.multiplequery.diseaseinfo.controller')
  .type('controller')
  .name('DiseaseInfoController')
  .params(['DiseaseInfoQueryService'])
  .action((...services) => new DiseaseInfoController(...services))
  .build()
