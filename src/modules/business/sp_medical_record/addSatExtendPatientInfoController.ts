/*
 * Lets the patient enter or change the card number and mobile number that MedicalRecordController
 * received with the visits. The form works on its own copy, submit checks it and saves it, and the
 * router goes back once the saving has succeeded. The visits are then loaded again by the list's
 * listener for going back, which brings the new values there.
 */
import { Sending } from '@/common/Sending'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { CenterUtilService } from '../center/CenterUtilService'
import { MedicalRecordService, type SatInfo } from './MedicalRecordService'

/** The mobile number or card by which hospitals know the patient. */
export class addSatExtendPatientInfoController extends Scope {
  readonly satInfo: SatInfo
  /**
   * Settled when the screen opens, so it does not change while somebody types.
   */
  readonly isKnown: boolean
  readonly sending = new Sending()

  constructor(
    private readonly router: Router,
    private readonly message: VumoMessageService,
    private readonly checks: CenterUtilService,
    private readonly service: MedicalRecordService,
  ) {
    super()
    // Copied so that typing does not alter the opener's object; a missing satInfo gives an empty
    // form.
    this.satInfo = { ...router.opened('add_sat_extend_patient_info').satInfo }
    this.isKnown = !!(this.satInfo.PHONE_NUMBER || this.satInfo.TREATMENT_CARD_NO)
  }

  submit() {
    const { PHONE_NUMBER, TREATMENT_CARD_NO } = this.satInfo
    if (!PHONE_NUMBER && !TREATMENT_CARD_NO)
      return this.message.broadcast({
        content: textsOf('add_sat_extend_patient_info')('incomplete', '请输入手机号或就诊卡号！'),
        duration: 500,
      })
    // Only a number that was given is checked: a card alone is enough, and its text is sent
    // without a check here.
    if (PHONE_NUMBER && !this.checks.validateMobil(PHONE_NUMBER)) return
    this.sending.start(() => this.service.addOrEditExtendPatientInfo(this.satInfo, () => this.router.back()))
  }
}

declare module '@/screen_framework/states' {
  interface Opened {
    add_sat_extend_patient_info: { satInfo?: SatInfo }
  }
}

VumoModule()
  .group('vumo.helvaran.sat.add_sat_extend_patient_info.controller')
  .type('controller')
  .name('addSatExtendPatientInfoController')
  .params(['Router', 'VumoMessageService', 'CenterUtilService', 'MedicalRecordService'])
  .action((...services) => new addSatExtendPatientInfoController(...services))
  .build()
