import { LoadedList } from '@/common/LoadedRecord'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { BoardService, WORDS } from './BoardService'
import { type BoardVisit, type MessageBoardWord, type UnreadEntry, unreadOf } from './message_board'

interface Thread {
  visit: BoardVisit
  words: MessageBoardWord
  onDeleted: () => void
}
declare module '@/screen_framework/states' {
  interface Opened {
    doctorUnreadMessage: { visit: BoardVisit }
    patientUnreadMessage: { visit: BoardVisit }
    doctorUnreadMessageDetail: Thread
    patientUnreadMessageDetail: Thread
  }
}

/** What somebody has not read yet on a board. */
export class UnreadScreen extends Scope {
  readonly visit?: BoardVisit
  readonly entries: LoadedList<UnreadEntry> | null = null

  constructor(
    private readonly router: Router,
    service: BoardService,
    private readonly side: 'doctor' | 'patient',
  ) {
    super()
    const { visit } = router.opened(`${side}UnreadMessage`)
    this.visit = visit
    if (!visit) return
    this.entries = new LoadedList(
      'opened',
      (onReply, onError) =>
        service.queryChatWords(
          visit.pair,
          true,
          1,
          (reply) => {
            const entries = reply.data && unreadOf(visit.pair, reply.data)
            onReply({ ...reply, data: entries })
            // Behind a full page there may be more.
            if (entries)
              visit.unread = reply.data!.length < WORDS ? 0 : Math.max(0, visit.unread - entries.length)
          },
          onError,
        ),
      { empty: textsOf('patientInfo.doctorMessageBoard')('noUnread', '暂无未读留言') },
    )
  }

  open({ word }: UnreadEntry) {
    const { visit, entries } = this
    if (!visit || !entries) return
    this.router.go(`${this.side}UnreadMessageDetail`, {
      visit,
      words: word,
      onDeleted: () => (entries.data = entries.data?.filter((entry) => entry.word !== word) ?? null),
    })
  }
}
