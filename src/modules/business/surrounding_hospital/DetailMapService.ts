/*
 * Keeps one's own position and the hospitals of a map as plain state, with no position and no
 * hospitals until somebody sets them.
 */
import type { MapPoint, Point } from '@/common/web_map'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** What the large map shows. */
export class DetailMapService extends Live {
  myPoint: Point | null = null
  pointList: MapPoint[] = []
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    DetailMapService: DetailMapService
  }
}

VumoModule()
  .group('vumo.helvaran.detailMap.service')
  .type('service')
  .name('DetailMapService')
  .action(() => new DetailMapService())
  .build()
