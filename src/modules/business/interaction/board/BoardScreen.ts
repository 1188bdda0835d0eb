import { isSameId } from '@/common/flags'
import { PagedRows } from '@/common/PagedRows'
import { ScrollArea } from '@/common/ScrollArea'
import type { Router } from '@/screen_framework/router'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { BoardService, WORDS } from './BoardService'
import { BoardWriter } from './BoardWriter'
import type { BoardVisit, MessageBoardWord } from './message_board'

interface Opening {
  /** The list that opened the board counts what is unread, too. */
  onRead?: (unread: number) => void
}

/** All that a patient and a doctor have left each other, the newest first. */
export abstract class BoardScreen extends BoardWriter {
  readonly words: PagedRows<MessageBoardWord>
  private visit: BoardVisit | null = null
  private readonly area = new ScrollArea(this)

  constructor(
    private readonly router: Router,
    service: BoardService,
    message: VumoMessageService,
    listeners: VumoListenerRegister,
    { onRead }: Opening,
  ) {
    super(service, message)
    this.words = new PagedRows(
      'opened',
      (page, answer) =>
        service.queryChatWords(
          this.pair,
          false,
          page,
          (reply) => (reply.success ? answer.rows(reply.data) : answer.refuse(reply.message)),
          answer.fail,
        ),
      { size: WORDS },
    )
    listeners.regist({
      when: 'AFTER_ENTER',
      direction: 'back',
      action: () => {
        if (!this.visit) return
        const { unread, isChanged } = this.visit
        this.unread = unread
        onRead?.(unread)
        if (isChanged) this.words.load()
        this.visit = null
      },
    })
  }

  protected abstract readonly unreadState: 'doctorUnreadMessage' | 'patientUnreadMessage'
  abstract isOwnPage(): boolean

  protected get shown() {
    return this.words.rows
  }
  /** The first message has the number of all. */
  get unread() {
    return Number(this.words.rows[0]?.READ_NUM) || 0
  }
  private set unread(count) {
    const [first] = this.words.rows
    if (first) first.READ_NUM = count
  }
  openUnread() {
    const { pair, unread } = this
    this.visit = { pair, unread, isChanged: false, isOwn: () => this.isOwnPage() }
    this.router.go(this.unreadState, { visit: this.visit })
  }

  protected changed(word?: MessageBoardWord, isDeleted?: boolean) {
    if (isDeleted) {
      const { unread } = this
      this.words.remove(({ WORDS_ID }) => isSameId(WORDS_ID, word?.WORDS_ID))
      this.unread = unread
      return
    }
    // An answer may have been begun below a message that has been loaded anew since.
    if (word && this.words.rows.includes(word)) return
    this.words.load()
    this.area.toTop()
  }
}
