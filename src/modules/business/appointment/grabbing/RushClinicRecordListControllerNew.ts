import { Countdowns } from '@/common/Countdown'
import { isCode } from '@/common/flags'
import { onBack } from '@/common/navigation'
import { PagedRows } from '@/common/PagedRows'
import { ScrollArea } from '@/common/ScrollArea'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import type { Opened } from '@/screen_framework/states'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { isUnpaid, type WatchKind } from './rush_record'
import { type ListedRush, LISTS, RushClinicRecordListService, unseen } from './RushClinicRecordListService'
import { deleteWatch, openWatchedDoctor } from './watched_doctor'

const STATE = 'rush_clinic_record_list_new'
const REMINDERS = LISTS[0]

/** `deadline`: until when it can be paid. */
type Row = ListedRush & { deadline: number }

/** What the account waits for: reminders and automatic grabs. */
export class RushClinicRecordListControllerNew extends Scope {
  readonly opened: Partial<Opened[typeof STATE]>
  readonly records: PagedRows<Row>
  readonly timesToPay = new Countdowns()
  private chosenTab: WatchKind = 1
  private readonly area = new ScrollArea(this)

  constructor(
    private readonly router: Router,
    private readonly message: VumoMessageService,
    private readonly service: RushClinicRecordListService,
    listeners: VumoListenerRegister,
  ) {
    super()
    this.opened = router.opened(STATE)
    this.takeTab()
    this.records = this.listRecords()
    onBack(() => this.router.go('center->MAIN_TAB'))
    listeners.regist({ when: 'ENTER', direction: 'back', action: () => this.returned() })
    listeners.regist({ when: 'BEFORE_LEAVE', action: () => this.timesToPay.stop() })
  }

  private listRecords() {
    const records: PagedRows<Row> = new PagedRows(
      'person',
      (page, answer) =>
        this.service.getRushClinicList(page, {
          ...answer,
          rows: (rows) => {
            // Watches move from one list to another while somebody reads.
            const added = unseen(rows, page > 1 ? records.rows : [])
            const now = Date.now()
            const timed = added.map((row) => ({
              ...row,
              deadline: isUnpaid(row) ? now + Number(row.PAY_REMAIN_TIME || 0) * 1000 : 0,
            }))
            answer.rows(timed, !timed.length)
            this.countDown()
          },
        }),
      { onClear: () => this.timesToPay.stop() },
    )
    return records
  }

  /** Whoever leads here names it; the user may choose another one then. */
  private takeTab() {
    const { rush_type } = this.opened
    if (rush_type !== undefined) this.chosenTab = isCode(rush_type, 0) ? 0 : 1
    delete this.opened.rush_type
  }

  private returned() {
    this.takeTab()
    this.records.load()
  }

  private countDown() {
    const left = this.records.rows.map(({ deadline }) => (deadline - Date.now()) / 1000)
    if (this.$isShown) this.timesToPay.start(left, () => this.records.load())
  }
  timeLeft(row: Row) {
    return this.timesToPay.left(this.records.rows.indexOf(row))
  }

  // The tabs

  private has(tab: WatchKind) {
    return this.records.rows.some(({ list }) => (list === REMINDERS) === (tab === 0))
  }
  get showTitleBar() {
    return this.has(0) && this.has(1)
  }
  get isAutoRush(): WatchKind {
    if (this.showTitleBar) return this.chosenTab
    return this.has(0) ? 0 : 1
  }
  changeRushRecord(tab: number) {
    this.chosenTab = tab ? 1 : 0
    this.area.toTop()
  }
  /** Those of the tab in sight, what has to be paid first. */
  get shown() {
    const lists = this.isAutoRush ? LISTS.slice(1) : [REMINDERS]
    return lists.flatMap((name) => this.records.rows.filter(({ list }) => list === name))
  }

  // What can be done

  delete(row: Row) {
    deleteWatch(row, () => this.records.load())
  }
  clearFailureRecord() {
    const text = textsOf(STATE)
    const clear = () => this.service.clearFailureRecord(() => this.records.load())
    const ask = () =>
      this.message.confirm({
        title: text('messageTitle', '温馨提示'),
        content: text('clearTips', '将为您删除所有失效的抢号记录，请问是否删除？'),
        cancelText: text('cancel', '取消'),
        okText: text('delete', '删除'),
        isLoss: true,
        onSelect: (isOk) => isOk && clear(),
      })
    this.service.checkHasClearFailureRecord(ask)
  }

  onRushClinicDetail(row: Row) {
    const DOCTOR_INFO = { ...row, ADD_CLINIC_TYPE: row.TYPE }
    if (isCode(row.STATUS, 2)) this.router.go('rush_clinic_success', { DOCTOR_INFO })
    else if (isUnpaid(row)) this.router.go('waiting_for_payment_detail', { DOCTOR_INFO })
    else this.router.go('rush_clinic_detail', { DOCTOR_INFO })
  }

  goDoctorInfo(row: Row) {
    openWatchedDoctor(row)
  }
}

VumoModule()
  .group('vumo.helvaran.appointment.rush_clinic_record_list_new.controller')
  .type('controller')
  .name('RushClinicRecordListControllerNew')
  .params(['Router', 'VumoMessageService', 'RushClinicRecordListService', 'VumoListenerRegister'])
  .action((...services) => new RushClinicRecordListControllerNew(...services))
  .build()
