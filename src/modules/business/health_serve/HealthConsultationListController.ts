import { LoadedRecord } from '@/common/LoadedRecord'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { HomeService } from '../home/HomeService'

/** A page of the health-information site. */
export class HealthConsultationListController extends Scope {
  readonly page: LoadedRecord<string>

  constructor(home: HomeService, path = '') {
    super()
    this.page = new LoadedRecord('everybody', (onReply, onError) => {
      const show = () => {
        const site = home.HEALTH_URL
        onReply({ success: true, data: site && `${site}appHealthInfo/${path}` })
      }
      if (home.HEALTH_URL) show()
      else home.getNetParams(show, onError)
    })
  }
}

VumoModule()
  .group('vumo.helvaran.health.consultation.list.controller')
  .type('controller')
  .name('HealthConsultationListController')
  .params(['HomeService'])
  .action((...services) => new HealthConsultationListController(...services))
  .build()
