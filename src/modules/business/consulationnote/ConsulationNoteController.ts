/*
 * Shows a patient's consultations in two lists, `MDT` and `RPP`, with countdowns for bookings that
 * wait for payment. The login decides which tabs there are; each list loads through
 * `ConsulationNoteService` and starts its countdowns once the rows are in. `stateOf` and the time
 * left decide what a row's button does, and `handlerBtn` passes it on to payment, booking, upload
 * or another page. Lists in use are loaded again after a payment and on the way back to the page.
 */
import dayjs from 'dayjs'
import { clockText, Countdowns } from '@/common/Countdown'
import { Current } from '@/common/Current'
import { leaveScreen, onBack } from '@/common/navigation'
import { PagedRows } from '@/common/PagedRows'
import { ScrollArea } from '@/common/ScrollArea'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { AppointmentRegistDetilService } from '../appointment/AppointmentRegistDetilService'
import { LaterPayment } from '../appointment/LaterPayment'
import { LoginService } from '../login/LoginService'
import { ConsulationNoteService, type ConsultationNoteDetail } from './ConsulationNoteService'
import { NoteBooking } from './NoteBooking'
import { consultedSide, isPathology, type NoteRecord, stateOf } from './notes'

type Kind = 'MDT' | 'RPP'

declare module '@/screen_framework/states' {
  interface Opened {
    /** The tab to open: joint consultations or remote pathology. */
    consulationnote: { consType?: Kind }
  }
}

/** Joint consultations of the patient, and what pathologists elsewhere said. */
export class ConsulationNoteController extends Scope {
  /** Those that the user takes part in. */
  readonly kinds: Kind[]
  activeTab: Kind
  /**
   * Both are made even for a user with one tab or none, so that `list` has something to return;
   * `refresh` goes by `kinds`.
   */
  readonly lists: Record<Kind, PagedRows<NoteRecord>>
  readonly booking = new NoteBooking()
  readonly payment: LaterPayment
  private readonly area = new ScrollArea(this)
  /** Where each list was left. */
  private readonly places: Partial<Record<Kind, ScrollArea['place']>> = {}
  /**
   * Counted by row index, so they belong to the rows loaded last: they stop when a list is cleared
   * and start anew with new rows.
   */
  private readonly timers: Record<Kind, Countdowns> = { MDT: new Countdowns(), RPP: new Countdowns() }

  constructor(
    private readonly router: Router,
    private readonly current: Current,
    login: LoginService,
    private readonly service: ConsulationNoteService,
    private readonly records: AppointmentRegistDetilService,
    listeners: VumoListenerRegister,
  ) {
    super()
    const { MDT_AND_RPP } = login
    // 'BOTH' gives two tabs, 'MDT' or 'RPP' that one. `String` turns a missing value into text
    // that matches neither.
    this.kinds = (['MDT', 'RPP'] as const).filter((kind) => [kind, 'BOTH'].includes(String(MDT_AND_RPP)))
    const { consType } = router.opened('consulationnote')
    const wanted = consType ?? service.lastKind
    // What the opener asked for goes before the tab used last, but the user has to have it: with
    // `kinds` ['RPP'] and 'MDT' wanted, 'RPP' opens. Without any kind it is 'MDT'.
    this.activeTab = wanted && this.kinds.includes(wanted) ? wanted : (this.kinds[0] ?? 'MDT')
    this.lists = { MDT: this.listOf('MDT'), RPP: this.listOf('RPP') }
    this.payment = new LaterPayment(this, { ROUTER: 'consulationnote', onChanged: () => this.refresh() })
    // A booking may have been paid or pictures added on the page that the user comes back from.
    listeners.regist({ when: 'BEFORE_ENTER', direction: 'back', action: () => this.refresh() })
    // Otherwise they would run on after the page is gone and ask the server at their end.
    this.$onDestroy(() => Object.values(this.timers).forEach((all) => all.stop()))
    // With a page behind, back leads to the centre tab, whichever page that is.
    onBack(() => (router.behind ? void router.go('center->MAIN_TAB') : leaveScreen()))
  }

  /** For pages about one of the records. */
  private get isOwn() {
    // Read at the moment a page is opened; that page gets the function and can ask later whether
    // user and patient are still the same.
    return this.current.mark('user', 'patient')
  }
  toggleTab(kind: Kind) {
    if (kind === this.activeTab) return
    // Saved before `activeTab` changes, as that is the key. A tab without a saved place starts at
    // the top.
    this.places[this.activeTab] = this.area.place
    this.activeTab = this.service.lastKind = kind
    this.area.to(this.places[kind] ?? { top: 0 })
  }
  get list() {
    return this.lists[this.activeTab]
  }
  stateAt(index: number) {
    const record = this.list.rows[index]
    // The second argument turns true when the row's countdown is over, before the server has said
    // so; it is true as well for a row without one.
    return stateOf(record, !this.timers[this.activeTab].left(index))
  }
  timeLeft(index: number) {
    const left = this.timers[this.activeTab].left(index)
    return left ? clockText(left) : ''
  }

  private listOf(kind: Kind) {
    return new PagedRows<NoteRecord>(
      'patient',
      (_, answer) => {
        // Read at each load, so that the list follows a change of patient.
        const { ID_NO } = this.current.patient
        // The rows have to be in the list before `count` reads them from there. `true` because no
        // further page follows.
        const rows = (found?: NoteRecord[] | null) => {
          answer.rows(found, true)
          this.count(kind)
        }
        this.service[kind === 'MDT' ? 'getMdtList' : 'getRppList'](ID_NO, { ...answer, rows })
      },
      { onClear: () => this.timers[kind].stop() },
    )
  }
  private count(kind: Kind) {
    const { rows } = this.lists[kind]
    // Rows that are not counting keep their place as undefined, so that indexes fit the list: a
    // counting row with 90 and a finished one give [90, undefined].
    const seconds = rows.map((record) =>
      stateOf(record).isCounting ? Number(record.REMAIN_TIME) : undefined,
    )
    // Rows that had time at the start and have none now are over. One that came with 0 is left
    // out, or it could make the list load again and again.
    this.timers[kind].start(seconds, () => {
      // The server gives the booking up once it is asked for it.
      const over = rows.filter((_, index) => seconds[index] && !this.timers[kind].left(index))
      // The list is loaded from the callback, when the server has dealt with the booking; sooner,
      // it could still show the old state.
      for (const record of over)
        this.records.queryAppointRegistParaDetil(bookingOf(record), () => this.lists[kind].load())
    })
  }
  private refresh() {
    // A list that has not been loaded yet has nothing to bring up to date.
    for (const kind of this.kinds) if (!this.lists[kind].isNew) this.lists[kind].load()
  }

  handlerBtn(record: NoteRecord, index: number) {
    // Holds for all rows, not just for the one whose button spins.
    if (this.booking.sending.isBusy) return
    const { action, btn } = this.stateAt(index)
    switch (action) {
      case 'pay':
        return this.pay(record)
      case 'open booking':
        return this.openBooking(record)
      case 'book':
        // The label 重新支付 tells that an earlier booking ran out; its `REG_ID` then goes along with
        // the new one.
        return this.booking.start(record, btn === '重新支付')
      case 'upload':
        return void this.router.go('uploadMaterial', {
          reservationId: record.applyDto?.reservationId,
          files: record.fileList,
          isOwn: this.isOwn,
        })
      case 'report':
        return this.openReport(record)
    }
  }
  goDetail(record: NoteRecord) {
    // The two kinds are looked up by different ids, so a sample has to be recognised before the id
    // is chosen.
    const isSample = isPathology(record) || record.consultationState !== undefined
    this.router.go(
      'consulationnotedetail',
      isSample
        ? { consType: 'RPP', consultPatientKeyId: record.consultPatientKeyId, isOwn: this.isOwn }
        : { consType: 'MDT', reservationId: record.applyDto?.reservationId, isOwn: this.isOwn },
    )
  }
  /** The consultation itself leads there, too, where the list does not bring the report along. */
  private openReport(reportData: ConsultationNoteDetail) {
    if (!reportData.report) return this.goDetail(reportData)
    this.router.go('consulationnotereport', { reportData, isOwn: this.isOwn })
  }
  openBooking(record: NoteRecord) {
    if (!record.REG_ID) return
    this.router.go('appointment_regist_detil', {
      RECORD: bookingOf(record),
      ROUTE_STATE: 'consulationnote',
    })
  }
  /** The button of that row spins. */
  isBusyWith(record: NoteRecord) {
    // Without the check, records that have no `REG_ID` would share the '' from `bookingOf` and
    // could be taken for one another.
    return this.booking.isBusyWith(record) || (!!record.REG_ID && this.payment.isBusyWith(bookingOf(record)))
  }
  private pay(record: NoteRecord) {
    const { REG_ID = '', PATIENT_ID, USER_ID, MARK_DESC, AMOUNT, CARD_NO, CARD_TYPE } = record
    // Name and `USER_VS_ID` are those of the current patient, while `PATIENT_ID` and `USER_ID`
    // come from the record.
    const { OFTEN_NAME: PATIENT_NAME, USER_VS_ID } = this.current.patient
    this.payment.payAppointment({
      ...bookingOf(record),
      ...{
        USER_VS_ID,
        PATIENT_NAME,
        PATIENT_ID,
        USER_ID,
        MARK_DESC,
        AMOUNT,
        CARD_NO,
        CARD_TYPE,
        C_REG_ID: REG_ID,
      },
      REG_DATE: record.startDate ? dayjs(record.startDate).format('YYYY/MM/DD') : undefined,
      DEPT_NAME: consultedSide(record)?.deptName ?? record.deptName,
      CONSULTATION_FLAG: record.type || 'RPP',
      CONSULTATION_FEE_TIPS: record.CONSULTATION_FEE_TIPS,
    })
  }
}

/**
 * The hospital may stand in either field; `HOSPITAL_ID` wins unless it is empty. Payment, booking
 * page and the query after a countdown share this, so that they mean the same booking.
 */
const bookingOf = ({ REG_ID = '', HOSPITAL_ID, hospitalIdXian }: NoteRecord) => ({
  REG_ID,
  HOSPITAL_ID: HOSPITAL_ID || hospitalIdXian,
})

// The services are handed on by position, so `params` has to keep the order of the constructor.
VumoModule()
  .group('vumo.helvaran.consulationnote.controller')
  .type('controller')
  .name('ConsulationNoteController')
  .params([
    'Router',
    'Current',
    'LoginService',
    'ConsulationNoteService',
    'AppointmentRegistDetilService',
    'VumoListenerRegister',
  ])
  .action((...services) => new ConsulationNoteController(...services))
  .build()
