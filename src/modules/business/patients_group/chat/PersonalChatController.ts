import { inChina } from '@/common/dates'
import { isCode, isSameId } from '@/common/flags'
import { serverNow } from '@/common/server_clock'
import type { Code } from '@/common/records'
import { RECEIPTS } from '@/common/person'
import { leaveScreen } from '@/common/navigation'
import { whenShownAgain } from '@/common/shown_again'
import { Sending } from '@/common/Sending'
import { parsed, textsOf } from '@/common/text'
import type { ConsultOrder } from '@/modules/business/consultation/consult_order'
import { openToConsult } from '@/modules/business/consultation/consult_doctor'
import { ConsultOrderDetailService } from '@/modules/business/consultation/ConsultOrderDetailService'
import { getNextRouterByOrderState, ORDER } from '@/modules/business/consultation/order_states'
import { injector } from '@/screen_framework/injector'
import type { Router } from '@/screen_framework/router'
import { bridge, hasHost } from '@/vumo_framework/bridge'
import { VumoModule } from '@/vumo_framework/VumoModule'
import {
  CARD,
  customTag,
  roleOf,
  TIP_TAG,
  userIdOf,
  type IMCustomAttach,
  type IMMessage,
  type IMSession,
} from '../im/records'
import { MyDoctorDetailsService } from '../doctors/MyDoctorDetailsService'
import { PersonalChatService } from '../PersonalChatService'
import type { ChatRow } from './ChatRows'
import { ChatScreen, type Sender } from './ChatScreen'
import { ChatService } from './ChatService'
import { Consultation } from './Consultation'

const REMINDER = '患者正在等您的回答，请您尽快回复'
const HOUR = 3600_000
const isEnd = ({ type, remoteExtension }: IMMessage) =>
  type === 'tip' && remoteExtension?.type === TIP_TAG.CONSULTATION_ENDED

const LONGEST_TALK = 7 * 24 * HOUR
/** Another patient's consultation may be the one that the doctor has ended: another device has finished it by now. */
const mayBeOthers = ({ scUserVsId }: ConsultOrder, talks: ConsultOrder[], { time = 0 }: IMMessage) =>
  talks.some(
    (other) =>
      isCode(other.orderState, ORDER.ENDED, ORDER.FINISHED) &&
      !isSameId(other.scUserVsId, scUserVsId) &&
      inChina(other.orderCreateTime).valueOf() > time - LONGEST_TALK,
  )

/** Whom to write to. */
export interface Receiver {
  /** The account; without it there is nobody to write to. */
  yxUser?: string
  /** The account as other apps know it. */
  rlUser?: string
  /** 2: a doctor. */
  userRole?: Code
  userId?: string
  userPetname?: string
  userPhoto?: string | null
  sex?: Code
  /** What the user calls them. */
  remark?: string | null
  scUserId?: string
  /** The patient whom it is about. */
  scUserVsId?: string
  visitName?: string
}

declare module '@/screen_framework/states' {
  interface Opened {
    personal_chat: {
      receiverInfo: Receiver
      /** The card of the patient, which the doctor of a consultation gets once. */
      consultParam?: {
        scMsgType: 5
        /** The consultation. */
        scRecordId: Code
        consultType?: Code
        visitName?: string
        sex?: string
        age?: string
        diseaseName?: string
        diseaseDesc?: string
      }
      /** A follow-up form was just handed in: the doctor is told of it. */
      isFromQuestionnairePageFlag?: boolean
    }
  }
}

/** The account to write to: some callers know only the one that other apps use. */
function accountOf({ yxUser, rlUser = '' }: Receiver = {}) {
  const bare = rlUser.slice(rlUser.indexOf('#') + 1)
  return yxUser || (roleOf(bare) > 0 ? bare : '')
}

/** The talk with a friend, or with a doctor, which may be a consultation that was paid for. */
export class PersonalChatController extends ChatScreen {
  readonly consult: Consultation
  /** Until when the other person has read. */
  private readTime = 0
  private answered = 0
  readonly sending = new Sending()
  /** The back arrow was tapped, and the server is asked where it leads. */
  private isLeaving = false
  /** The doctor's last word that has been looked into. */
  private heeded?: string
  /** Names and pictures may come after the chat has been opened. */
  private session?: IMSession

  constructor(
    chat: ChatService,
    private readonly router: Router,
    private readonly service: PersonalChatService,
    private readonly orders: ConsultOrderDetailService,
    private readonly doctors: MyDoctorDetailsService,
    private readonly opened = router.opened('personal_chat'),
  ) {
    super(chat, { scene: 0, id: accountOf(opened.receiverInfo) })
    this.consult = new Consultation({
      ask: () => this.askConsultation(),
      say: (content) => this.addOwn({ type: 'tip', scene: 0, content, time: serverNow() }),
      end: (id) => {
        chat.message.closePopup()
        const ended = () => {
          // Only people take the account back from another device, and writing would.
          if (!injector.get('AppScope').isMessagingElsewhere) this.sendEndTip(id)
          this.lookForOther(id)
        }
        service.finishConsult(id, 9, ended, false)
      },
    })
    this.$onDestroy(() => this.consult.end())
    this.$onDestroy(whenShownAgain(() => this.tellRead()))
    chat.broadcasts.doRegister(this, 'messageReceiptsListener', () => this.readReceipts())
    const { id } = this.peer
    const takeName = (sessions: IMSession[] | null) =>
      (this.session = sessions?.find((session) => session.id === id))
    takeName(chat.sessions.sessions)
    chat.broadcasts.doRegister(this, 'SESSION_LIST', takeName)
  }

  get receiverInfo(): Receiver {
    return this.opened.receiverInfo ?? {}
  }
  get isDoctor() {
    return isCode(this.receiverInfo.userRole ?? '', 2) || roleOf(this.peer.id) === 2
  }
  get name() {
    const { remark, userPetname } = this.receiverInfo
    return remark || userPetname || this.session?.petname || ''
  }
  senderOf(): Sender {
    const { userPhoto, sex } = this.receiverInfo
    const photo = userPhoto || this.session?.sessionIcon
    return { name: this.name, photo, sex, isDoctor: this.isDoctor }
  }
  protected takenBack() {
    return textsOf('personal_chat')('revoked', '对方撤回了一条消息')
  }

  // Coming and going

  protected started() {
    // It may have come while nobody was here to be asked.
    this.heeded = undefined
    this.readReceipts()
    this.tellRead()
    if (this.isDoctor) this.askConsultation(true)
    if (!this.opened.isFromQuestionnairePageFlag) return
    this.opened.isFromQuestionnairePageFlag = false
    this.sendImMsg('[您提交了一份回访单]')
  }
  protected left() {
    this.consult.pause()
    this.isLeaving = false
  }
  back() {
    if (hasHost()) return bridge.closeWebview({})
    const { consultParam } = this.opened
    if (!this.router.behind) return void this.router.go('message->MAIN_TAB')
    // Who taps once more waits for no server.
    if (!consultParam || this.isLeaving) return leaveScreen()
    this.isLeaving = true
    this.goOrder(consultParam.scRecordId)
  }
  /** The consultation may have ended meanwhile: another screen shows it then. */
  private goOrder(consultOrderID: Code) {
    this.orders.getOrderDetail(
      consultOrderID,
      ({ success, data }) => {
        const screen = success && getNextRouterByOrderState(Number(data?.orderState))
        if (!screen || screen === this.router.behind) return leaveScreen()
        this.router.makeBehindCurrent(this.router.behind === 'wait_chatting' ? 2 : 1)
        this.router.go(screen, { consultOrderID })
      },
      leaveScreen,
    )
  }

  // What has been read

  private readReceipts() {
    const receipts = parsed<Record<string, number>>(localStorage.getItem(RECEIPTS + this.chat.me)) ?? {}
    this.readTime = Number(receipts[this.peer.id]) || 0
  }
  /** Whoever answers has read what was written before. */
  readMsg({ time = 0 }: ChatRow) {
    const isRead = time <= Math.max(this.readTime, this.lastReceived?.time ?? 0)
    return isRead ? textsOf('personal_chat')('read', '已读') : textsOf('personal_chat')('unread', '未读')
  }
  private get lastReceived() {
    const { talkData } = this.rows
    for (let at = talkData.length - 1; at >= 0; at--) if (talkData[at].flow === 1) return talkData[at]
  }
  /** Only what is in front of the user's eyes counts as read. */
  protected tellRead() {
    const { lastReceived } = this
    const time = lastReceived?.time ?? 0
    if (!lastReceived || time <= this.answered || !this.$isShown || document.visibilityState === 'hidden')
      return
    this.answered = time
    this.chat.dispatch.sendMessageReceipt(lastReceived)
  }

  // The consultation

  private askConsultation(isEntry = false) {
    const { consultParam } = this.opened
    const { ended } = this.consult
    this.service.getIsChatOpen(
      this.peer.id,
      consultParam?.scRecordId ?? -1,
      this.whileShown(({ success, data }) => {
        if (!success || !data || ended !== this.consult.ended) return
        const isTimed = this.consult.take(data, consultParam?.scRecordId)
        this.heedEnd()
        if (isEntry && isTimed) this.sendPatientCard()
      }),
      isEntry && !this.rows.last,
    )
  }
  /** One has ended; nobody needs to order another while one with the same doctor goes on. */
  private lookForOther(ended: Code) {
    this.service.getIsChatOpen(
      this.peer.id,
      ended,
      this.whileShown(({ data }) => {
        if (data?.scConsultId && !isSameId(data.scConsultId, ended)) this.consult.take(data, ended)
      }),
      false,
    )
  }
  /** The doctor learns whom it is about, once for each consultation. */
  private sendPatientCard() {
    const { consultParam } = this.opened
    if (!consultParam || localStorage.getItem(String(consultParam.scRecordId))) return
    const { scMsgType, scRecordId, sex, age } = consultParam
    const isCard = (message: IMMessage) =>
      message.type === 'custom' && isSameId(message.attach?.scRecordId, scRecordId)
    const { outbox, me } = this.chat
    const kept = outbox.of(me, this.peer.id).find(isCard)
    if (kept) return void (this.isFailed(kept) && outbox.send(kept))
    const attach: IMCustomAttach = { ...consultParam, sex: sex === '男' ? 1 : 2, age: age?.split('岁')[0] }
    this.send({
      type: 'custom',
      attach,
      pushContent: '咨询医生消息',
      remoteExtension: { ver: '0.0', type: customTag(scMsgType) },
    })
  }
  protected received(message: IMMessage) {
    // The user has ended it on another device.
    if (isEnd(message) && this.isOwn(message) && this.consult.scConsultId) this.askConsultation()
  }
  protected came() {
    this.heedEnd()
  }
  /** The doctor's last word ends the consultation that it was said in, not one that was ordered after it. */
  private heedEnd() {
    const { scConsultId } = this.consult
    const end = [...this.rows.talkData].reverse().find((row) => isEnd(row) && !this.isOwn(row))
    if (!this.isDoctor || !scConsultId || !end) return
    if ([this.heeded, this.service.heardEnds[this.peer.id]].includes(end.id)) return
    this.heeded = end.id
    const finish = ({ scConsultId }: ConsultOrder) =>
      this.service.finishConsult(scConsultId, 5, () => this.finished(scConsultId, end.id))
    const take = this.whileShown((talks: ConsultOrder[] | null) => {
      if (this.heeded !== end.id) return
      if (!talks) return void (this.heeded = undefined)
      const running = talks.filter(({ orderState }) => isCode(orderState, ORDER.TAKEN))
      const here = talks.find((one) => isSameId(one.scConsultId, scConsultId))
      // The server knows it already.
      if (here && !running.includes(here)) this.finished(scConsultId, end.id)
      else if (running.length > 1 || running.some((one) => mayBeOthers(one, talks, end)))
        this.askWhoseEnd(running, finish, end.id)
      else running.forEach(finish)
    })
    void this.service.talksBefore(this.peer.id, end.time).then(take)
  }
  /** The line names no consultation. Who doesn't answer is asked again when they come back. */
  private askWhoseEnd(running: ConsultOrder[], finish: (order: ConsultOrder) => void, endId?: string) {
    const text = textsOf('personal_chat')
    const names = running.map(({ patientName }) => ({ text: patientName ?? '' }))
    this.chat.message.actionsheet({
      title: text('whoseEnd', '医生结束的是谁的咨询？'),
      buttons: [...names, { text: text('nobodysEnd', '都没有结束') }],
      onClick: (index) => {
        if (running[index]) finish(running[index])
        else this.service.hearEnd(this.peer.id, endId)
      },
    })
  }
  private finished(scConsultId: Code, endId?: string) {
    this.service.hearEnd(this.peer.id, endId)
    localStorage.removeItem(String(scConsultId))
    if (!isSameId(scConsultId, this.consult.scConsultId)) return
    this.consult.stop()
    this.lookForOther(scConsultId)
  }
  private sendEndTip(scConsultId: Code) {
    localStorage.removeItem(String(scConsultId))
    this.sendTip('患者已结束本次咨询', TIP_TAG.CONSULTATION_ENDED, '\b图文咨询已结束')
  }
  private sendTip(content: string, type: string, localContent: string) {
    this.send({ type: 'tip', content, pushContent: content, remoteExtension: { type, localContent } })
  }

  completeConsultation() {
    const { scConsultId } = this.consult
    if (!scConsultId) return
    // A doctor may talk with several of a family in one chat.
    const ask = this.whileShown((name?: string) => this.askToComplete(scConsultId, name))
    this.sending.start(() =>
      this.orders.getOrderDetail(
        scConsultId,
        ({ data }) => ask(data?.patientName),
        () => ask(),
        true,
      ),
    )
  }
  private askToComplete(scConsultId: Code, about?: string) {
    const text = textsOf('personal_chat')
    this.chat.message.confirm({
      title: text('finishTitle', '温馨提示'),
      about,
      content: text('finishText', '您的病情咨询已完成？'),
      okText: text('finish', '完成'),
      onSelect: (isOk) => {
        if (!isOk) return
        this.service.finishConsult(scConsultId, 5, () => {
          this.sendEndTip(scConsultId)
          this.consult.stop()
          this.whileShown(() => this.router.go('consult_satisfaction', { consultOrderID: scConsultId }))()
        })
      },
    })
  }

  /** While a consultation is open. */
  get isCanSentReminder() {
    return this.isDoctor && !!this.consult.scConsultId
  }
  goSentReminder() {
    const { scConsultId } = this.consult
    const text = textsOf('personal_chat')
    const { message } = this.chat
    if (!scConsultId) return
    this.service.SentReminderConsult(
      scConsultId,
      this.whileShown((isDone) => {
        if (isDone) return this.SentReminder()
        message.message({
          content: text('reminderFailed', '提醒医生失败，请重试'),
          okText: text('know', '我知道了'),
        })
      }),
    )
  }
  private SentReminder() {
    const last = [...this.rows.talkData]
      .reverse()
      .find(
        ({ type, remoteExtension }) => type === 'tip' && remoteExtension?.type === TIP_TAG.DOCTOR_REMINDED,
      )
    if (last && serverNow() - (last.time ?? 0) < HOUR) {
      const text = textsOf('personal_chat')('remindedLately', '距您上次提醒医生还不满一小时，无需频繁操作哦')
      return void this.chat.message.message({ content: text })
    }
    this.sendTip(REMINDER, TIP_TAG.DOCTOR_REMINDED, '已为您发送提醒，请耐心等待医生的回复')
  }

  // Where the chat leads

  goPersonalDetails() {
    if (this.isDoctor)
      this.router.go('my_doctor_details', { doctorInfo: { yxUser: this.peer.id, userRole: 2 } })
    else this.router.go('personal_home', { userId: this.receiverInfo.userId || userIdOf(this.peer.id) })
  }
  /** The order leads to its own talk. */
  goOther() {
    this.router.go('wait_chatting', { consultOrderID: this.consult.other! })
  }
  /** Without a consultation the doctor reads nothing: their page says what one costs. */
  goConsult() {
    const refuse = (reply?: { message?: string }) => this.chat.message.refused(reply ?? null)
    this.sending.start(() =>
      this.doctors.getMyDoctorInfo(
        this.peer.id,
        ({ success, message, data }) => {
          if (!success || !data?.doctorCode) return refuse({ message })
          openToConsult({
            HOSPITAL_ID: data.hospitalId,
            HOSPITAL_NAME: data.hospitalName,
            DEPT_CODE: data.deptCode,
            DEPT_NAME: data.deptName,
            DOCTOR_CODE: data.doctorCode,
            DOCTOR_NAME: data.doctorName,
            DOCTOR_TITLE: data.doctorTitle,
            DOCTOR_PIC_PATH: data.doctorPhoto ?? undefined,
            DOCTOR_SEX: isCode(data.doctorSex, 2) ? 1 : 0,
          })
        },
        () => refuse(),
      ),
    )
  }
  goToConsultInfo(consultOrderID?: Code) {
    this.router.go('consult_patient_disease_info', { consultOrderID })
  }
  isPatientCard({ scMsgType }: IMCustomAttach = {}) {
    return isCode(scMsgType ?? '', CARD.PATIENT)
  }
  isApplication({ scMsgType }: IMCustomAttach = {}) {
    return isCode(scMsgType ?? '', CARD.APPLICATION)
  }
  goToApplyDetail({ scRecordId }: IMCustomAttach) {
    this.router.go('purchase_medince', { REG_ID: String(scRecordId) })
  }
  /** The name may be long: the doctor sees the same card on a phone. */
  getPatientInfoForCard({ visitName = '', sex, age }: IMCustomAttach) {
    const name = visitName.length > 3 ? `${visitName.slice(0, 3)}...` : visitName
    const text = textsOf('personal_chat')
    const details = [isCode(sex ?? '', 1) ? text('man', '男') : text('woman', '女'), age && `${age}岁`]
    return `${name} ${details.filter(Boolean).join(' / ')}`
  }
}

VumoModule()
  .group('vumo.helvaran.patients_group.personal_chat.controller')
  .type('controller')
  .name('PersonalChatController')
  .params([
    'ChatService',
    'Router',
    'PersonalChatService',
    'ConsultOrderDetailService',
    'MyDoctorDetailsService',
  ])
  .action((...services) => new PersonalChatController(...services))
  .build()
