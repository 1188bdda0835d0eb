import { Current } from '@/common/Current'
import { DeploymentConfig } from '@/app/DeploymentConfig'
import type { Router } from '@/screen_framework/router'
import { Live } from '@/screen_framework/scope'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** Which of the nurses' services a user is offered. */
interface NurseOffer {
  /** The channel that the user came by. */
  userSource: string
  /** A nurse who accompanies patients. */
  withDiagnosis: boolean
  /** A nurse who answers questions. */
  cusService: boolean
}

declare module '@/screen_framework/states' {
  interface Opened {
    health_nurse_service: NurseOffer
  }
}

export interface NurseEntry {
  kind: 'accompany' | 'consult' | 'visit'
  name: string
  about: string
  open: () => void
}

/** The nurses' services, which are a partner's pages. */
export class NurseService extends Live {
  constructor(
    private readonly current: Current,
    private readonly router: Router,
    private readonly message: VumoMessageService,
    private readonly i18n: VumoI18nService,
  ) {
    super()
  }

  entries({ userSource = '', withDiagnosis, cusService }: Partial<NurseOffer>): NurseEntry[] {
    const text = (key: string, chinese: string) => this.i18n.get(`health_nurse_service.${key}`, chinese)
    const isForPartner = ['4001', '3'].includes(userSource)
    const accompany: NurseEntry = {
      kind: 'accompany',
      name: this.i18n.get('homeWeb.doctorAccompany', '护士陪诊'),
      about: text('accompany', '排队取号、规划就诊'),
      open: () => this.accompany(),
    }
    const consult: NurseEntry = {
      kind: 'consult',
      name: isForPartner ? text('healthConsult', '健康咨询') : this.i18n.get('homeWeb.nurseCall', '护士咨询'),
      about: text('consult', '在线解答护理疑问'),
      open: () => this.openForUser(2),
    }
    const visit: NurseEntry = {
      kind: 'visit',
      name: text('visitName', '护士上门'),
      about: text('visit', '换药、抽血、术后护理'),
      open: () => this.open(6),
    }
    return [
      ...(withDiagnosis ? [accompany] : []),
      ...(cusService ? [consult] : []),
      ...(userSource === '3' ? [] : [visit]),
    ]
  }

  private accompany() {
    if (DeploymentConfig.BRANCH_VER_CODE !== '54') return this.openForUser(1)
    this.message.broadcast({ content: this.i18n.get('commonText.missingTips', '此功能暂未开放') })
  }
  private openForUser(mode: number) {
    if (this.current.isLoggedIn) this.open(mode)
    else this.router.go('login')
  }
  private open(mode: number) {
    this.router.go('homeWeb', { withTheDiagnosis: mode })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    NurseService: NurseService
  }
}

VumoModule()
  .group('vumo.helvaran.health.nurse.service')
  .type('service')
  .name('NurseService')
  .params(['Current', 'Router', 'VumoMessageService', 'VumoI18nService'])
  .action((...services) => new NurseService(...services))
  .build()
