import type { Router } from '@/screen_framework/router'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { BoardService } from './BoardService'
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

  protected changed(_word?: MessageBoardWord, isDeleted?: boolean) {
    this.opened.visit!.isChanged = true
    if (!isDeleted) return
    this.opened.onDeleted?.()
    if (this.$isShown) this.router.back()
  }
}
