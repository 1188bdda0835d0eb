import { isSameId } from '@/common/flags'
import type { Router } from '@/screen_framework/router'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { BoardService, WORDS } from './BoardService'
import { BoardWriter } from './BoardWriter'
import type { MessageBoardWord } from './message_board'

/** One message of a board and what came of it. */
export class ThreadScreen extends BoardWriter {
  readonly opened

  constructor(
    private readonly router: Router,
    service: BoardService,
    message: VumoMessageService,
    side: 'doctor' | 'patient',
  ) {
    super(service, message)
    this.opened = router.opened(`${side}UnreadMessageDetail`)
  }

  get pair() {
    return this.opened.visit!.pair
  }

  protected get shown() {
    const { words } = this.opened
    return words ? [words] : []
  }
  protected changed(word?: MessageBoardWord, isDeleted?: boolean) {
    this.opened.visit!.isChanged = true
    if (!word) this.look()
    if (!isDeleted) return
    this.opened.onDeleted?.()
    if (this.$isShown) this.router.back()
  }

  /** Fetches the answers of now: whoever sees theirs there does not send it again. */
  private look(page = 1) {
    const { words } = this.opened
    const find = ({ data }: { data: MessageBoardWord[] | null }) => {
      const found = (data ?? []).find(({ WORDS_ID }) => isSameId(WORDS_ID, words?.WORDS_ID))
      if (found && words) words.RESET = found.RESET
      else if (data?.length === WORDS) this.look(page + 1)
    }
    this.service.queryChatWords(this.pair, false, page, find, () => {})
  }
}
