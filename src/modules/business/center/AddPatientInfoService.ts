import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { ServerResult } from '@/app/HttpServiceBusService'
import type { CustomPatient } from '@/common/records'
import { Live } from '@/screen_framework/scope'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { CustomPatientService } from './CustomPatientService'

/** Removes patients from an account. */
export class AddPatientInfoService extends Live {
  constructor(
    private readonly http: HttpServiceBus,
    private readonly message: VumoMessageService,
    private readonly i18n: VumoI18nService,
    private readonly patients: CustomPatientService,
  ) {
    super()
  }

  /** Asks first; `onDeleted` runs on success. */
  askToDelete(patient: CustomPatient, onDeleted: () => void) {
    const { OFTEN_NAME, USER_VS_ID, IS_CHILD, USER_ID, ID_NO, PHONE, FLAG } = patient
    const record = { OFTEN_NAME, USER_VS_ID, IS_CHILD, USER_ID, ID_NO, PHONE, FLAG, STATUS: 0 }
    const question = '该就诊者的数据将全部丢失，您是否确认删除？'
    const postdata = JSON.stringify(record)
    const send = () =>
      this.deleteCustomPatient(
        postdata,
        ({ success, message }) => {
          if (success) {
            // Nothing goes on acting for a patient who is gone.
            if (this.patients.isCurrent(USER_VS_ID)) this.patients.makeCurrent(null, 'gone')
            onDeleted()
          }
          if (message) this.remind(message)
        },
        () => this.patients.find(USER_VS_ID, (found) => found || onDeleted()),
      )
    this.message.confirm({
      title: this.i18n.get('update_user.sms', '消息'),
      about: OFTEN_NAME,
      content: this.i18n.get('custom_patient.sureToDeleteIt', question),
      okText: this.i18n.get('commonText.deleteMsg', '删除'),
      isLoss: true,
      onSelect: (isOk) => isOk && send(),
    })
  }

  /** `postdata`: the patient as JSON text, with `STATUS` 0; `onError`: nobody knows whether they are gone. */
  deleteCustomPatient(postdata: string, onReply: (reply: ServerResult) => void, onError: () => void) {
    this.http.connect({
      url: '/center/action/CustomPatientAction.jspx',
      params: { op: 'deleteCustomPatient', postdata },
      onSuccess: (reply) => reply && onReply(reply),
      onError,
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
  .params(['HttpServiceBus', 'VumoMessageService', 'VumoI18nService', 'CustomPatientService'])
  .action((...services) => new AddPatientInfoService(...services))
  .build()
