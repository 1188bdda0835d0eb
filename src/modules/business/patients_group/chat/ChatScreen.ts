import { serverNow } from '@/common/server_clock'
import { markRaw } from 'vue'
import { leaveScreen, onBack } from '@/common/navigation'
import { isWebAddress, toWebAddress } from '@/common/outside'
import { pickFiles, shrink } from '@/common/picture_files'
import { whenShownAgain } from '@/common/shown_again'
import { textsOf } from '@/common/text'
import { injector } from '@/screen_framework/injector'
import { plugins, type PictureOptions } from '@/screen_framework/plugins'
import { Scope } from '@/screen_framework/scope'
import type { Code } from '@/common/records'
import { ownTextOf, type IMMessage, type IMMessageType } from '../im/records'
import type { Profile } from '../people/PersonalSettingService'
import { ChatRows, type ChatRow } from './ChatRows'
import type { ChatService, Peer } from './ChatService'
import { Composer } from './Composer'
import { Voices } from './Voices'

const text = (key: string, chinese: string) => textsOf('patientsGroup')(key, chinese)
const LONGEST_TEXT = 1000
/** Other apps send more than this one can show. */
const BUBBLES: IMMessageType[] = ['text', 'image', 'audio', 'custom']
const TAKE_BACK_TIME = 120_000
const TRY_AGAIN = 5000
const [PICTURE_WIDTH, PICTURE_HEIGHT] = [900, 1200]

/** Who wrote a message. */
export interface Sender {
  name?: string
  photo?: string | null
  sex?: Code
  isDoctor?: boolean
}
/** The part of the page that shows the messages. */
interface MessageArea {
  toEnd(): void
}

/** A talk with somebody: its messages, and what is written to them. */
export abstract class ChatScreen extends Scope {
  readonly rows = new ChatRows()
  readonly composer: Composer
  readonly voices: Voices
  history: 'loading' | 'failed' | 'ready' = 'loading'
  /** Nothing is older than the first row. */
  noMoreMessage = false
  isAtEnd = true
  /** Something has come that is not in sight yet. */
  hasNewBelow = false
  /** What came last, for those who have it read out. */
  heard = ''
  /** The user's own, as the others see it. */
  profile: Profile = {}
  /** The picture that is looked at. */
  bigImageMessage: ChatRow | null = null

  private area: MessageArea | null = null
  private stopWaiting = () => {}
  private retry?: ReturnType<typeof setTimeout>
  private isIn = false
  /** The service knows that the chat is on the screen. */
  private isPresent = false
  /** The oldest message of the history so far. */
  private oldest?: IMMessage
  /** While newer messages may be missing: the time of the last one before them. */
  private heardUntil?: number

  constructor(
    protected readonly chat: ChatService,
    readonly peer: Peer,
  ) {
    super()
    this.composer = this.newComposer()
    this.composer.onWrite = () => this.keepDraft()
    this.voices = new Voices(chat, peer, (message) => this.addOwn(message))
    chat.listeners.regist({ when: 'BEFORE_ENTER', direction: 'both', action: () => this.enter() })
    chat.listeners.regist({ when: 'LEAVE', action: () => this.leave() })
    this.$onDestroy(() => this.leave())
    this.$onDestroy(whenShownAgain(() => this.$isShown && chat.messaging.takeBack()))
    onBack(() => this.back())
    chat.broadcasts.doRegister(this, 'receiveMsg', (message) => this.receive(message))
    chat.broadcasts.doRegister(this, 'receiveSyncedMsgs', (messages) => this.receiveSynced(messages))
    chat.broadcasts.doRegister(this, 'messagingBack', () => {
      // The service has forgotten what is on the screen.
      this.isPresent = false
      this.seen()
      if (!this.isLoaded) return this.doRefresh()
      const received = this.rows.talkData.filter(({ flow }) => flow === 1)
      this.heardUntil ??= received[received.length - 1]?.time ?? this.oldest?.time ?? 0
      this.catchUp()
    })
    chat.broadcasts.doRegister(this, 'messageTaken', ({ id, message }) => void this.rows.replace(id, message))
    chat.broadcasts.doRegister(this, 'sendMsgDone', (message) => this.takeResult(message))
    chat.broadcasts.doRegister(this, 'revokeMsg', (message) => {
      if (this.rows.find(message.id)) this.turnIntoTip(message.id, this.takenBack(message))
    })
  }

  // What the two kinds of chats do differently

  protected newComposer() {
    return new Composer(this.chat.emoji)
  }
  /** Who wrote a message of somebody else. */
  abstract senderOf(row: ChatRow): Sender
  abstract goPersonalDetails(row: ChatRow): void
  goPersonalSetting() {
    injector.get('Router').go('personal_setting')
  }
  /** What stands in the place of a message that somebody else has taken back. */
  protected abstract takenBack(message: IMMessage): string
  /** What goes along with a text. */
  protected get addition(): Partial<IMMessage> {
    return {}
  }
  /** What a group's event was. */
  protected noticeText(_row: IMMessage) {
    return ''
  }
  /** Whether the other person has read an own message: "已读" or "未读". */
  readMsg(_row: ChatRow) {
    return ''
  }
  /** The chat is on show, and its account known. */
  protected started() {}
  protected received(_message: IMMessage) {}
  /** Messages have come, new or old ones. */
  protected came(_messages: IMMessage[]) {}
  /** What has been read is in front of the user. */
  protected tellRead() {}
  protected left() {}

  // Coming and going

  private enter() {
    this.profile = this.chat.profiles.stored
    this.composer.resume(this.chat.drafts.of(this.peer.id) ?? { text: '' })
    this.stopWaiting()
    this.stopWaiting = this.chat.whenLoggedIn(() => {
      this.isIn = true
      if (this.isLoaded) this.seen()
      this.catchUp()
      if (this.history === 'failed' || !this.isLoaded) this.load()
      this.started()
    })
  }
  private keepDraft() {
    this.chat.drafts.keep(this.peer.id, this.composer.draft)
  }
  private leave() {
    this.stopWaiting()
    clearTimeout(this.retry)
    this.voices.leave()
    if (!this.isIn) return
    this.isIn = false
    if (this.isPresent) this.tellPresence(false)
    this.left()
  }
  /** Messages that could not be loaded stay unread. */
  private seen() {
    if (!this.isIn || this.isPresent || !this.peer.id) return
    this.tellPresence(true)
    this.chat.setRead(this.peer.id)
  }
  private tellPresence(isIn: boolean) {
    this.isPresent = isIn
    const { scene: sessionType, id: sessionId } = this.peer
    this.chat.dispatch.setChattingAccount({ isIn, pageType: 'CHAT', sessionType, sessionId })
  }
  back() {
    leaveScreen()
  }

  // The messages

  bindArea(area: MessageArea | null) {
    this.area = area && markRaw(area)
  }
  /** Asks for older messages, when one comes near the first of them or asks again. */
  doRefresh() {
    if (this.history !== 'loading' && !this.noMoreMessage) this.load()
  }
  /** The newest messages are there, or there are none. */
  private get isLoaded() {
    return !!this.oldest || this.noMoreMessage
  }
  private load() {
    this.history = 'loading'
    this.chat.getMessageList(this.peer, this.oldest, (page) => {
      this.history = page ? 'ready' : 'failed'
      if (page) return this.takePage(page)
      // Without a line one still sees what has not been sent.
      if (!this.rows.last) this.rows.merge(this.unsentSince(0))
      if (this.isIn) this.retry = setTimeout(() => this.doRefresh(), TRY_AGAIN)
    })
  }
  private takePage(page: IMMessage[]) {
    const before = this.oldest
    this.oldest = page[page.length - 1] ?? before
    this.noMoreMessage = !page.length || this.oldest?.id === before?.id
    const added = this.take(page, this.noMoreMessage ? 0 : (this.oldest?.time ?? 0))
    this.came(page)
    this.seen()
    this.tellRead()
    // All of it has come by other ways.
    if (!added.length && !this.noMoreMessage) this.load()
  }
  /** Takes messages in, and what has not been sent since then. */
  private take(messages: IMMessage[], unsentSince = Infinity) {
    // It may stand here as one that failed.
    for (const message of messages)
      if (this.chat.outbox.arrived(message)) this.rows.replace(message.id, message)
    return this.rows.merge([...messages, ...this.unsentSince(unsentSince)])
  }

  private unsentSince(since: number) {
    return this.chat.outbox.of(this.chat.me, this.peer.id).filter(({ time = 0 }) => time >= since)
  }

  private receive(message: IMMessage) {
    if (message.sessionId !== this.peer.id || this.rows.find(message.id)) return
    const isVoice = message.type === 'audio' && message.flow === 1
    this.rows.add(isVoice ? { ...message, voiceUnreadState: 1 } : message)
    this.hasNewBelow = !this.isAtEnd
    this.heard = this.lineOf(message) || (message.content ?? '')
    this.came([message])
    this.received(message)
    this.tellRead()
  }
  /** Asks for what another device has had meanwhile. Some of it may have come by other ways. */
  private catchUp(before?: IMMessage) {
    const { heardUntil } = this
    if (heardUntil === undefined) return
    this.chat.getMessageList(this.peer, before, (page) => {
      if (!page) {
        if (this.isIn) this.retry = setTimeout(() => this.catchUp(before), TRY_AGAIN)
        return
      }
      this.receiveSynced(page)
      const last = page[page.length - 1]
      if (last && last.id !== before?.id && (last.time ?? 0) > heardUntil) this.catchUp(last)
      else this.heardUntil = undefined
    })
  }
  /** The line stands again. What is older than the history so far will come with it. */
  private receiveSynced(messages: IMMessage[]) {
    const own = messages.filter(({ sessionId }) => sessionId === this.peer.id)
    if (!own.length) return
    if (!this.isLoaded) return this.doRefresh()
    const { last } = this.rows
    const since = this.noMoreMessage ? 0 : (this.oldest?.time ?? 0)
    const added = this.take(own.filter(({ time = 0 }) => time >= since))
    if (!added.length) return
    if (this.rows.last !== last) this.hasNewBelow = !this.isAtEnd
    this.came(added)
    added.forEach((message) => this.received(message))
    this.tellRead()
  }
  /** One's own messages are always in sight. */
  protected addOwn(message: IMMessage) {
    this.rows.add(message)
    this.toEnd()
  }
  toEnd() {
    this.area?.toEnd()
  }
  /** Whether the last message is in sight. */
  see(isAtEnd: boolean) {
    this.isAtEnd = isAtEnd
    if (isAtEnd) this.hasNewBelow = false
  }
  private takeResult(message: IMMessage) {
    if (!this.rows.replace(message.preId, message)) this.rows.replace(message.id, message)
  }
  private turnIntoTip(id: string | undefined, content: string) {
    const { scene, sessionId, time, from, flow } = this.rows.find(id) ?? {}
    this.rows.replace(id, { type: 'tip', id, content, scene, sessionId, time, from, flow })
  }

  /** The time above a row, where one belongs. */
  showTime(index: number) {
    const row = this.rows.talkData[index]
    const before = this.rows.talkData[index - 1]
    const { utils } = this.chat
    const isShown = !before || utils.getShowTimeFlag(before.time ?? 0, row?.time ?? 0)
    return isShown ? utils.formatCurDate(row?.time) : ''
  }
  isOwn({ flow }: IMMessage) {
    return flow === 0
  }
  isFailed({ errorCode, status }: IMMessage) {
    return !!errorCode || status === 'fail'
  }
  /** What stands between the messages; empty for what somebody says. */
  lineOf(row: IMMessage) {
    const { type, content = '', remark } = row
    if (type === 'notification') return this.noticeText(row)
    if (type === 'tip') return ownTextOf(row) || content
    if (type === 'audio' && !this.canPlay) return remark ?? text('noVoices', '语音消息请在手机应用中收听')
    const isEmpty = (type === 'text' && !content) || (type === 'image' && !this.pictureOf(row))
    if (isEmpty || !BUBBLES.includes(type)) return text('notShown', '暂不支持查看此类消息')
    return ''
  }
  get canPlay() {
    return this.chat.utils.isDeviceAvailable()
  }
  get emojiData() {
    return this.chat.emoji.emojiData
  }
  TrustInputContent({ content }: IMMessage) {
    return this.chat.emoji.formatChineseSignToEmojiImage(content)
  }
  /** Where a text leads that is nothing but a link; browsers open no address with blanks. */
  private addressOf(text = '') {
    const address = this.chat.utils.urlValid(text) && !/\s/.test(text) && toWebAddress(text)
    return isWebAddress(address) ? address : ''
  }
  isLink({ content }: IMMessage) {
    return !!this.addressOf(content)
  }
  openUrl(link?: string) {
    const address = this.addressOf(link)
    if (!address) return
    const { device, pubplugin, inAppBrowser } = plugins()
    if (device?.platform === 'iOS' && pubplugin?.openOutBrowser) pubplugin.openOutBrowser([address])
    else if (device && inAppBrowser) inAppBrowser.open(address)
    else injector.get('Router').go('patient_group_web', { webUrl: address })
  }

  // What can be done with a message

  longPressEvent(row: ChatRow) {
    if (row.status === 'sending' || this.lineOf(row)) return
    const isUnsent = this.isOwn(row) && this.isFailed(row)
    const actions = [
      row.type === 'text' && { text: text('copy', '复制'), action: () => this.copyMessage(row) },
      isUnsent && { text: text('sendAgain', '重新发送'), action: () => this.reSend(row) },
      this.isOwn(row) && !isUnsent && { text: text('revoke', '撤回'), action: () => this.revokeMessage(row) },
      // In a browser the service would bring back what has arrived.
      (isUnsent || this.canPlay) && { text: text('delete', '删除'), action: () => this.deleteMessage(row) },
    ].filter((one) => !!one)
    if (!actions.length) return
    this.chat.message.actionsheet({
      buttons: actions,
      cancelButton: true,
      onClick: (index) => actions[index]?.action(),
    })
  }
  copyMessage({ content = '' }: IMMessage) {
    const tell = (content: string) => () => this.chat.message.broadcast({ content })
    const refuse = tell(text('clickCopyError', '您的设备暂不支持消息复制功能'))
    const done = tell(text('copied', '已复制'))
    const { clipboardPlugin } = plugins()
    if (clipboardPlugin) clipboardPlugin.copy(done, refuse, content)
    else if (navigator.clipboard) navigator.clipboard.writeText(content).then(done, refuse)
    else refuse()
  }
  deleteMessage(row: ChatRow) {
    this.chat.dispatch.deleteChattingHistory(row)
    this.chat.outbox.forget(row.id)
    this.rows.remove(row)
  }
  revokeMessage(row: ChatRow) {
    if (this.voices.playMsgId === row.id) this.voices.stopPlaying()
    const { dispatch, sessions, message } = this.chat
    const { scene = 0, sessionId = this.peer.id, time = serverNow() } = row
    const content = text('revoked', '您撤回了一条消息')
    dispatch.revokeMessage(
      { ...row },
      () => {
        this.turnIntoTip(row.id, content)
        sessions.setLastMessage(sessionId, { ...row, type: 'text', content, attach: undefined })
        dispatch.saveTipMessageToLocal(scene, sessionId, content, time)
      },
      () => {
        const isTooLate = serverNow() - time > TAKE_BACK_TIME
        message.message({
          content: isTooLate
            ? text('revokeTooLate', '发送时间超过2分钟的消息，不能被撤回。')
            : textsOf('commonText')('networkErrorMsg', '网络异常，请稍后重试！'),
        })
      },
    )
  }

  // Sending

  protected send(message: IMMessage) {
    const { me, outbox } = this.chat
    const { scene, id } = this.peer
    outbox.send({ ...message, scene, from: me, to: id, sessionId: id }, (own) => this.addOwn(own))
  }
  reSend({ key: _key, ...message }: ChatRow) {
    this.chat.outbox.send(message, (own) => this.rows.replace(message.id, own))
  }
  sendImMsg(given?: string) {
    const content = (given ?? this.composer.foo).trim()
    if (!content) return
    if (content.length > LONGEST_TEXT)
      return this.chat.message.broadcast({ content: text('tooLong', '输入字符已超上限！') })
    const message = { ...this.addition, type: 'text', content, pushContent: content } as IMMessage
    if (given === undefined) this.composer.clear()
    this.send(message)
  }
  private sendPicture(filePath: string) {
    this.composer.panel = null
    this.send({ type: 'image', filePath, attach: { filePath } })
  }

  /** In a browser the one chooser offers the album and the camera. */
  get hasCamera() {
    return !!plugins().cameraPlugin
  }
  choosePicture() {
    const isIOS = plugins().device?.platform === 'iOS'
    this.getPicture({
      quality: 50,
      targetWidth: PICTURE_WIDTH,
      targetHeight: PICTURE_WIDTH,
      ...(isIOS ? { sourceType: 'library' } : { sourceType: 'savedAlbum', encodingType: 'jpeg' }),
    })
  }
  goToCamera() {
    this.getPicture({
      quality: 40,
      targetWidth: PICTURE_WIDTH,
      targetHeight: PICTURE_HEIGHT,
      sourceType: 'camera',
      encodingType: 'jpeg',
      correctOrientation: true,
    })
  }
  private getPicture(options: PictureOptions) {
    if (!this.hasCamera) return pickFiles(false, 'image/*', ([file]) => void this.readPicture(file))
    const take = (path: string) => this.sendPicture(path.replace('file://', '').trim())
    const settings = { allowEdit: false, saveToPhotoAlbum: false, ...options }
    this.chat.camera.getPicture(take, () => {}, settings)
  }
  private async readPicture(file?: File) {
    if (!this.chat.utils.validSelectFile(file)) return
    try {
      this.sendPicture(await shrink(file!, PICTURE_WIDTH, PICTURE_HEIGHT))
    } catch {
      this.chat.utils.validSelectFile()
    }
  }

  // Looking at pictures, listening to voices

  pictureOf({ type, attach, filePath }: IMMessage, isLarge = false) {
    if (type !== 'image') return ''
    const { thumbPath, filePath: path, url } = attach ?? {}
    return (isLarge ? url || path || thumbPath : thumbPath || path || url) || filePath || ''
  }
  showBigPic(row: ChatRow) {
    this.bigImageMessage = row
  }
  hideImgShow() {
    this.bigImageMessage = null
  }
  showTipPanel() {
    const row = this.bigImageMessage
    if (!row || !this.canPlay) return
    const tell = (content: string) => () => this.chat.message.broadcast({ content })
    this.chat.message.actionsheet({
      buttons: [{ text: text('savePhotosToLocal', '保存图片') }],
      cancelButton: true,
      onClick: (index) =>
        index === 0 &&
        this.chat.dispatch.downloadAttachment(
          row,
          tell(text('savePhotoSuccess', '保存成功')),
          tell(text('savePhotoFailed', '保存失败，请重试！')),
        ),
    })
  }
  playAudio({ key: _key, ...message }: ChatRow) {
    this.rows.replace(message.id, { ...message, voiceUnreadState: 0, status: 'read' })
    this.voices.playAudio(message)
  }
}
