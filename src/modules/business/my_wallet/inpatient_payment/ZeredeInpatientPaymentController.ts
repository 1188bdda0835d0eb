/*
 * Shows one stay that comes from a notice, from another page or, with neither, from the current
 * patient. What the opened state holds decides both whose data it is and how it is fetched.
 * Ownership is checked at every load before anything is given out or requested, and the result is
 * always a stay together with whether its balance is shown.
 */
import { LoadedRecord } from '@/common/LoadedRecord'
import { exact } from '@/common/money'
import { openedFor } from '@/common/owner'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { InpatientPaymentService } from './InpatientPaymentService'
import type { FeeDay, Stay } from './stays'

declare module '@/screen_framework/states' {
  interface Opened {
    zerede_inpatient_payment: {
      /** What a notice says of the stay. */
      messageCenterParams?: Record<string, unknown>
      /** Or the notice itself. */
      messageId?: string
      /** Or the stay itself. */
      stay?: Stay
    }
  }
}

/** The fees of the stay that a notice is about. */
export class ZeredeInpatientPaymentController extends Scope {
  readonly found: LoadedRecord<{ stay: Stay; showsBalance: boolean }>
  readonly isOwn: () => boolean

  constructor(
    private readonly router: Router,
    service: InpatientPaymentService,
  ) {
    super()
    const opened = router.opened('zerede_inpatient_payment')
    const { messageCenterParams, messageId, stay } = opened
    const isOfNotice = !!(messageCenterParams || messageId)
    this.isOwn = openedFor(isOfNotice ? 'account' : stay ? 'patient' : 'everybody', opened)
    this.found = new LoadedRecord(isOfNotice || stay ? 'opened' : 'patient', (onReply, onError) => {
      // For somebody else the load ends well but empty, without a request, so no error appears and
      // no foreign stay either.
      if (!this.isOwn()) return onReply({ success: true, data: null })
      // A stay that was handed over needs no request. Its balance is shown if BALANCE can be read
      // as an amount.
      if (stay) return onReply({ success: true, data: { stay, showsBalance: !!exact(stay.BALANCE) } })
      // A messageId comes first even if parameters were given too. With neither, undefined goes to
      // the service, which then asks for the present stay.
      if (!messageId) return service.loadZeredePayData(messageCenterParams, onReply, onError)
      // Two requests in a row: the message yields the parameters, and these find the stay. Either
      // may fail, so both get onError.
      service.loadData(
        messageId,
        (parameters) => service.loadZeredePayData(parameters, onReply, onError),
        onError,
      )
    })
  }

  goDetailRecord(detailItem: FeeDay) {
    this.router.go('inpatient_payment_detail', { detailItem })
  }
}

VumoModule()
  .group('vumo.helvaran.myWallet.zeredeInpatientPayment.controller')
  .type('controller')
  .name('ZeredeInpatientPaymentController')
  .params(['Router', 'InpatientPaymentService'])
  .action((...services) => new ZeredeInpatientPaymentController(...services))
  .build()
