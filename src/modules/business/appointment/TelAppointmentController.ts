import { CacheServiceBus } from '@/app/CacheServiceBus'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import type { TelUserInfo } from '@/app/launch_address'
import { Current } from '@/common/Current'
import { LinkScreen } from '@/common/TransitScreen'
import { HospitalSelectorService } from '@/modules/business/hospital/HospitalSelectorService'
import { LoginService } from '@/modules/business/login/LoginService'
import { MyCareDoctorsService } from '@/modules/business/zerede/MyCareDoctorsService'
import type { Router } from '@/screen_framework/router'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { ChannelEntryService, type ChannelLoginReply } from './ChannelEntryService'
import { TelAppointmentService } from './TelAppointmentService'

const { MEMORY_CACHE: MEMORY, STORAGE_CACHE: STORAGE } = CACHE_CONSTANTS
const RECORDS = 'appointment_regist_list'

/** Who booked by telephone sees the booking without a login. */
export class TelAppointmentController extends LinkScreen {
  constructor(
    listeners: VumoListenerRegister,
    router: Router,
    private readonly caches: CacheServiceBus,
    private readonly entries: TelAppointmentService,
    private readonly channels: ChannelEntryService,
    private readonly login: LoginService,
    private readonly hospitals: MyCareDoctorsService,
    private readonly selector: HospitalSelectorService,
    private readonly current: Current,
  ) {
    super('tel_appointment', listeners, router)
  }

  protected lead() {
    const identity = this.caches.getStorageCache().get<TelUserInfo>(STORAGE.TEL_USER_INFO)
    if (!identity) return this.goHome()
    this.entries.telAppointRedict(identity, ({ data }) => this.follow(data, identity), this)
  }

  private follow(reply: ChannelLoginReply, identity: TelUserInfo) {
    if (reply.ROUTE === 'login' && this.channels.isForOther(identity)) this.channels.decline(this)
    else if (reply.ROUTE === 'login')
      this.login.changeUser({ target: { state: RECORDS } }, { isOfEntry: true })
    else if (reply.ROUTE !== RECORDS || !this.channels.enter(reply, () => this.goOn(reply, identity)))
      this.leadTo(reply.ROUTE)
  }

  private goOn(reply: ChannelLoginReply, identity: TelUserInfo) {
    // Whoever comes back to this screen is led on again.
    this.caches.getStorageCache().set(STORAGE.TEL_USER_INFO, identity)
    this.caches.getMemoryCache().set(MEMORY.TOKEN_4_FULL_CHECK, reply.CURRENT_USER?.TOKEN)
    this.showRecords(reply.HOSPITAL_ID)
  }

  private showRecords(HOSPITAL_ID: string) {
    const go = () => this.leadTo(RECORDS)
    // The patient has chosen one since the link was opened.
    if (this.current.hospital.id) return go()
    this.hospitals.queryHospitalInfo(
      HOSPITAL_ID,
      // The records of a closed hospital can be read all the same.
      (hospital) => this.selector.selectHospital({ ...hospital, HOSPITAL_ID }, { onDone: go, onStay: go }),
      this.fail,
    )
  }
}

VumoModule()
  .group('vumo.helvaran.telappointment.controller')
  .type('controller')
  .name('TelAppointmentController')
  .params([
    'VumoListenerRegister',
    'Router',
    'CacheServiceBus',
    'TelAppointmentService',
    'ChannelEntryService',
    'LoginService',
    'MyCareDoctorsService',
    'HospitalSelectorService',
    'Current',
  ])
  .action((...services) => new TelAppointmentController(...services))
  .build()
