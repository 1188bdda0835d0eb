import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** A long text, whole. */
export class ViewFullTextController extends Scope {
  readonly content: string

  constructor(router: Router) {
    super()
    this.content = (router.opened('view_full_text').content ?? '').replace(/\\r\\n|\\[rn]/g, '\n')
  }
}

VumoModule()
  .group('vumo.helvaran.consultation.view_full_text.controller')
  .type('controller')
  .name('ViewFullTextController')
  .params(['Router'])
  .action((...services) => new ViewFullTextController(...services))
  .build()
