/*
 * Lists notices in pages of 8, although the server is asked for all of them at once. The first
 * page fetches and keeps the whole list, and later pages are cut from it without a request.
 * Deleting a notice takes it out of both the kept and the shown list, which must stay in step for
 * the paging to be right.
 */
import { isCode } from '@/common/flags'
import { type PageAnswer, PagedRows } from '@/common/PagedRows'
import { ScrollArea } from '@/common/ScrollArea'
import { Scope } from '@/screen_framework/scope'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { NoticeLinkService } from '../../messagecenter/NoticeLinkService'
import type { NoticeMessage } from '../../messagecenter/notices'
import { NoticeTaps } from '../../messagecenter/NoticeTaps'
import { PatientsGroupMessageService } from '../PatientsGroupMessageService'

const PAGE = 8

/** The notices of the platform and of the patient groups, read and unread ones together. */
export class PatientsGroupMessageController extends Scope {
  readonly shown = new PagedRows<NoticeMessage>(
    'person',
    (page, answer) => {
      // Later pages start at the number of rows shown, not at a multiple of the page size, so that
      // deleting skips nothing. Of 20 notices 8 show; after one is deleted 7 show and 19 are kept,
      // and the next page starts at index 7, the first one not yet shown.
      if (page === 1) this.load(answer)
      else answer.rows(this.loaded.slice(this.shown.rows.length, this.shown.rows.length + PAGE))
    },
    { size: PAGE, onClear: () => (this.loaded = []) },
  )
  /** All of them. */
  private loaded: NoticeMessage[] = []
  private readonly taps = new NoticeTaps()

  constructor(
    private readonly service: PatientsGroupMessageService,
    private readonly links: NoticeLinkService,
    listeners: VumoListenerRegister,
  ) {
    super()
    const area = new ScrollArea(this)
    listeners.regist({ when: 'AFTER_ENTER', direction: 'back', action: () => area.toTop() })
  }

  private load(answer: PageAnswer<NoticeMessage>) {
    this.service.queryMessages(
      false,
      (notices) => {
        this.loaded = notices
        // The second argument tells that no more follow: true for 8 notices, false for 9.
        answer.rows(notices.slice(0, PAGE), notices.length <= PAGE)
      },
      answer.fail,
    )
  }

  canDelete(notice: NoticeMessage) {
    return this.service.canDelete(notice)
  }
  changeStatus(notice: NoticeMessage) {
    this.mark(notice, isCode(notice.READ_FLAG, 0) ? 1 : 0)
  }
  delete(notice: NoticeMessage) {
    this.taps.move()
    this.service.deleteMessage(notice)
    // Compared by identity, so both lists have to hold the same objects. The row goes at once,
    // without waiting for the server.
    this.loaded = this.loaded.filter((other) => other !== notice)
    this.shown.rows = this.shown.rows.filter((other) => other !== notice)
  }
  messageClick(notice: NoticeMessage) {
    this.taps.take(() => {
      // Only an unread notice is marked; opening one already read sends no change of status.
      if (isCode(notice.READ_FLAG, 0)) this.mark(notice, 1)
      this.links.open(notice)
    })
  }

  private mark(notice: NoticeMessage, readFlag: 0 | 1) {
    this.service.updateStatus(notice, readFlag)
    notice.READ_FLAG = readFlag
  }
}

VumoModule()
  .group('vumo.helvaran.patients_group.patients_group_message.controller')
  .type('controller')
  .name('PatientsGroupMessageController')
  .params(['PatientsGroupMessageService', 'NoticeLinkService', 'VumoListenerRegister'])
  .action((...services) => new PatientsGroupMessageController(...services))
  .build()
