import { OperationMonitor } from '@/app/services/OperationMonitor'
import { escapeMarkup, textsOf } from '@/common/text'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { HealthInformation } from './archive'
import { ArchiveTab } from './ArchiveTab'
import { MyHealthInformationService } from './MyHealthInformationService'

interface History {
  field: keyof HealthInformation
  title: string
  /** What the records of taps call it. */
  element: string
}
export const histories: History[] = [
  { field: 'DIS_NAMES', title: '疾病史', element: 'showHistoryOfDiseaseInf' },
  { field: 'FW', title: '家族史', element: 'showHistoryOfFamilyInf' },
  { field: 'IS_OPS', title: '手术史', element: 'showHistoryOfOperationInf' },
  { field: 'IS_BLOOD', title: '输血史', element: 'showHistoryOfBloodTransfusionInfo' },
  { field: 'EXPOSED_DES', title: '暴露史', element: 'showHistoryOfExposeInfo' },
  { field: 'ALLERGY_DES', title: '过敏史', element: 'showHistoryOfAllergyInfo' },
]

/** Illnesses, operations, allergies. */
export class MyHealthInformationController extends ArchiveTab<HealthInformation> {
  constructor(
    service: MyHealthInformationService,
    private readonly message: VumoMessageService,
    private readonly monitor: OperationMonitor,
  ) {
    super((onReply, onError) => service.getMyHealthInfo(onReply, onError))
  }

  show({ field, title, element }: History) {
    const text = this.record.data?.[field]
    if (!text) return
    this.monitor.record(element, 'my_health_information')
    this.message.message({
      title,
      content: escapeMarkup(text),
      okText: textsOf('my_health_information')('isOk', '确定'),
      tapBgToClose: true,
    })
  }
}

VumoModule()
  .group('vumo.helvaran.health.archive.my.health.information.controller')
  .type('controller')
  .name('MyHealthInformationController')
  .params(['MyHealthInformationService', 'VumoMessageService', 'OperationMonitor'])
  .action((...services) => new MyHealthInformationController(...services))
  .build()
