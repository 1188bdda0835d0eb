/*
 * Loads the card types of the hospital in the add-card form and writes the picked one back into
 * that form. The form comes as an option of the route and is shared with the screen that opened
 * it, so the choice needs no return value: it is set on the form, then the screen is left.
 */
import { leaveScreen } from '@/common/navigation'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { AddCardForm, type CardType } from './AddCardForm'
import { PatientCardService } from './PatientCardService'

/** The kinds of card that a hospital knows. */
export class PatientCardTypeController extends Scope {
  types: CardType[] = []
  state: 'loading' | 'ready' | 'failed' = 'loading'

  private readonly form: AddCardForm

  constructor(
    private readonly service: PatientCardService,
    router: Router,
  ) {
    super()
    // Opened without a form, the screen works on a blank one, so load and select need no null
    // checks.
    this.form = router.opened('patient_card_type').form ?? new AddCardForm(null)
    this.load()
  }

  load() {
    this.state = 'loading'
    this.service.loadTypeList(
      this.form.hospital.ID,
      (types) => Object.assign(this, { types, state: 'ready' }),
      () => (this.state = 'failed'),
    )
  }

  get chosen() {
    return this.form.card.TYPE
  }
  select(type: CardType) {
    this.form.setCardType(type)
    leaveScreen()
  }
}

VumoModule()
  .group('vumo.helvaran.frequent_info.patient_card_type.controller')
  .type('controller')
  .name('PatientCardTypeController')
  .params(['PatientCardService', 'Router'])
  .action((...services) => new PatientCardTypeController(...services))
  .build()
