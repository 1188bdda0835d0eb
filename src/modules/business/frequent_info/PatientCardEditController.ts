/*
 * Changes the number of one visit card or deletes the card, and closes the screen after success.
 * Card and patient are taken from the opened record once, on construction, so both requests
 * concern the same patient even if the current one changes meanwhile. The requests and the
 * question before deleting are left to the card service.
 */
import { Sending } from '@/common/Sending'
import { leaveScreen } from '@/common/navigation'
import type { CustomPatient } from '@/common/records'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { PatientCardService } from './PatientCardService'
import { type CardRow, checkOf } from './visit_cards'

/** Corrects the number of a visit card, or deletes the card. */
export class PatientCardEditController extends Scope {
  /**
   * May be missing; the number then starts empty, and neither save() nor remove() sends anything.
   */
  readonly card?: CardRow
  private readonly patient: CustomPatient
  newCardNo = ''
  readonly sending = new Sending()

  constructor(
    router: Router,
    private readonly message: VumoMessageService,
    i18n: VumoI18nService,
    private readonly service: PatientCardService,
  ) {
    super()
    const { card, patient = {} } = router.opened('patient_card_edit')
    this.card = card
    this.patient = patient
    this.newCardNo = this.card?.CARD_NO ?? ''
    // Only a card that was turned down brings up the request to correct its number.
    if (this.card && checkOf(this.card) === 'failed')
      message.broadcast({ content: i18n.get('patient_card_edit.editTips', '请修改您的就诊卡号') })
  }

  /** The hospital is checking the number as it is. */
  get isPending() {
    return !!this.card && checkOf(this.card) === 'pending'
  }

  save() {
    // The check ignores surrounding spaces and the number is sent trimmed: " 12 " passes and goes
    // out as "12", while spaces alone are refused.
    const complaint = this.service.validateCardNum(this.newCardNo)
    if (complaint) return this.message.broadcast({ content: complaint })
    const { card, patient } = this
    if (!card) return
    this.sending.start(() =>
      this.service.updateCard(patient, card, this.newCardNo.trim(), ({ success, message }) => {
        this.message.outcome({ success, message })
        if (success) this.leave()
      }),
    )
  }

  remove() {
    if (this.card) this.service.askToDelete(this.patient, this.card, () => this.leave())
  }

  private leave() {
    // The reply may come after the user has gone elsewhere; leaving then would close the wrong
    // screen.
    if (this.$isShown) leaveScreen()
  }
}

// The services are handed over in the order of this list, which is that of the constructor.
VumoModule()
  .group('vumo.helvaran.frequent_info.patient_card_edit.controller')
  .type('controller')
  .name('PatientCardEditController')
  .params(['Router', 'VumoMessageService', 'VumoI18nService', 'PatientCardService'])
  .action((...services) => new PatientCardEditController(...services))
  .build()
