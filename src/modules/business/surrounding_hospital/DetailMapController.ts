/*
 * Holds the points for a map that fills the screen and leads from there to the list or to the way
 * to one hospital. Own position and hospitals come with the opened state and are read once, when
 * the controller is built. Without that state both fall back to empty values, and showList offers
 * the way to find the hospitals again.
 */
import type { MapPoint, Point } from '@/common/web_map'
import { OutNavigationService } from '@/modules/business/hospital_navigation/OutNavigationService'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoBDMapService } from '@/vumo_framework/device/VumoBDMapService'
import { VumoModule } from '@/vumo_framework/VumoModule'

declare module '@/screen_framework/states' {
  interface Opened {
    detail_map: { myPoint: Point | null; pointList: MapPoint[] }
  }
}

/** The surroundings as large as the screen; each hospital leads to the way there. */
export class DetailMapController extends Scope {
  readonly myPoint: Point | null
  readonly pointList: MapPoint[]

  constructor(
    private readonly router: Router,
    private readonly way: OutNavigationService,
    private readonly map: VumoBDMapService,
  ) {
    super()
    const { myPoint = null, pointList = [] } = router.opened('detail_map')
    this.myPoint = myPoint
    this.pointList = pointList
  }

  get drawsMap() {
    // The reverse of the map service's answer: true here exactly when drawsMaps is false there.
    return !this.map.drawsMaps
  }

  /** The page was loaded anew: the list finds them again. */
  showList() {
    this.router.makeBehindCurrent()
    this.router.go('surrounding_hospital')
  }

  openWay({ id, name }: MapPoint) {
    // Names the tapped hospital, whereas HomeClinicController calls the same method without
    // arguments.
    this.way.openNavigationOut(id, name)
  }
}

VumoModule()
  .group('vumo.helvaran.detailMap.controller')
  .type('controller')
  .name('DetailMapController')
  .params(['Router', 'OutNavigationService', 'VumoBDMapService'])
  .action((...services) => new DetailMapController(...services))
  .build()
