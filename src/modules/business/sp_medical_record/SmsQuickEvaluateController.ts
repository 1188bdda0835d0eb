/*
 * Exchanges a phone number and the code from a text message for the message id that opens its
 * visit without a login. Before the screen is entered it also asks for two rankings, which play no
 * part in the form. submit checks the input, has the server check the code, and on success returns
 * to sp_medical_record with the id, where MedicalRecordController finds it as quick.
 */
import { Sending } from '@/common/Sending'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { CenterUtilService } from '../center/CenterUtilService'
import { MedicalRecordService, type RankedDoctor, type RankedHospital } from './MedicalRecordService'

/** Who has the text message of a visit rates that visit without an account. */
export class SmsQuickEvaluateController extends Scope {
  phone = ''
  code = ''
  hospitals: RankedHospital[] = []
  doctors: RankedDoctor[] = []
  readonly sending = new Sending()

  constructor(
    private readonly router: Router,
    private readonly message: VumoMessageService,
    private readonly checks: CenterUtilService,
    private readonly service: MedicalRecordService,
    listeners: VumoListenerRegister,
  ) {
    super()
    listeners.regist({ when: 'BEFORE_ENTER', action: () => this.loadBest() })
  }

  private loadBest() {
    // An empty answer leaves the ranking as it was. After a refusal the callback does not run,
    // since askQuietly has dealt with it.
    this.service.loadSatHosList(3, (hospitals) => hospitals.length && (this.hospitals = hospitals))
    this.service.loadSatDocList(6, (doctors) => doctors.length && (this.doctors = doctors))
  }

  submit() {
    // The number comes first: with an invalid one the code is not even looked at.
    if (!this.checks.validateMobil(this.phone)) return
    const text = textsOf('sms_quick_evaluate')
    if (!this.code)
      return this.message.broadcast({
        content: text('incomplete', '请输入手机号和验证码！'),
        duration: 500,
        field: 'code',
      })
    // The number passed on is the one the server returned, not the one typed. Success without data
    // counts as a refusal, and the typed values stay for another try.
    this.sending.start(() =>
      this.service.quickSugCodeAuth(this.phone, this.code, ({ success, data }) => {
        // The message alone opens the visits: no other screen is any the wiser.
        if (success && data)
          this.router.returnTo('sp_medical_record', {
            messageId: data.messageId,
            phoneNumber: data.phoneNo,
          })
        else
          this.message.broadcast({
            content: text('refused', '验证失败，请重新输入验证码！'),
            field: 'code',
          })
      }),
    )
  }
}

VumoModule()
  .group('vumo.helvaran.sms_quick_evaluate.controller')
  .type('controller')
  .name('SmsQuickEvaluateController')
  .params([
    'Router',
    'VumoMessageService',
    'CenterUtilService',
    'MedicalRecordService',
    'VumoListenerRegister',
  ])
  .action((...services) => new SmsQuickEvaluateController(...services))
  .build()
