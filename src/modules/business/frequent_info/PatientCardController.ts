/*
 * Shows the cards of one patient at all hospitals and leads to adding, correcting and deleting
 * them and to their QR codes. The cards are held in a LoadedList, whose loader asks the card
 * service and which the getters read. The patient is the one the screen was opened for, or else
 * the current one, and is looked up anew at each use. After a deletion the list is cut here; after
 * a refresh, or when the outcome is unclear, it is loaded again.
 */
import { Current } from '@/common/Current'
import { LoadedList, type Status } from '@/common/LoadedRecord'
import { openedQuestion } from '@/common/owner'
import type { CustomPatient } from '@/common/records'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import type { Opened } from '@/screen_framework/states'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { QrCodeService } from '../center/QrCodeService'
import { PatientCardService } from './PatientCardService'
import { cardTips, type CardRow, isApplication } from './visit_cards'

const STATE = 'patient_card'

/** The visit cards of one patient at all hospitals. */
export class PatientCardController extends Scope {
  readonly all: LoadedList<CardRow>
  isRefreshing = false
  /** The code of the card whose code is shown, and its width in pixels. */
  qrImage = ''
  qrWidth = 230
  /** Whose code it is, and where. */
  qrOwner: string[] = []
  /**
   * Numbers the requests for QR codes, so that a reply can tell whether it belongs to the latest
   * tap.
   */
  private taps = 0
  private readonly opened: Partial<Opened['patient_card']>

  constructor(
    private readonly current: Current,
    private readonly router: Router,
    private readonly message: VumoMessageService,
    private readonly i18n: VumoI18nService,
    listeners: VumoListenerRegister,
    private readonly service: PatientCardService,
    private readonly qrCodes: QrCodeService,
  ) {
    super()
    this.opened = router.opened(STATE)
    this.all = new LoadedList(
      'patient',
      (onReply, onError) => {
        const { USER_VS_ID } = this.patient
        // "0" only if the centre tab lies directly behind this screen, otherwise "1".
        const isFromAddCard = router.behind === 'center->MAIN_TAB' ? '0' : '1'
        // Without a patient id no request is made, and neither callback is called.
        if (USER_VS_ID) service.loadPatientCards(USER_VS_ID, isFromAddCard, onReply, onError)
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

  /** Whose cards are shown. */
  get patient(): CustomPatient {
    return this.opened.patient ?? this.current.patient
  }

  /** What is shown in place of the cards. */
  get status(): Status {
    const { status } = this.all
    // Loading and failure are passed on as they are. "ready" is treated like "empty" because this
    // status stands in for the cards: deleteCard() can remove the last one without a new loading.
    if (status.state !== 'ready' && status.state !== 'empty') return status
    return { state: 'empty', text: this.i18n.get(`${STATE}.noCard`, '还没有就诊卡') }
  }
  get cards() {
    return this.all.data ?? []
  }

  refresh() {
    const { USER_VS_ID } = this.patient
    // Runs when the request has settled, so the list is loaded again after a refusal or a failure
    // too.
    const end = () => {
      this.isRefreshing = false
      this.all.load()
    }
    // Without a patient id no reply will come to clear the flag, so it is cleared at once.
    if (USER_VS_ID) this.service.refreshTerminalData(USER_VS_ID, end)
    else this.isRefreshing = false
  }

  showTips() {
    this.message.message({
      title: this.i18n.get('commonText.warmTipMsg', '温馨提示'),
      content: this.i18n.get('patient_card_select.addNewCardTalk', cardTips(this.i18n)),
      okText: this.i18n.get('commonText.iknowMsg', '确定'),
    })
  }

  editCard(card: CardRow) {
    // An application is not opened for correction; the tap has no effect.
    if (isApplication(card)) return
    this.router.go('patient_card_edit', { card, patient: this.patient })
  }

  deleteCard(card: CardRow) {
    const onDeleted = () => {
      // Removes the rows with this SYS_PATIENT_ID from the list as it is when the reply comes, not
      // as it was when the question was asked.
      this.all.data = this.cards.filter(({ SYS_PATIENT_ID }) => SYS_PATIENT_ID !== card.SYS_PATIENT_ID)
    }
    // If no answer came, the card may or may not be gone, so the list is loaded again to find out.
    this.service.askToDelete(this.patient, card, onDeleted, () => this.all.load())
  }

  addCard() {
    // Passes the patient given on opening, not the one from the getter. Left undefined, the add
    // screen keeps following the current patient.
    this.router.go('patient_card_add', { patient: this.opened.patient })
  }

  showQrCode({ HOSPITAL_ID, HOSPITAL_NAME, PATIENT_ID, CARD_NO }: CardRow) {
    const tap = ++this.taps
    // Put together at the tap, because the current patient may change before the image arrives.
    // Empty parts are dropped: a card without a number gives just the patient and the hospital.
    const qrOwner = [this.patient.OFTEN_NAME, HOSPITAL_NAME, CARD_NO].filter((text) => !!text)
    this.qrCodes.getQrImage(HOSPITAL_ID, PATIENT_ID, 'CARD_NO', ({ QRCODE }) => {
      // Two quick taps get the numbers 1 and 2. The reply to the first finds taps at 2 and is
      // ignored, so one dialog opens, with the code asked for last.
      if (!this.$isShown || tap !== this.taps) return
      // Image and owner are set together, so the text cannot belong to another code. The width
      // goes back to 230 for each new code.
      Object.assign(this, { qrImage: QRCODE, qrWidth: 230, qrOwner })
      this.message.dialog({
        title: this.i18n.get('patient_card.qrCode', '就诊卡二维码'),
        template: 'modules/business/frequent_info/views/patient_card/show_qrcode',
        scope: this,
        tapBgToClose: true,
        buttons: [
          { text: this.i18n.get('commonText.closeMsg', '关闭'), click: () => this.message.closePopup() },
        ],
      })
    })
  }
}

// The order of these names must match the constructor's parameters.
VumoModule()
  .group('vumo.helvaran.frequent_info.patient_card.controller')
  .type('controller')
  .name('PatientCardController')
  .params([
    'Current',
    'Router',
    'VumoMessageService',
    'VumoI18nService',
    'VumoListenerRegister',
    'PatientCardService',
    'QrCodeService',
  ])
  .action((...services) => new PatientCardController(...services))
  .build()
