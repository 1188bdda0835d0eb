import { leaveScreen } from '@/common/navigation'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { CardType } from './AddCardForm'
import { PatientCardService } from './PatientCardService'

/** The kinds of card that a hospital knows. */
export class PatientCardTypeController extends Scope {
  types: CardType[] = []
  state: 'loading' | 'ready' | 'failed' = 'loading'

  constructor(private readonly service: PatientCardService) {
    super()
    this.load()
  }

  load() {
    this.state = 'loading'
    this.service.loadTypeList(
      this.service.scopeAdd.hospital.ID,
      (types) => Object.assign(this, { types, state: 'ready' }),
      () => (this.state = 'failed'),
    )
  }

  get chosen() {
    return this.service.scopeAdd.card.TYPE
  }
  select(type: CardType) {
    this.service.scopeAdd.setCardType(type)
    leaveScreen()
  }
}

VumoModule()
  .group('vumo.helvaran.frequent_info.patient_card_type.controller')
  .type('controller')
  .name('PatientCardTypeController')
  .params(['PatientCardService'])
  .action((...services) => new PatientCardTypeController(...services))
  .build()
