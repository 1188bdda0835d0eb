import { CacheServiceBus } from '@/app/CacheServiceBus'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import type { ServerResult } from '@/app/HttpServiceBusService'
import { declineLink, type InsuranceUserInfo, type TelUserInfo } from '@/app/launch_address'
import { isPersonResumed } from '@/app/launch_link'
import { isSameId } from '@/common/flags'
import { noHospital, type CurrentUserRecord, type CustomPatient } from '@/common/records'
import type { TransitScreen } from '@/common/TransitScreen'
import { CustomPatientService } from '@/modules/business/center/CustomPatientService'
import { CredentialService } from '@/modules/business/login/CredentialService'
import { LoginService } from '@/modules/business/login/LoginService'
import { aesDecrypt } from '@/vumo_framework/cipher'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** Where the server sends who came by another channel, and as whom. */
export interface ChannelLoginReply {
  ROUTE?: string
  HOSPITAL_ID: string
  REG_ID?: string
  CURRENT_USER?: CurrentUserRecord
  CURRENT_PATIENT?: CustomPatient
}
export type OnChannelReply = (reply: ServerResult<ChannelLoginReply>) => void

/** What the telephone and the insurance channel have in common. */
export class ChannelEntryService {
  constructor(
    private readonly message: VumoMessageService,
    private readonly login: LoginService,
    private readonly patients: CustomPatientService,
    private readonly caches: CacheServiceBus,
    private readonly credentials: CredentialService,
  ) {}

  /** Somebody whom the server refuses logs in by hand, in place of the screen that asked. */
  ask(op: string, identity: TelUserInfo | InsuranceUserInfo, onDone: OnChannelReply, screen: TransitScreen) {
    this.login.connectSilently<ChannelLoginReply>({
      url: '/user/action/LoginAction.jspx',
      params: { ...identity, KEY: identity.KEY && aesDecrypt(identity.KEY), op },
      onSuccess: (reply) => {
        if (reply.success) return onDone(reply)
        this.message.refused(reply, undefined, 3000)
        screen.leadTo('login')
      },
      onError: screen.fail,
    })
  }

  /** The login that the server asks for would be that of whoever uses the device, and show their records instead. */
  isForOther({ PHONE_NUMBER }: TelUserInfo) {
    return this.credentials.isOfOtherPhone(PHONE_NUMBER)
  }
  decline(screen: TransitScreen) {
    declineLink()
    this.message.broadcast({ content: '此链接属于其他账号' })
    screen.goHome()
  }

  /** The server's word logs the user in, if it names one; nothing of the person before stays. */
  enter({ CURRENT_USER: user, CURRENT_PATIENT: patient }: ChannelLoginReply, onIn: () => void) {
    if (!user) return false
    this.login.takeOverLogin(user, () => {
      // What the patient has begun since belongs to the hospital of now.
      if (!this.login.hasMovedOn && !isPersonResumed(user.USER_ID))
        this.caches.getStorageCache().set(CACHE_CONSTANTS.STORAGE_CACHE.HOSPITAL_INFO, noHospital())
      const { personBefore } = this.patients
      const isOther = personBefore && !isSameId(personBefore, patient?.USER_VS_ID)
      // Somebody else than the link names, or of the experience hospital, is loaded together with their cards.
      if (isOther || (patient && !this.patients.isOfHospital(patient)))
        this.patients.makeCurrent(null, 'login')
      else this.patients.makeCurrent(patient ?? null, 'chosen')
      this.patients.loseCards()
      this.login.goOnIfAwaited()
      onIn()
    })
    return true
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    ChannelEntryService: ChannelEntryService
  }
}

VumoModule()
  .group('vumo.helvaran.channelentry.service')
  .type('service')
  .name('ChannelEntryService')
  .params([
    'VumoMessageService',
    'LoginService',
    'CustomPatientService',
    'CacheServiceBus',
    'CredentialService',
  ])
  .action((...services) => new ChannelEntryService(...services))
  .build()
