import { Current } from '@/common/Current'
import { isOn } from '@/common/flags'
import { textsOf } from '@/common/text'
import { AuthenticationService } from '@/modules/business/center/AuthenticationService'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { FilterChainInvoker } from '@/vumo_framework/FilterChainInvoker'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { AppointmentDoctorInfoController } from '../AppointmentDoctorInfoController'
import { AddClinicManagementService, type RushAllowance, type WatchKind } from '../AddClinicManagementService'

/** The way to a reminder, or an automatic grab, of numbers that are given out later. */
export class SlotWatch extends Scope {
  constructor(
    private readonly router: Router,
    private readonly current: Current,
    private readonly message: VumoMessageService,
    private readonly filters: FilterChainInvoker,
    private readonly watches: AddClinicManagementService,
    private readonly authentication: AuthenticationService,
  ) {
    super()
  }

  get canGrab() {
    return isOn(this.current.hospital.showRush)
  }

  goToAddClinic(kind: WatchKind) {
    if (kind === 1 && !this.canGrab) return
    this.filters.invokeChain({
      id: 'USER_LOGIN_AND_SELECT_CUSTOM_PATIENT_FILTER',
      token: 'appointment_doctor_detail',
      onFinash: () => {
        this.router.goTo('doctor_info')
        const open = this.whileShown((answer: RushAllowance) => this.open(kind, answer))
        this.watches.getUserRushNumber(this.current.user.USER_ID, kind, open)
      },
    })
  }

  private open(kind: WatchKind, answer: RushAllowance) {
    const { user, hospital } = this.current
    if (answer.AUTHENTICATION_SUCCESS) {
      if (answer.IS_EXIT) return this.message.broadcast({ content: answer.MESSAGE, duration: 3000 })
      const { pageData } = this.$parent as AppointmentDoctorInfoController
      const { id: HOSPITAL_ID, name: HOSPITAL_NAME } = hospital
      const DOCTOR_INFO = { ...pageData, ADD_CLINIC_TYPE: kind, HOSPITAL_ID, HOSPITAL_NAME }
      this.router.go('add_clinic_management_new', { DOCTOR_INFO })
    } else if (!user.ID_NO) this.router.go('account_authentication')
    else {
      const text = textsOf('commonText')
      const { NAME: OFTEN_NAME, ID_NO, PHONE_NUMBER: PHONE } = user
      const person = { OFTEN_NAME, ID_NO, PHONE, FLAG: answer.FLAG }
      this.message.confirm({
        title: text('warmTipMsg', '温馨提示'),
        content: answer.AUTHENTICATION_MESSAGE,
        okText: text('selectOk', '立即前往'),
        cancelText: text('selectCancel', '以后再说'),
        onSelect: (isOk) => isOk && this.authentication.openFor(this.$parent!, person, { AUTH_SOURCE: 1 }),
      })
    }
  }
}

VumoModule()
  .group('vumo.helvaran.appointment.doctor_info.slot_watch')
  .type('controller')
  .name('SlotWatch')
  .params([
    'Router',
    'Current',
    'VumoMessageService',
    'FilterChainInvoker',
    'AddClinicManagementService',
    'AuthenticationService',
  ])
  .action((...services) => new SlotWatch(...services))
  .build()
