import type { MapPoint } from '@/common/web_map'
import { OutNavigationService } from '@/modules/business/hospital_navigation/OutNavigationService'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoBDMapService } from '@/vumo_framework/device/VumoBDMapService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { DetailMapService } from './DetailMapService'

/** The surroundings as large as the screen; each hospital leads to the way there. */
export class DetailMapController extends Scope {
  constructor(
    private readonly router: Router,
    readonly shown: DetailMapService,
    private readonly way: OutNavigationService,
    private readonly map: VumoBDMapService,
  ) {
    super()
  }

  get drawsMap() {
    return !this.map.drawsMaps
  }

  /** The page was loaded anew: the list finds them again. */
  showList() {
    this.router.makeBehindCurrent()
    this.router.go('surrounding_hospital')
  }

  openWay({ id }: MapPoint) {
    this.way.hospitalId = id
    this.way.openNavigationOut()
  }
}

VumoModule()
  .group('vumo.helvaran.detailMap.controller')
  .type('controller')
  .name('DetailMapController')
  .params(['Router', 'DetailMapService', 'OutNavigationService', 'VumoBDMapService'])
  .action((...services) => new DetailMapController(...services))
  .build()
