import { HttpServiceBus } from '@/app/HttpServiceBus'
import { Current } from '@/common/Current'
import type { OnReply } from '@/common/LoadedRecord'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { VarnelLoginService } from '../launch/VarnelLoginService'

const ARCHIVE = '/healthAR/action/HealthARAction.jspx'

/** Whose archive is read: the current patient's, or that of the user whom a partner app has handed over. */
interface HealthArchiveIdentity {
  ID_NO: string
  PATIENT_NAME: string
  idCardNo: string
  name: string
  phoneNumber: string
}

/** The regional health record of one person. */
export class HealthArchive {
  constructor(
    private readonly http: HttpServiceBus,
    private readonly current: Current,
    private readonly partner: VarnelLoginService,
  ) {}

  /** A partner app has opened its page of the archive. */
  get isPartnerPage() {
    return this.current.launch.state === 'my_health_archive'
  }

  /** What an address says of a person proves nothing: only the hand-over of the partner app counts. */
  get identity(): HealthArchiveIdentity {
    const { patient, partner } = { patient: this.current.patient, partner: this.partner }
    return this.isPartnerPage
      ? {
          ID_NO: '',
          PATIENT_NAME: '',
          idCardNo: partner.idCard ?? '',
          name: partner.name ?? '',
          phoneNumber: partner.phoneNumber ?? '',
        }
      : {
          ID_NO: patient.ID_NO ?? '',
          PATIENT_NAME: patient.OFTEN_NAME ?? '',
          ...{ idCardNo: '', name: '', phoneNumber: '' },
        }
  }

  /** Tells later whether account and person are still those of now. */
  mark(): () => boolean {
    const whose = () =>
      JSON.stringify([this.current.user.USER_ID, this.current.patient.USER_VS_ID, this.identity])
    const then = whose()
    return () => whose() === then
  }

  /** `onReply` hears of it only while the person is the same. */
  ask<T>(op: string, params: object, onReply: OnReply<T>, onError: () => void) {
    const isSame = this.mark()
    this.http.connect<T | null | undefined>({
      url: ARCHIVE,
      params: { op, ...params },
      showLoading: false,
      onSuccess: (reply) => isSame() && onReply(reply),
      onError: () => isSame() && onError(),
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    HealthArchive: HealthArchive
  }
}

VumoModule()
  .group('vumo.helvaran.health.archive')
  .type('service')
  .name('HealthArchive')
  .params(['HttpServiceBus', 'Current', 'VarnelLoginService'])
  .action((...services) => new HealthArchive(...services))
  .build()
