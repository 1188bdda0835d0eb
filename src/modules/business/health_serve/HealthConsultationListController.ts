import { LoadedRecord } from '@/common/LoadedRecord'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { HomeService } from '../home/HomeService'
import { HealthService } from './HealthService'

/** A page of the health-information site. */
export class HealthConsultationListController extends Scope {
  readonly page: LoadedRecord<string>

  constructor(health: HealthService, home: HomeService, path = '') {
    super()
    this.page = new LoadedRecord((onReply, onError) => {
      const show = (site: string) => {
        health.HEALTH_URL = site
        onReply({ success: true, data: site && `${site}appHealthInfo/${path}` })
      }
      if (health.HEALTH_URL) show(health.HEALTH_URL)
      else home.getNetParams((...values) => show(values[11]), onError)
    })
  }
}

VumoModule()
  .group('vumo.helvaran.health.consultation.list.controller')
  .type('controller')
  .name('HealthConsultationListController')
  .params(['HealthService', 'HomeService'])
  .action((...services) => new HealthConsultationListController(...services))
  .build()
