import { Sending } from '@/common/Sending'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import type { VumoMessageService } from '@/vumo_framework/VumoMessageService'

/** The field, as complaints name it. */
export const FIELD = 'name'

interface Texts {
  title: string
  label: string
  placeholder: string
  /** Said when nothing is left of the name; without it the name may be empty. */
  empty?: string
  /** Said once it is saved. */
  saved?: string
}

/** What is wrong with a name that somebody gives themselves or others; nothing for one that may be used. */
export const nameFault = (name: string) =>
  /^[\u4e00-\u9fa5A-Za-z0-9 ]*$/.test(name)
    ? ''
    : textsOf('commonText')('nameTips', '请勿输入中文、英文、数字和空格之外的内容！')

/** One name to change; `views/name_editor.vue` shows it. */
export abstract class NameEditor extends Scope {
  name: string
  readonly sending = new Sending()

  constructor(
    protected readonly router: Router,
    protected readonly message: VumoMessageService,
    readonly texts: Texts,
    protected readonly old = '',
    /** Of the name. */
    readonly most?: number,
  ) {
    super()
    this.name = old
  }

  get maySave() {
    return true
  }

  save() {
    const name = this.name.trim()
    if (!name && this.texts.empty) return this.complain(this.texts.empty)
    // Old names may hold what new ones may not.
    if (name === this.old.trim()) return this.finish()
    const fault = nameFault(name)
    if (fault) return this.complain(fault)
    this.sending.start(() => this.send(name))
  }
  /** Calls `finish` when it is saved. */
  protected abstract send(name: string): void

  protected complain(content: string) {
    this.message.broadcast({ content, field: FIELD })
  }
  protected finish() {
    this.message.broadcast({ content: this.texts.saved })
    if (this.$isShown) this.router.back()
  }
}
