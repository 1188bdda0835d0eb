import { isOn } from '@/common/flags'
import { OperationMonitor } from '@/app/services/OperationMonitor'
import type { CustomPatient } from '@/common/records'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { VumoViewService } from '@/vumo_framework/VumoViewService'
import { AddCustomPatientService, type AddedPatient } from './AddCustomPatientService'
import { AuthenticationService } from './AuthenticationService'
import { CustomPatientService } from './CustomPatientService'
import { PersonForm } from './PersonForm'

/** Adds a patient to the account, over the screen that asked for it. */
export class AddCustomPatientController extends Scope {
  userInfo = new PersonForm()
  isSending = false

  constructor(
    private readonly router: Router,
    private readonly message: VumoMessageService,
    private readonly i18n: VumoI18nService,
    private readonly views: VumoViewService,
    private readonly monitor: OperationMonitor,
    private readonly service: AddCustomPatientService,
    private readonly patients: CustomPatientService,
    private readonly authentication: AuthenticationService,
  ) {
    super()
    const phone = service.currentUserPhoneNum ?? ''
    Object.assign(this.userInfo, { PHONE: phone, knownPhone: phone })
    this.$onDestroy(() => this.userInfo.close())
  }

  record(control: string) {
    this.monitor.record(control, 'add_patient_info')
  }

  submit() {
    this.record('submit')
    const { userInfo, service } = this
    if (this.isSending || !service.submit(userInfo)) return
    const { OFTEN_NAME, ID_NO, PHONE } = userInfo
    this.isSending = true
    service.addPerson(
      userInfo,
      service.hospitalId,
      ({ success, message, data }) => {
        const failed = this.i18n.get('add_patient_info.addPeopleFalse', '添加就诊者失败！')
        if (success) this.added({ OFTEN_NAME, ID_NO, PHONE }, data ?? {})
        else this.message.refused({ message }, failed)
      },
      () => (this.isSending = false),
    )
  }

  private added(person: CustomPatient, { needAuth, msg, FLAG, USER_VS_ID }: AddedPatient) {
    if (isOn(needAuth) && !this.$destroyed) {
      return this.message.confirm({
        title: this.i18n.get('update_user.sms', '消息'),
        content: msg,
        cancelText: this.i18n.get('add_patient_info.giveUp', '放弃'),
        okText: this.i18n.get('add_patient_info.toCertification', '去认证'),
        onSelect: (isOk) => {
          const opener = this.$parent
          this.finish()
          if (isOk && opener) this.authentication.openFor(opener, { ...person, FLAG, USER_VS_ID }, null)
        },
      })
    }
    const content = this.i18n.get('add_patient_info.addPeopleSuccess', '添加就诊者成功！')
    this.message.broadcast({ content })
    if (Number(this.service.Mark) === 4 && !this.$destroyed) this.makeCurrent(USER_VS_ID)
    else this.finish()
  }

  /** Refreshes the opener and closes the page. */
  private finish() {
    this.service.goSource()
    this.close()
  }
  private close() {
    if (!this.$destroyed) this.views.removeModal({ scope: this })
  }

  /** The patient picker goes on with whom it has added. */
  private makeCurrent(userVsId?: string) {
    const goOn = () => {
      this.close()
      this.router.go('questionnaire_search')
    }
    this.patients.selectAdded(userVsId, this.service.hospitalId, goOn, () => this.finish())
  }
}

VumoModule()
  .group('vumo.helvaran.center.add_custom_patient.controller')
  .type('controller')
  .name('AddCustomPatientController')
  .params([
    'Router',
    'VumoMessageService',
    'VumoI18nService',
    'VumoViewService',
    'OperationMonitor',
    'AddCustomPatientService',
    'CustomPatientService',
    'AuthenticationService',
  ])
  .action((...services) => new AddCustomPatientController(...services))
  .build()
