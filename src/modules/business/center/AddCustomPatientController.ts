/*
 * Runs the form of the add-patient modal. Submitting goes through the service's checks, then its
 * request, and the reply decides the end: a refusal leaves the form open, a plain success closes
 * it, and a patient who must be authenticated is first asked about. The opener hears of each
 * success through a callback taken from the service when the page is made.
 */
import { Sending } from '@/common/Sending'
import { isOn } from '@/common/flags'
import { OperationMonitor } from '@/app/services/OperationMonitor'
import type { CustomPatient } from '@/common/records'
import { Scope } from '@/screen_framework/scope'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { VumoViewService } from '@/vumo_framework/VumoViewService'
import { AddCustomPatientService, type AddedPatient } from './AddCustomPatientService'
import { AuthenticationService } from './AuthenticationService'
import { PersonForm } from './PersonForm'

/** Adds a patient to the account, over the screen that asked for it. */
export class AddCustomPatientController extends Scope {
  userInfo = new PersonForm()
  readonly sending = new Sending()
  private readonly onAdded: AddCustomPatientService['onAdded']

  constructor(
    private readonly message: VumoMessageService,
    private readonly i18n: VumoI18nService,
    private readonly views: VumoViewService,
    private readonly monitor: OperationMonitor,
    private readonly service: AddCustomPatientService,
    private readonly authentication: AuthenticationService,
  ) {
    super()
    // Copied because the service holds only one callback, which the next openFor replaces; this
    // page must answer its own opener.
    this.onAdded = service.onAdded
    const phone = service.currentUserPhoneNum ?? ''
    // The phone handed over fills the field and is also noted as the known one; without it both
    // are "".
    Object.assign(this.userInfo, { PHONE: phone, knownPhone: phone })
    this.$onDestroy(() => this.userInfo.close())
  }

  record(control: string) {
    this.monitor.record(control, 'add_patient_info')
  }

  submit() {
    this.record('submit')
    const { userInfo, service } = this
    // The service has already shown what is wrong, so nothing more is said here.
    if (!service.submit(userInfo)) return
    // Taken before the request, so that authentication gets the person who was submitted, whatever
    // is typed meanwhile.
    const { OFTEN_NAME, ID_NO, PHONE } = userInfo
    this.sending.start(() =>
      service.addPerson(userInfo, service.hospitalId, ({ success, message, data }) => {
        const failed = this.i18n.get('add_patient_info.addPeopleFalse', '添加就诊者失败！')
        // A success without data becomes an empty object, which `added` can take apart without
        // throwing.
        if (success) this.added({ OFTEN_NAME, ID_NO, PHONE }, data ?? {})
        else this.message.refused({ message }, failed)
      }),
    )
  }

  private added(person: CustomPatient, { needAuth, msg, FLAG, USER_VS_ID }: AddedPatient) {
    // If the page was closed while the request ran, no question is asked; the success is announced
    // and the opener still told.
    if (isOn(needAuth) && !this.$destroyed) {
      return this.message.confirm({
        title: this.i18n.get('update_user.sms', '消息'),
        content: msg,
        cancelText: this.i18n.get('add_patient_info.giveUp', '放弃'),
        okText: this.i18n.get('add_patient_info.toCertification', '去认证'),
        onSelect: (isOk) => {
          // Read before `finish` takes the modal away, since authentication opens over the
          // opener's screen.
          const opener = this.$parent
          // Called without an id, whichever button was tapped: the patient has been added but
          // still has to be authenticated. `onDone` tells the opener once more after that.
          this.finish()
          const onDone = () => this.onAdded?.()
          if (isOk && opener) this.authentication.openFor(opener, { ...person, FLAG, USER_VS_ID }, { onDone })
        },
      })
    }
    const content = this.i18n.get('add_patient_info.addPeopleSuccess', '添加就诊者成功！')
    this.message.broadcast({ content })
    this.finish(USER_VS_ID)
  }

  /** Tells the opener and closes the page. */
  private finish(userVsId?: string) {
    this.onAdded?.(userVsId)
    // A page that is already destroyed has no modal left to remove, though its opener has been
    // told.
    if (!this.$destroyed) this.views.removeModal({ scope: this })
  }
}

VumoModule()
  .group('vumo.helvaran.center.add_custom_patient.controller')
  .type('controller')
  .name('AddCustomPatientController')
  .params([
    'VumoMessageService',
    'VumoI18nService',
    'VumoViewService',
    'OperationMonitor',
    'AddCustomPatientService',
    'AuthenticationService',
  ])
  .action((...services) => new AddCustomPatientController(...services))
  .build()
