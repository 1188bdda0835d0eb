/*
 * Lists the body parts with their symptoms and keeps track of which part is open. The opener may
 * name a part to start with and is told of each change through `onPart`. Choosing a symptom leads
 * on to the question of how it began.
 */
import { LoadedList } from '@/common/LoadedRecord'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { Figure } from './BODY_POSITION'
import { DiseaseGuideService, type Symptom, type TriageBodyPart } from './DiseaseGuideService'

declare module '@/screen_framework/states' {
  interface Opened {
    bodySymptomList: {
      figure: Figure
      /** What was touched. */
      title?: string
      /** The part that is open at first. */
      part?: string
      onPart?: (part: string) => void
    }
  }
}

/** The parts of the body and the symptoms of the open one. */
export class BodySymptomListController extends Scope {
  readonly parts: LoadedList<TriageBodyPart>
  readonly opened
  /**
   * Kept by name, not by position, since it is set before the list has loaded.
   */
  private part?: string

  constructor(
    private readonly router: Router,
    guide: DiseaseGuideService,
  ) {
    super()
    this.opened = router.opened('bodySymptomList')
    this.part = this.opened.part
    this.parts = new LoadedList('everybody', (onReply, onError) =>
      guide.loadAllPartData(this.opened.figure, onReply, onError),
    )
  }

  get partIndex() {
    const index = (this.parts.data ?? []).findIndex(({ bodyName }) => bodyName === this.part)
    // An unknown or missing name gives -1, which becomes 0: the first part is open, also while the
    // list is still empty.
    return Math.max(0, index)
  }
  set partIndex(index) {
    // Needs a loaded list and an index within it.
    this.part = this.parts.data![index].bodyName
    // The picture screen stores this name and passes it back as `part` the next time, so the list
    // reopens where it was left.
    this.opened.onPart?.(this.part)
  }

  selectMain(main: Symptom) {
    this.router.go('onSetList', { figure: this.opened.figure ?? 'man', main })
  }
  goPicture() {
    this.router.go('triageMain')
  }
}

VumoModule()
  .group('vumo.helvaran.bodySymptomList.controller')
  .type('controller')
  .name('BodySymptomListController')
  .params(['Router', 'DiseaseGuideService'])
  .action((...services) => new BodySymptomListController(...services))
  .build()
