/*
 * Lets the user add further symptoms to the main one before the diagnosis. The screen receives the
 * answers given so far, loads the symptoms that can accompany them, and collects the taps in
 * `chosen`. `goOn` then passes the old answers and the choice together to the result screen.
 */
import { LoadedList } from '@/common/LoadedRecord'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { type Complaint, DiseaseGuideService, type Symptom } from './DiseaseGuideService'

declare module '@/screen_framework/states' {
  interface Opened {
    /**
     * `accompanying` is left out because it is the answer that this screen collects.
     */
    auxiliarySymptomList: Omit<Complaint, 'accompanying'>
  }
}

/** What else the user feels. */
export class AuxiliarySymptomListController extends Scope {
  readonly symptoms: LoadedList<Symptom>
  /** In the order of the taps. */
  chosen: Symptom[] = []
  readonly opened

  constructor(
    private readonly router: Router,
    guide: DiseaseGuideService,
    private readonly message: VumoMessageService,
  ) {
    super()
    this.opened = router.opened('auxiliarySymptomList')
    this.symptoms = new LoadedList(
      'everybody',
      (onReply, onError) => guide.loadAccompanying(this.opened, onReply, onError),
      { empty: textsOf('triage')('noneMore', '没有要补充的症状，可以直接查看结果') },
    )
  }

  /**
   * Compared by id, so a symptom still counts as chosen when the list holds a new object for it.
   */
  isChosen = ({ id }: Symptom) => this.chosen.some((one) => one.id === id)

  toggle(symptom: Symptom) {
    // A second tap removes the symptom. Either way a new array replaces the old one, and a symptom
    // that is chosen again moves to the end.
    this.chosen = this.isChosen(symptom)
      ? this.chosen.filter(({ id }) => id !== symptom.id)
      : [...this.chosen, symptom]
  }

  goOn() {
    const { figure, main, origin } = this.opened
    // Where there is nothing to choose from, the main symptom has to do.
    if (!this.chosen.length && this.symptoms.data?.length)
      return this.message.broadcast({ content: textsOf('triage')('select_symptom', '请选择伴随症状') })
    // The screen may have been opened without the earlier answers; the result needs all three, so
    // without them it does not open.
    if (figure && main && origin)
      this.router.go('DiagnosticResult', { figure, main, origin, accompanying: this.chosen })
  }
}

VumoModule()
  .group('vumo.helvaran.auxiliarySymptomList.controller')
  .type('controller')
  .name('AuxiliarySymptomListController')
  .params(['Router', 'DiseaseGuideService', 'VumoMessageService'])
  .action((...services) => new AuxiliarySymptomListController(...services))
  .build()
