/*
 * Lists a patient's cards at the current hospital and makes the chosen one the card in use on the
 * server, then goes on with whatever waits for the choice. The cards come through a LoadedList. If
 * none of them fits, a second query over all hospitals finds out whether one is still being
 * checked, which changes only the text shown for the empty list. A patient given on opening takes
 * precedence over the current one.
 */
import { isVirtual } from '@/common/cards'
import { goOnWith } from '@/common/choosing'
import { Current } from '@/common/Current'
import { isCode, isOn, isSameId } from '@/common/flags'
import { LoadedList, type OnReply, type Status } from '@/common/LoadedRecord'
import { openedQuestion } from '@/common/owner'
import type { CardInfo, CustomPatient } from '@/common/records'
import { escapeMarkup } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import type { RecordOf } from '@/screen_framework/states'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { PatientCardService } from './PatientCardService'
import { checkOf } from './visit_cards'

const STATE = 'patient_card_select'

/** Which card a patient uses at the current hospital. */
export class PatientCardSelectController extends Scope {
  readonly all: LoadedList<CardInfo>
  /**
   * Undefined until the tips are opened or closed by hand; from then on this value decides instead
   * of the status.
   */
  private opensTips?: boolean
  /** The patient has given a card there, and the hospital has yet to check it. */
  private isBeingChecked = false
  private readonly opened: Partial<RecordOf<'patient_card_select'>>

  constructor(
    private readonly current: Current,
    private readonly router: Router,
    private readonly message: VumoMessageService,
    private readonly i18n: VumoI18nService,
    listeners: VumoListenerRegister,
    private readonly service: PatientCardService,
  ) {
    super()
    this.opened = router.opened(STATE)
    this.all = new LoadedList(
      'person',
      (onReply, onError) => {
        // Both ids are needed for the query; without them the list makes no request.
        if (this.patient.USER_VS_ID && this.hospInfo.id) this.load(onReply, onError)
      },
      { question: openedQuestion(this.opened, ['patient'], 'account') },
    )
    listeners.regist({
      focus: STATE,
      when: 'BEFORE_ENTER',
      direction: 'back',
      action: () => this.all.loadOther(),
    })
  }

  /** Cards that are being checked can't be chosen: they are asked for where there are no others. */
  private load(onReply: OnReply<CardInfo[]>, onError: () => void) {
    // Taken once, so that the second query asks about the same patient and hospital as the first,
    // even if the current ones change in between.
    const { service, patient, hospInfo } = this
    service.loadPatientCardsForSelect(
      patient,
      (reply) => {
        // The first reply is held back until it is known whether a card is being checked. List and
        // flag thus change together, and the wrong text for an empty list does not appear in
        // between.
        const answer = (isBeingChecked: boolean) => {
          // The flag changes only if the list accepts the reply.
          if (onReply(reply)) this.isBeingChecked = isBeingChecked
        }
        // After a refusal, or with at least one fitting card, the second query is not needed. If
        // virtual cards are filtered out, a list of nothing else counts as having none.
        if (!reply.success || this.fitting(reply.data ?? []).length) return answer(false)
        // If this query fails, the first reply is still delivered, as if no card were being
        // checked.
        service.loadPatientCards(
          patient.USER_VS_ID!,
          '1',
          ({ data }) =>
            answer(
              (data ?? []).some(
                (card) => isSameId(card.HOSPITAL_ID, hospInfo.id) && checkOf(card) === 'pending',
              ),
            ),
          () => answer(false),
        )
      },
      onError,
    )
  }

  get hospInfo() {
    return this.current.hospital
  }
  /** Whose cards are shown. */
  get patient(): CustomPatient {
    return this.opened.patient ?? this.current.patient
  }
  /** A feature waits for the choice. */
  get isChoiceAwaited() {
    return !!this.opened.onChosen
  }

  /** What is shown in place of the cards. */
  get status(): Status {
    const { status } = this.all
    // The count is taken after filtering. Two loaded cards that are both filtered out give 0, so
    // the text for an empty list appears although the state is "ready".
    if (this.cards.length || (status.state !== 'ready' && status.state !== 'empty')) return status
    const text = this.isBeingChecked
      ? this.i18n.get(`${STATE}.beingChecked`, '您添加的就诊卡正在验证中，医院确认后即可选择')
      : this.i18n.get(`${STATE}.noCard`, '在这家医院还没有就诊卡')
    return { state: 'empty', text }
  }
  /** Who has no card needs to know what to do, unasked. */
  get hasTips() {
    // With ?? a false set by the user stays in force, so tips that were closed do not open again
    // while the list is empty.
    return this.opensTips ?? this.status.state === 'empty'
  }
  set hasTips(isOpen) {
    this.opensTips = isOpen
  }
  get cards() {
    return this.fitting(this.all.data ?? [])
  }
  private fitting(cards: CardInfo[]) {
    return isOn(this.opened.isFilteringVirtual) ? cards.filter((card) => !isVirtual(card)) : cards
  }
  /** The card in use. */
  get defaultCard() {
    // Searches all loaded cards, so it can find a card that the filter keeps out of the shown
    // list.
    return this.all.data?.find(({ IS_DEFAULT }) => isCode(IS_DEFAULT, 1))
  }

  selectCard(card: CardInfo) {
    const { CARD_NO = '' } = card
    // Kept from the moment of the tap, so that the card is saved for the patient it was shown for.
    const { patient } = this
    // The next step is taken only while this screen is shown, since the server may answer after
    // the user has left.
    const goOn = this.whileShown(() => goOnWith(card, this.opened))
    const before = this.i18n.get('patient_card_select.youNeed', '您要选择的就诊卡卡号为：')
    const after = this.i18n.get('patient_card_select.sureThisCard', '，请确保此卡是有效可用的，继续吗？')
    this.message.confirm({
      content: before + escapeMarkup(CARD_NO) + after,
      okText: this.i18n.get('patient_card_select.useCard', '使用此卡'),
      // The card is looked up by object identity: one from a list that has since been replaced is
      // not saved. If no answer comes from the server, the list is loaded again to show which card
      // is in use.
      onSelect: (isOk) => {
        // The next patient may have become current before the answer.
        if (isOk && this.cards.includes(card))
          this.service.updateUserDefaultCard(patient, CARD_NO, goOn, () => this.all.load())
      },
    })
  }

  addCard() {
    const { patient, onBack } = this.opened
    // The way back is handed on, because the add screen may replace this one with the list of all
    // cards, and back from there has to lead to the same place.
    this.router.go('patient_card_add', { patient, onBackFromList: onBack })
  }
  choosePatient() {
    this.router.go('custom_patient')
  }
  chooseHospital() {
    this.router.go('hospital_selector')
  }
}

// These names are matched to the constructor's parameters by position alone.
VumoModule()
  .group('vumo.helvaran.frequent_info.patient_card_select.controller')
  .type('controller')
  .name('PatientCardSelectController')
  .params([
    'Current',
    'Router',
    'VumoMessageService',
    'VumoI18nService',
    'VumoListenerRegister',
    'PatientCardService',
  ])
  .action((...services) => new PatientCardSelectController(...services))
  .build()
