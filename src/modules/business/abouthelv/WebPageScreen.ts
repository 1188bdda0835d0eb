import { textsOf } from '@/common/text'
import { Scope } from '@/screen_framework/scope'

export interface WebPage {
  webUrl?: string
  /** Its title. */
  name?: string
}

/** A page of somebody else, as the screen that led here named it. */
export class WebPageScreen extends Scope {
  readonly webUrl: string
  readonly name: string

  constructor({ webUrl = '', name = textsOf('abouthelv_help')('title', '帮助') }: WebPage) {
    super()
    this.webUrl = webUrl
    this.name = name
  }
}
