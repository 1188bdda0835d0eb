/*
 * Shows the code of the current patient's electronic health card and, where there is none, applies
 * for one. The code is loaded again on coming back to the screen and after an application, so what
 * is shown comes from the query for the card and not from the reply to the application.
 */
import { Current } from '@/common/Current'
import { LoadedRecord } from '@/common/LoadedRecord'
import { Sending } from '@/common/Sending'
import { sexText } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { PatientCardService } from '../frequent_info/PatientCardService'
import { HealthCardService } from './HealthCardService'

/** The code of the patient's electronic health card, or the application for one. */
export class ElectronicHealthCardController extends Scope {
  /** An empty text: there is no card. */
  readonly code: LoadedRecord<{ QRCODE: string }>
  readonly sending = new Sending()

  constructor(
    private readonly cards: PatientCardService,
    private readonly message: VumoMessageService,
    private readonly router: Router,
    readonly current: Current,
    service: HealthCardService,
    listeners: VumoListenerRegister,
  ) {
    super()
    // A reply without success is passed on as a successful one without a code, while a broken
    // request goes to onError. So having no card and not being able to ask stay apart.
    this.code = new LoadedRecord('person', (onReply, onError) => {
      // Without this id no request is sent; data is null and hasCard false.
      if (!current.patient.USER_VS_ID) return onReply({ success: true, data: null })
      // A refusal is how a hospital says that there is none.
      service.queryElectronicHealthCard(
        ({ success, data }) =>
          onReply({ success: true, data: { QRCODE: (success && data?.[0]?.QRCODE) || '' } }),
        onError,
      )
    })
    listeners.regist({ when: 'ENTER', direction: 'back', action: () => this.code.load() })
  }

  get hasCard() {
    return !!this.code.data?.QRCODE
  }
  get SEX() {
    return sexText(this.current.patient.SEX)
  }

  addHealthCard() {
    const { patient, hospital } = this.current
    if (!patient.USER_VS_ID) return
    const card = { userVsId: patient.USER_VS_ID, hospitalId: hospital.id, cardNo: '', cardType: 1 }
    this.sending.start(() =>
      this.cards.addCard(
        card,
        ({ success, data, message }) => {
          // Success alone does not prove that a card was made: data must be there, its flag must
          // not be the text FALSE, and the message must not be the one for no card found. A reply
          // with success true and SUCCESS_FLAG 'FALSE' is thus shown as refused.
          const isMade = success && data && data.SUCCESS_FLAG !== 'FALSE' && message !== '未查询到就诊卡。'
          if (isMade) this.code.load()
          else this.message.refused({ message })
        },
        // The hospital may have made it all the same.
        { onError: () => this.code.load() },
      ),
    )
  }
  goToChoosePatient() {
    this.router.go('custom_patient')
  }
}

VumoModule()
  .group('vumo.helvaran.electronicHealthCard.controller')
  .type('controller')
  .name('ElectronicHealthCardController')
  .params([
    'PatientCardService',
    'VumoMessageService',
    'Router',
    'Current',
    'HealthCardService',
    'VumoListenerRegister',
  ])
  .action((...services) => new ElectronicHealthCardController(...services))
  .build()
