/*
 * Presents lung doctors and two products, and records how visitors reach a doctor. Visitors whose
 * launch parameters name this very page are also recorded on entering and taken straight to the
 * doctors. Opening a doctor goes on to the shared path of the base class.
 */
import { OperationMonitor } from '@/app/services/OperationMonitor'
import { Current } from '@/common/Current'
import { ScrollArea } from '@/common/ScrollArea'
import type { Router } from '@/screen_framework/router'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { HospitalSwitchService } from '../hospital/HospitalSwitchService'
import { lungDoctors } from './campaign_cards'
import { type CampaignDoctorCard, CampaignDoctors } from './CampaignDoctors'
import { goods } from './goods_catalogue'
import { openShop } from './shop_link'

const PAGE = 'pthisis'

/** Doctors and products for people who breathe with difficulty. */
export class PhthisisController extends CampaignDoctors {
  readonly cards = lungDoctors
  /**
   * The first two of the category, so reordering the catalogue changes what is offered here.
   */
  readonly products = goods.inGoodsInfo.slice(0, 2)

  constructor(
    current: Current,
    router: Router,
    hospitals: HospitalSwitchService,
    private readonly monitor: OperationMonitor,
    listeners: VumoListenerRegister,
  ) {
    super(current, router, hospitals)
    this.goHomeOnBack()
    // The rest of the constructor is only for launches that name this page.
    if (current.launch.wx_forward !== PAGE) return
    const area = new ScrollArea(this)
    listeners.regist({
      focus: PAGE,
      when: 'ENTER',
      direction: 'forward',
      // Bound to a forward entry, so that coming back from a doctor does not count as another
      // arrival.
      action: () => {
        monitor.record('wxIntoAd', PAGE)
        // The link promises doctors.
        area.toElement('.doctor-cards')
      },
    })
  }

  override openDoctor(card: CampaignDoctorCard) {
    // Wider than the test in the constructor: launch parameters of whatever kind count as a
    // launch.
    this.monitor.record(this.isLaunched ? 'wxToDoctorInfoByAd' : 'adToDoctorInfo', PAGE)
    super.openDoctor(card)
  }
  buy(link: string) {
    openShop(link, (url) => void this.router.go('web_page', { url }))
  }
}

VumoModule()
  .group('vumo.helvaran.phthisis.controller')
  .type('controller')
  .name('PhthisisController')
  .params(['Current', 'Router', 'HospitalSwitchService', 'OperationMonitor', 'VumoListenerRegister'])
  .action((...services) => new PhthisisController(...services))
  .build()
