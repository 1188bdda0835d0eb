import { isSameId } from '@/common/flags'
import { Sending } from '@/common/Sending'
import { textsOf } from '@/common/text'
import { Scope } from '@/screen_framework/scope'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { BoardService, WORDS } from './BoardService'
import {
  alike,
  type BoardPair,
  type BoardReply,
  isAnswerable,
  isOwnWord,
  type MessageBoardWord,
  nameOf,
  nameOfWriter,
  otherSide,
  ownSide,
  type Person,
  writerOf,
} from './message_board'

/** A new message, or an answer below one. */
interface Draft {
  word?: MessageBoardWord
  receiver: Person
  /** Whose answer it answers. */
  answered?: string
}

/** What somebody can do with the messages of a board. */
export abstract class BoardWriter extends Scope {
  draft: Draft | null = null
  text = ''
  isWriting = false
  readonly sending = new Sending()
  private readonly texts = textsOf('patientInfo.doctorMessageBoard')

  constructor(
    protected readonly service: BoardService,
    protected readonly message: VumoMessageService,
  ) {
    super()
  }

  abstract get pair(): BoardPair
  /** It is so on the server; without `word` the board has to be asked what it holds now. */
  protected abstract changed(word?: MessageBoardWord, isDeleted?: boolean): void
  /** The messages that the page shows. */
  protected abstract get shown(): MessageBoardWord[]

  isOwn(word: MessageBoardWord) {
    return isOwnWord(this.pair, word)
  }
  isAnswerable(word: MessageBoardWord) {
    return isAnswerable(this.pair, word)
  }
  writerOf(word: MessageBoardWord) {
    return nameOfWriter(this.pair, word)
  }
  senderOf({ SEND_ID, SEND_NAME }: BoardReply) {
    return nameOf(this.pair, SEND_ID, SEND_NAME)
  }
  receiverOf({ RECEIVE_ID, RECEIVE_NAME }: BoardReply) {
    return nameOf(this.pair, RECEIVE_ID, RECEIVE_NAME)
  }

  /** What the field says. */
  get hint() {
    if (this.draft?.word) return this.texts('reply', '回复') + (this.draft.answered ?? '')
    return `${this.texts('give', '给')}${otherSide(this.pair).name}${this.texts('leaveMessage', '留言')}`
  }

  write() {
    this.open({ receiver: otherSide(this.pair) })
  }
  answer(word: MessageBoardWord) {
    this.open({ word, receiver: writerOf(this.pair, word) })
  }
  /** One's own answer can be deleted, everybody else's answered. */
  openReply(word: MessageBoardWord, reply: BoardReply) {
    const { SEND_ID, SEND_NAME = '' } = reply
    if (!isSameId(SEND_ID, ownSide(this.pair).id)) {
      const receiver = { id: String(SEND_ID ?? ''), name: SEND_NAME }
      return this.open({ word, receiver, answered: this.senderOf(reply) })
    }
    this.message.actionsheet({
      buttons: [{ text: this.texts('deleteIs', '删除') }],
      cancelButton: true,
      onClick: (index) => index === 0 && this.deleteReply(word, reply),
    })
  }
  private open(draft: Draft) {
    const { word, receiver } = this.draft ?? {}
    // What was begun for somebody else is not for this one.
    const isSame = isSameId(word?.WORDS_ID, draft.word?.WORDS_ID) && receiver?.id === draft.receiver.id
    if (!isSame) this.text = ''
    this.draft = draft
    this.isWriting = true
  }

  edit(words: string) {
    this.text = words
  }
  /** What was begun is still there when it is opened again. */
  close() {
    this.isWriting = false
  }
  private finish() {
    this.text = ''
    this.close()
  }

  send() {
    const { draft, pair } = this
    const text = this.text.trim()
    if (!text || !draft) return
    const { word, receiver } = draft
    const done = (changed?: MessageBoardWord) => {
      this.finish()
      this.changed(changed)
    }
    const countAlike = (words: MessageBoardWord[]) => alike(pair, words, text, word).length
    const before = countAlike(this.shown.slice(0, WORDS))
    // When only the answer was lost, it stands on the board: it must not be sent once more.
    const find = ({ data }: { data: MessageBoardWord[] | null }) => {
      const isThere = countAlike(data ?? []) > before
      if (isThere && this.draft === draft && this.text.trim() === text) this.finish()
    }
    const look = () => {
      this.changed()
      this.service.queryChatWords(pair, false, 1, find, () => {})
    }
    const show = (replies: MessageBoardWord['RESET']) => {
      if (replies) word!.RESET = replies
      done(replies ? word : undefined)
    }
    this.sending.start(() => {
      if (word) this.service.postResetWord(pair, word.WORDS_ID, text, receiver, show, look)
      else this.service.postRootWord(pair, text, () => done(), look)
    })
  }

  delete(word: MessageBoardWord) {
    this.message.confirm({
      title: this.texts('deleteTitle', '删除留言'),
      about: word.WORDS_TEXT,
      content: this.texts('deleteMessage', '确认要删除该条留言吗？'),
      okText: this.texts('deleteIs', '删除'),
      isLoss: true,
      onSelect: (isOk) =>
        isOk &&
        this.sending.start(() => this.service.deleteRootWord(word.WORDS_ID, () => this.changed(word, true))),
    })
  }
  private deleteReply(word: MessageBoardWord, { RESET_ID }: BoardReply) {
    this.sending.start(() =>
      this.service.deleteResetWord(RESET_ID, () => {
        word.RESET = word.RESET?.filter((one) => !isSameId(one.RESET_ID, RESET_ID))
        this.changed(word)
      }),
    )
  }
}
