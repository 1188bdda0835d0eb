import { Current } from '@/common/Current'
import { escapeMarkup } from '@/common/text'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { PersonalInformation } from './archive'
import { ArchiveTab } from './ArchiveTab'
import { HealthArchive } from './HealthArchive'
import { MyPersonalInformationService } from './MyPersonalInformationService'

const CARD_BANK = '3'

/** Who the archive is about. */
export class MyPersonalInformationController extends ArchiveTab<PersonalInformation> {
  constructor(
    service: MyPersonalInformationService,
    archive: HealthArchive,
    current: Current,
    private readonly message: VumoMessageService,
  ) {
    super((onReply, onError) => {
      const { idCardNo, name } = archive.identity
      const isKnown = !!current.user.USER_ID && !!current.patient.USER_VS_ID
      if (isKnown || current.userSource !== CARD_BANK || (idCardNo && name))
        service.getPersonalInfo(onReply, onError)
      else onReply({ success: true, data: { SHEN_FEN: '空' } })
    })
  }

  showResidenceInf(title: string, text: string) {
    this.message.message({ title, content: escapeMarkup(text), okText: '确定', tapBgToClose: true })
  }
}

VumoModule()
  .group('vumo.helvaran.health.archive.my.personal.information.controller')
  .type('controller')
  .name('MyPersonalInformationController')
  .params(['MyPersonalInformationService', 'HealthArchive', 'Current', 'VumoMessageService'])
  .action((...services) => new MyPersonalInformationController(...services))
  .build()
