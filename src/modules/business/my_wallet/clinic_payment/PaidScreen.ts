import type { Current } from '@/common/Current'
import { LoadedRecord } from '@/common/LoadedRecord'
import { leaveScreen, onBack } from '@/common/navigation'
import { openedQuestion, type Owner } from '@/common/owner'
import { askLater } from '@/common/requests'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import type { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import type { AuthenticationService } from '../../center/AuthenticationService'
import type { PaidRow } from './bills'
import type { ClinicPaidService, PaidBills, PaidQuery } from './ClinicPaidService'

interface PaidServices {
  router: Router
  current: Current
  listeners: VumoListenerRegister
  authentication: AuthenticationService
}

/** A hospital needs a moment until it knows of a payment. */
const UNTIL_PAID = 1000

/** What a patient has paid, the newest first. */
export abstract class PaidScreen extends Scope {
  readonly paid: LoadedRecord<PaidBills>
  /** The row that can be read without leaving the list. */
  opened: PaidRow | null = null
  isPulled = false

  constructor(
    readonly query: PaidQuery,
    service: ClinicPaidService,
    protected readonly services: PaidServices,
    readonly state: 'clinicPaid' | 'clinicPaidHos',
    owner: Owner,
  ) {
    super()
    const { router, listeners } = services
    let wait = ['payOrder', 'webPay'].includes(router.behind ?? '') ? UNTIL_PAID : 0
    const question = openedQuestion(query, ['queryObj', 'PHONE_NUMBER', 'patient'], owner)
    this.paid = new LoadedRecord(
      owner,
      (onReply, onError) => {
        const load = () =>
          service.loadData(
            this.asked,
            (bills, message) => {
              if (!onReply({ success: !!bills, message, data: bills })) return
              if (bills) this.show(bills)
              else this.paid.data = null
            },
            onError,
          )
        if (wait) askLater(load, wait)
        else load()
        wait = 0
      },
      { question },
    )
    listeners.regist({ when: 'ENTER', direction: 'back', action: () => this.paid.load() })
    // Behind a payment lies what was paid, not its payment screen.
    onBack(() => {
      const views = { payOrder: 2, webPay: 3 }[router.behind ?? '']
      if (views) router.back(views)
      else leaveScreen()
    })
  }

  /** With what the page adds to the question that it was opened with. */
  protected get asked() {
    return this.query
  }
  protected show({ rows }: PaidBills) {
    this.opened = rows[0] ?? null
  }

  doRefresh() {
    this.isPulled = false
    this.paid.load()
  }
  showInfo(row: PaidRow) {
    this.opened = this.opened === row ? null : row
  }

  /** A bill, or the record of a booking. */
  showRecord({ DEPT_NAME, HOSPITAL_ID, REG_ID, REC_MASTER_ID, IS_ADD, EXTRA_KEY }: PaidRow) {
    const { router } = this.services
    if (DEPT_NAME)
      return router.go('appointment_regist_detil', {
        RECORD: { HOSPITAL_ID, REG_ID },
        ROUTE_STATE: this.state,
      })
    const key = String(IS_ADD) === '1' ? EXTRA_KEY : undefined
    return router.go('paid_record', {
      params: { PLACE: '0', HOSPITAL_ID, REC_MASTER_ID, EXTRA_KEY: key },
    })
  }

  goToAuthentication() {
    const { authentication, current } = this.services
    authentication.openFor(this, current.patient, { onDone: () => this.paid.load() })
  }
}
