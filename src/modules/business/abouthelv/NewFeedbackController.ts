import { LoadedList } from '@/common/LoadedRecord'
import { ScrollArea } from '@/common/ScrollArea'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { AboutHelvService, type Suggestion } from './AboutHelvService'

/** What the user has written to the makers of the app, and what has become of it. */
export class NewFeedbackController extends Scope {
  readonly suggestData: LoadedList<Suggestion>
  isPulled = false
  private readonly area = new ScrollArea(this)

  constructor(
    private readonly service: AboutHelvService,
    private readonly router: Router,
    listeners: VumoListenerRegister,
  ) {
    super()
    this.suggestData = new LoadedList('account', (onReply, onError) =>
      service.querySuggest((reply) => {
        onReply(reply)
        // The newest stands last; who pulls reads on from where they are.
        if (!this.isPulled) this.area.toBottom(true)
        this.isPulled = false
      }, onError),
    )
    // The hours that the form names.
    service.getNetParams(() => {})
    listeners.regist({
      focus: 'abouthelv_feedback',
      when: 'BEFORE_ENTER',
      direction: 'back',
      action: () => this.suggestData.load(),
    })
  }

  statusOf(suggestion: Suggestion) {
    return this.service.statusText(suggestion)
  }
  ask() {
    this.router.go('abouthelv_newFeedback')
  }
}

VumoModule()
  .group('vumo.helvaran.abouthelv.newFeedback.controller')
  .type('controller')
  .name('NewFeedbackController')
  .params(['AboutHelvService', 'Router', 'VumoListenerRegister'])
  .action((...services) => new NewFeedbackController(...services))
  .build()
