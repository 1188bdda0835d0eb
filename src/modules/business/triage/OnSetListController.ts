/*
 * Asks how the main symptom began. The possible origins are loaded for the figure and symptom that
 * the screen was opened with, and a selection goes on to the accompanying symptoms with all three
 * answers.
 */
import { LoadedList } from '@/common/LoadedRecord'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { type Complaint, DiseaseGuideService, type Symptom } from './DiseaseGuideService'

declare module '@/screen_framework/states' {
  interface Opened {
    onSetList: Pick<Complaint, 'figure' | 'main'>
  }
}

/** How the symptom began. */
export class OnSetListController extends Scope {
  readonly origins: LoadedList<Symptom>
  readonly opened

  constructor(
    private readonly router: Router,
    guide: DiseaseGuideService,
  ) {
    super()
    // The loader below reads this record, so it is set first.
    this.opened = router.opened('onSetList')
    this.origins = new LoadedList('everybody', (onReply, onError) =>
      guide.loadOnSetData(this.opened, onReply, onError),
    )
  }

  select(origin: Symptom) {
    const { figure, main } = this.opened
    // Without a figure and a main symptom the next question has no basis, and the user stays here.
    if (figure && main) this.router.go('auxiliarySymptomList', { figure, main, origin })
  }
}

VumoModule()
  .group('vumo.helvaran.onSetList.controller')
  .type('controller')
  .name('OnSetListController')
  .params(['Router', 'DiseaseGuideService'])
  .action((...services) => new OnSetListController(...services))
  .build()
