/*
 * Shows the notices of one tab a page at a time and handles search, moving, deleting and opening
 * them. One query brings the tab's whole list into `loaded`; later pages and search results are
 * cut from it in memory, and `shown.rows` holds the part on screen. A change goes through the
 * service and is then taken out of both lists here, so no reload is needed. The unread count lies
 * in `AppScope` and is kept in step along the way.
 */
import { Current } from '@/common/Current'
import { isCode } from '@/common/flags'
import { type PageAnswer, PagedRows } from '@/common/PagedRows'
import { ScrollArea } from '@/common/ScrollArea'
import { textsOf } from '@/common/text'
import { Scope } from '@/screen_framework/scope'
import type { AppScope } from '@/vumo_framework/AppScope'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { MessageCenterService } from './MessageCenterService'
import { NoticeLinkService } from './NoticeLinkService'
import type { NoticeMessage } from './notices'
import { NoticeTaps } from './NoticeTaps'

const PAGE = 8

/** The notices of the platform, the unread and the read ones apart. */
export class MessageCenterController extends Scope {
  /** 0: the unread ones are shown, 1: the read ones. */
  readFlag: 0 | 1 = 0
  searchText = ''
  /** The pages seen so far, or what was found. */
  readonly shown = new PagedRows<NoticeMessage>(
    'person',
    (page, answer) => {
      // Only page 1 asks the service. Later slices start at the number of rows shown, not at a
      // multiple of `PAGE`, so a removed row makes none be skipped: with 8 shown and 1 deleted,
      // the next slice runs from 7 to 15.
      if (page === 1) this.load(answer)
      else answer.rows(this.loaded.slice(this.shown.rows.length, this.shown.rows.length + PAGE))
    },
    { size: PAGE, onClear: () => (this.loaded = []) },
  )
  /** All of them. */
  private loaded: NoticeMessage[] = []
  private readonly area = new ScrollArea(this)
  private readonly taps = new NoticeTaps()
  private readonly text = textsOf('messagecenter')

  constructor(
    private readonly service: MessageCenterService,
    private readonly links: NoticeLinkService,
    private readonly appScope: AppScope,
    private readonly message: VumoMessageService,
    private readonly current: Current,
  ) {
    super()
  }

  get emptyText() {
    // The search is blamed only if there was something to search in; an empty tab keeps its own
    // text even while words are typed.
    if (this.searchText.trim() && this.loaded.length) return this.text('noFindContent', '没有找到相关内容')
    return this.readFlag === 0
      ? this.text('noUnreadMessage', '暂无未读消息')
      : this.text('noReadMessage', '暂无已读消息')
  }

  selectStatus(tab: number) {
    // The tab and the emptied search are set before the reload, since `load` and `first` read
    // these fields.
    this.readFlag = tab === 0 ? 0 : 1
    this.searchText = ''
    this.shown.loadOther()
    this.area.toTop()
  }

  searchContent() {
    // Searches `loaded`, so notices on pages not yet scrolled to are found as well, without a
    // request.
    const [rows, isLast] = this.first()
    this.shown.rows = rows
    this.shown.isFinished = isLast
    this.area.toTop()
  }

  changeStatus(notice: NoticeMessage) {
    this.moveTo(notice, isCode(notice.READ_FLAG, 0) ? 1 : 0)
  }
  delete(notice: NoticeMessage) {
    // Only an unread notice counts, so deleting a read one leaves the count as it is.
    if (isCode(notice.READ_FLAG, 0)) this.count(-1)
    this.service.deleteMessage(notice.MESSAGE_ID, notice.READ_FLAG)
    this.remove(notice)
  }
  messageClick(notice: NoticeMessage) {
    this.taps.take(() => this.open(notice))
  }
  private open(notice: NoticeMessage) {
    const isNews = isCode(notice.READ_FLAG, 0)
    if (isNews) this.moveTo(notice, 1)
    // Nothing else says where it has gone.
    if (!this.links.open(notice) && isNews)
      this.message.broadcast({ content: this.text('isRead', '已移到“已读”'), duration: 2000 })
  }

  private load(answer: PageAnswer<NoticeMessage>) {
    const { readFlag } = this
    const isSame = this.current.mark('user', 'patient')
    this.service.queryMessages(
      false,
      readFlag,
      (notices) => {
        // An answer for a tab that has been left, or for another user or patient, must replace
        // neither the list nor the count.
        if (readFlag !== this.readFlag || !isSame()) return
        this.loaded = notices
        if (readFlag === 0) this.appScope.unreadMessageCount = notices.length
        answer.rows(...this.first())
      },
      (refusal) => (refusal ? answer.refuse(refusal.message) : answer.fail()),
    )
  }

  /** The first page, or all that is searched for; and whether that is all. */
  private first(): [rows: NoticeMessage[], isLast: boolean] {
    const words = this.searchText.trim()
    // Blank words mean no search. Exactly 8 notices are all there is; with 9 a second page
    // follows.
    if (!words) return [this.loaded.slice(0, PAGE), this.loaded.length <= PAGE]
    const has = (text?: string) => !!text?.includes(words)
    const isFound = (notice: NoticeMessage) => has(notice.MESSAGE_TITLE) || has(notice.MESSAGE_DESCRIPTION)
    return [this.loaded.filter(isFound), true]
  }

  private moveTo(notice: NoticeMessage, readFlag: 0 | 1) {
    this.count(readFlag === 0 ? 1 : -1)
    this.service.updateStatus(notice.MESSAGE_ID, readFlag)
    this.remove(notice)
  }
  private remove({ MESSAGE_ID }: NoticeMessage) {
    const isOther = (notice: NoticeMessage) => notice.MESSAGE_ID !== MESSAGE_ID
    // Starts the short pause in which taps are ignored, because the next row now lies where this
    // one was.
    this.taps.move()
    this.loaded = this.loaded.filter(isOther)
    this.shown.rows = this.shown.rows.filter(isOther)
  }
  private count(change: number) {
    // A step down from 0 stays at 0, so the count never turns negative.
    this.appScope.unreadMessageCount = Math.max(0, this.appScope.unreadMessageCount + change)
  }
}

VumoModule()
  .group('vumo.helvaran.messagecenter.messageCenter.controller')
  .type('controller')
  .name('MessageCenterController')
  .params(['MessageCenterService', 'NoticeLinkService', 'AppScope', 'VumoMessageService', 'Current'])
  .action((...services) => new MessageCenterController(...services))
  .build()
