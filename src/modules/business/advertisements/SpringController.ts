/*
 * Leads from a seasonal page to two places: the list of consulting doctors for a department, and
 * the goods window for a category. Both ways record the step first, under a name that depends on
 * whether the visitor came with launch parameters, and then pass the choice on as an opening
 * parameter.
 */
import { OperationMonitor } from '@/app/services/OperationMonitor'
import { Current } from '@/common/Current'
import type { Router } from '@/screen_framework/router'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { Campaign } from './CampaignDoctors'

const PAGE = 'spring'

/** A seasonal page: whom to ask, and what helps. */
export class SpringController extends Campaign {
  /** Departments that consult, by their numbers. */
  readonly departments = [
    { code: '1', name: '内科' },
    { code: '5', name: '儿科' },
    { code: '9', name: '皮肤性病科' },
    { code: '13', name: '中医科' },
  ]
  /**
   * Except for the last, these are keys of the goods catalogue; goodsOf handles "allGoodsInfo" by
   * itself. A misspelt key would open an empty window.
   */
  readonly categories = [
    { goodsInfo: 'inGoodsInfo', name: '家庭常备' },
    { goodsInfo: 'skinGoodsInfo', name: '皮肤护理' },
    { goodsInfo: 'mouthGoodsInfo', name: '口腔护理' },
    { goodsInfo: 'boneGoodsInfo', name: '骨骼关节' },
    { goodsInfo: 'chinaGoodsInfo', name: '中医养生' },
    { goodsInfo: 'allGoodsInfo', name: '全部商品' },
  ]

  constructor(
    current: Current,
    router: Router,
    private readonly monitor: OperationMonitor,
  ) {
    super(current, router)
    // Has to follow super(), which sets the `current` that the launch test reads.
    this.goHomeOnBack()
  }

  consult(defaultDept: { code: string; name: string }) {
    this.monitor.record(this.isLaunched ? 'wxToDoctorListBySp' : 'spToDoctorList', PAGE)
    this.router.go('consult_doctor_list', { defaultDept })
  }
  openGoods(goodsInfo: string) {
    this.monitor.record(this.isLaunched ? 'wxToGoodsListByAd' : 'adToGoodsList', PAGE)
    this.router.go('goods', { goodsInfo })
  }
}

VumoModule()
  .group('vumo.helvaran.spring.controller')
  .type('controller')
  .name('SpringController')
  .params(['Current', 'Router', 'OperationMonitor'])
  .action((...services) => new SpringController(...services))
  .build()
