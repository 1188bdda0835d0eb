/*
 * Shows the full texts of a disease by giving the opened name and texts to the shared
 * `DiseaseInfoController`, so only the state's shape and the registration are defined here.
 */
import { VumoModule } from '@/vumo_framework/VumoModule'
import { DiseaseInfoController } from '../multiplequery/DiseaseInfoController'
import type { DiseaseText } from '../multiplequery/DiseaseInfoQueryService'

declare module '@/screen_framework/states' {
  interface Opened {
    diagnosticDetail: { diseaseName: string; diseaseInfo: DiseaseText[] }
  }
}

VumoModule()
  .group('vumo.helvaran.DiagnosticDetail.controller')
  .type('controller')
  .name('DiagnosticDetailController')
  .params(['Router'])
  .action((router) => new DiseaseInfoController(router.opened('diagnosticDetail')))
  .build()
