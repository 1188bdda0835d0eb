import { CacheServiceBus } from '@/app/CacheServiceBus'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import type { InsuranceUserInfo } from '@/app/launch_address'
import { LinkScreen } from '@/common/TransitScreen'
import { MyCareDoctorsService } from '@/modules/business/zerede/MyCareDoctorsService'
import type { Router } from '@/screen_framework/router'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { ChannelEntryService, type ChannelLoginReply } from './ChannelEntryService'
import { InsuranceBackAPPService } from './InsuranceBackAPPService'

const { INSURANCE_USER_INFO } = CACHE_CONSTANTS.STORAGE_CACHE
const RESULT = 'appointment_result'

/** Leads back from an insurance page to the booking it was for. */
export class InsuranceBackAPPController extends LinkScreen {
  constructor(
    listeners: VumoListenerRegister,
    router: Router,
    private readonly caches: CacheServiceBus,
    private readonly entries: InsuranceBackAPPService,
    private readonly channels: ChannelEntryService,
    private readonly hospitals: MyCareDoctorsService,
  ) {
    super('insurance_back_app', listeners, router)
  }

  protected lead() {
    const identity = this.caches.getStorageCache().get<InsuranceUserInfo>(INSURANCE_USER_INFO)
    if (!identity) return this.goHome()
    this.entries.insuranceBackAPP(identity, ({ data }) => this.follow(data, identity), this)
  }

  private follow(reply: ChannelLoginReply, identity: InsuranceUserInfo) {
    const { ROUTE, HOSPITAL_ID, REG_ID } = reply
    const open = () => this.leadTo(RESULT, { RECORD: { HOSPITAL_ID, REG_ID } })
    const goOn = () => {
      // Whoever comes back to this screen is led on again.
      this.caches.getStorageCache().set(INSURANCE_USER_INFO, identity)
      this.hospitals.queryHospitalInfo(HOSPITAL_ID, open, this.fail)
    }
    if (ROUTE !== RESULT || !this.channels.enter(reply, goOn)) this.leadTo(ROUTE)
  }
}

VumoModule()
  .group('vumo.helvaran.insurancebackapp.controller')
  .type('controller')
  .name('InsuranceBackAPPController')
  .params([
    'VumoListenerRegister',
    'Router',
    'CacheServiceBus',
    'InsuranceBackAPPService',
    'ChannelEntryService',
    'MyCareDoctorsService',
  ])
  .action((...services) => new InsuranceBackAPPController(...services))
  .build()
