import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { AboutHelvService } from './AboutHelvService'

/** A page of somebody else, as the screen that led here named it. */
export class WebUrlController extends Scope {
  readonly webUrl: string
  readonly name: string

  constructor({ webUrl, name }: AboutHelvService) {
    super()
    this.webUrl = webUrl
    this.name = name
  }
}

VumoModule()
  .group('vumo.helvaran.abouthelv.weburl.controller')
  .type('controller')
  .name('WebUrlController')
  .params(['AboutHelvService'])
  .action((service) => new WebUrlController(service))
  .build()
