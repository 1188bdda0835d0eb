import { CacheServiceBus } from '@/app/CacheServiceBus'
import { Current } from '@/common/Current'
import type { FieldName } from '@/common/field_names'
import { isOn, isSameId } from '@/common/flags'
import { leaveScreen, onBack } from '@/common/navigation'
import { followOwner } from '@/common/owner'
import { PictureChoice } from '@/common/PictureChoice'
import { EXPERIENCE_HOSPITAL } from '@/common/records'
import { Sending } from '@/common/Sending'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import type { RecordOf } from '@/screen_framework/states'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { AddInformationService, type ConsultParam } from './AddInformationService'
import { priceFor } from './consult_price'
import { inReadableSigns, isReadable } from './consult_text'
import { IllnessDraft } from './illness_draft'

const LEAST = 20
/** Characters that each text may have. */
export const MOST = { name: 50, description: 450, history: 250 }

/** The patient describes the illness, and that orders the consultation. */
export class AddInformationController extends Scope {
  readonly opened: Partial<RecordOf<'add_information'>>
  illness = { name: '', description: '', history: '' }
  readonly pictures = new PictureChoice()
  chooseShare = true
  isAgree = true
  readonly sending = new Sending()
  /** Leaving the screen ends it. */
  private submission = 0
  /** The order is being written: nobody may leave without knowing what became of it. */
  private isWriting = false
  private readonly draft: IllnessDraft

  constructor(
    private readonly router: Router,
    private readonly current: Current,
    private readonly message: VumoMessageService,
    private readonly service: AddInformationService,
    caches: CacheServiceBus,
    listeners: VumoListenerRegister,
  ) {
    super()
    this.opened = router.opened('add_information')
    this.draft = new IllnessDraft(caches, current, this.consultParam)
    this.restore()
    followOwner('patient', { forget: () => this.empty() })
    listeners.regist({ when: 'ENTER', direction: 'back', action: () => this.draft.drop() })
    listeners.regist({
      when: 'BEFORE_LEAVE',
      action: ({ stopAction }) => {
        if (this.isWriting) stopAction()
        else {
          this.submission++
          this.keepWritten()
        }
      },
    })
    // Phones with little memory end a page whose user is in another app.
    const keep = () => document.visibilityState === 'hidden' && this.$isShown && this.keepWritten()
    document.addEventListener('visibilitychange', keep)
    this.$onDestroy(() => document.removeEventListener('visibilitychange', keep))
    onBack(() => this.back())
  }

  get consultParam() {
    return this.opened.consultParam ?? {}
  }
  /** Price and number of one patient are never sent for another who came in between. */
  get isForAnother() {
    const { USER_VS_ID } = this.opened
    return !!USER_VS_ID && !isSameId(USER_VS_ID, this.current.patient.USER_VS_ID)
  }
  get payAmount() {
    return priceFor(this.consultParam)
  }
  /** The experience hospital has one patient only. */
  get isShowSwitchBtn() {
    return this.consultParam.hospitalId !== EXPERIENCE_HOSPITAL
  }

  private restore() {
    const draft = this.opened.consultParam && this.draft.take()
    if (!draft) return
    this.illness = draft.illness
    this.chooseShare = draft.isShared
    this.pictures.pictures = draft.pictures
    if (draft.hasLost) this.tell('picturesLost', '请重新添加图片')
  }
  private empty() {
    this.illness = { name: '', description: '', history: '' }
    this.pictures.empty()
    this.chooseShare = true
  }
  private back() {
    if (this.isWriting) return void this.tell('waiting', '正在提交，请稍候')
    const text = textsOf('add_information')
    const content = text('leaveConfirm', '返回后，已填写的病情资料不会保留')
    this.giveUp(content, text('leave', '返回'), () => {
      this.empty()
      leaveScreen()
    })
  }
  private get isBegun() {
    const { name, description, history } = this.illness
    return !!(name || description || history || this.pictures.pictures.length)
  }
  /** Who leaves by a notification was not asked. */
  private keepWritten() {
    if (this.isBegun) this.keepDraft()
    else this.draft.drop()
  }
  /** A slip of the thumb must not cost what somebody has written. */
  private giveUp(content: string, cancelText: string, goOn: () => void) {
    if (!this.isBegun) return goOn()
    this.message.confirm({
      content,
      okText: textsOf('add_information')('goOn', '继续填写'),
      cancelText,
      onSelect: (isOk) => isOk === false && goOn(),
    })
  }
  private keepDraft() {
    const { illness, chooseShare: isShared, pictures } = this
    this.draft.keep({ illness, isShared, pictures: pictures.pictures })
  }

  readContract() {
    this.keepDraft()
    this.router.go('consult_contract')
  }

  chooseAgain() {
    this.router.returnTo('doctor_info')
  }

  switchPatient() {
    const text = textsOf('add_information')
    const content = text('switchConfirm', '切换就诊者后，已填写的病情资料不会保留')
    this.giveUp(content, text('switchPatient', '切换就诊者'), () => this.choosePatient())
  }
  private choosePatient() {
    const { router, current, service, consultParam } = this
    let agreed: ConsultParam = consultParam
    router.go('custom_patient', {
      beforeChoice: (patient, choose) =>
        service.confirmPrice(consultParam, patient, (changed) => {
          agreed = changed
          choose()
        }),
      onChosen: () =>
        router.returnTo('add_information', {
          consultParam: agreed,
          USER_VS_ID: current.patient.USER_VS_ID,
          patientId: service.numberAt(consultParam.hospitalId, current.card),
        }),
    })
  }

  async submit() {
    if (this.sending.isBusy || this.isForAnother || !this.isComplete()) return
    const release = this.sending.hold()
    try {
      await this.order()
    } finally {
      this.isWriting = false
      release()
    }
  }

  private get sentIllness() {
    const { name, description, history } = this.illness
    return {
      name: inReadableSigns(name),
      description: inReadableSigns(description),
      history: inReadableSigns(history),
    }
  }
  private isComplete() {
    const { name, description, history } = this.sentIllness
    if (!name.trim()) return this.tell('noName', '请填写疾病名称', 'name')
    if (description.trim().length < LEAST)
      return this.tell('shortDescription', '请填写病情描述（至少20个字）', 'description')
    if (
      !isReadable(name, 'name', MOST.name) ||
      !isReadable(description, 'description', MOST.description) ||
      !isReadable(history, 'history', MOST.history)
    )
      return false
    if (this.isAgree) return true
    const content = textsOf('regist')('needAgrement', '请选择同意在线咨询条款！')
    this.message.broadcast({ content })
    return false
  }
  private tell(key: string, text: string, field?: FieldName) {
    this.message.broadcast({ content: textsOf('add_information')(key, text), field })
    return false
  }

  private async order() {
    const { service, router, sentIllness: illness, consultParam, pictures, payAmount } = this
    const { patient } = this.current
    const submission = ++this.submission
    const isWanted = () => submission === this.submission
    const sequenceNo = await pictures.send((chosen, number) =>
      service.submitPictures(chosen, number, isWanted),
    )
    if (!sequenceNo || !isWanted()) return
    this.isWriting = true
    const { patientId = '' } = this.opened
    // Who was not asked has not said yes.
    const isShared = isOn(consultParam.isOpenShare) && this.chooseShare
    const order = { consultParam, illness, patient, patientId, sequenceNo, isShared }
    const reply = await service.submit(order)
    this.isWriting = false
    if (reply && !reply.success)
      return this.message.refused(reply, textsOf('add_information')('failed', '资料提交失败'))
    const { scConsultId: consultOrderID, hvOrderNo } = reply?.data ?? {}
    if (!consultOrderID) {
      // Nobody knows whether there is an order now; if there is none, the next form has all that was written.
      this.keepDraft()
      router.go('consultation_order')
      return void this.tell('lost', '网络中断，请先在此查看订单是否已提交，请勿重复提交')
    }
    this.empty()
    // The form is done with: nobody gets back to order the same again.
    router.makeBehindCurrent()
    if (payAmount === 0) router.go('wait_chatting', { consultOrderID })
    else router.go('consult_pay', { consultOrderID, hvOrderNo })
    this.tell('done', '资料提交成功')
  }
}

VumoModule()
  .group('vumo.helvaran.consultation.add_information.controller')
  .type('controller')
  .name('AddInformationController')
  .params([
    'Router',
    'Current',
    'VumoMessageService',
    'AddInformationService',
    'CacheServiceBus',
    'VumoListenerRegister',
  ])
  .action((...services) => new AddInformationController(...services))
  .build()
