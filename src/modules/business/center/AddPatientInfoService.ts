import type { HttpServiceBus } from '@/app/HttpServiceBus'
import type { ServerResult } from '@/app/HttpServiceBusService'
import { Live } from '@/screen_framework/scope'
import type { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import type { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** Removes patients from an account. */
export class AddPatientInfoService extends Live {
  constructor(
    private readonly http: HttpServiceBus,
    private readonly message: VumoMessageService,
    private readonly i18n: VumoI18nService,
  ) {
    super()
  }

  /** `postdata`: the patient as JSON text, with `STATUS` 0. */
  deleteCustomPatient(postdata: string, onReply: (reply: ServerResult) => void) {
    this.http.connect({
      url: '/center/action/CustomPatientAction.jspx',
      params: { op: 'deleteCustomPatient', postdata },
      onSuccess: (reply) => reply && onReply(reply),
    })
  }

  remind(text?: string) {
    this.message.message({
      title: this.i18n.get('add_patient_info.msg', '消息'),
      content: text,
      okText: this.i18n.get('add_patient_info.iKnow', '我知道了'),
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    AddPatientInfoService: AddPatientInfoService
  }
}

VumoModule()
  .group('vumo.helvaran.center.add_patient_info.service')
  .type('service')
  .name('AddPatientInfoService')
  .params(['HttpServiceBus', 'VumoMessageService', 'VumoI18nService'])
  .action((...services) => new AddPatientInfoService(...services))
  .build()
