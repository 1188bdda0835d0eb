/*
 * Shows the stays of the patient at one hospital, which is held in the opened state of the screen
 * and not in Current, so that looking elsewhere leaves the current hospital alone. The loader
 * takes hospital and numbers from that state. changeHospital hands new ones to the router, either
 * directly or by way of the form in inpatient_general_query, and coming back to the screen loads
 * again.
 */
import { Current } from '@/common/Current'
import { isCode } from '@/common/flags'
import { LoadedRecord } from '@/common/LoadedRecord'
import { openedQuestion } from '@/common/owner'
import type { HospitalRow } from '@/common/records'
import { onBack } from '@/common/navigation'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { AddCardForm } from '../../frequent_info/AddCardForm'
import { InpatientPaidService, type StayForm, type StayNumbers } from './InpatientPaidService'
import type { Stay } from './stays'

declare module '@/screen_framework/states' {
  interface Opened {
    inpatient_general: {
      /** Whose stays are shown; the current hospital stays what it is. */
      hospital?: Pick<HospitalRow, 'HOSPITAL_ID' | 'HOSPITAL_NAME'>
      queryObj?: StayNumbers
    }
    inpatient_general_query: { hospital: HospitalRow; form: StayForm }
  }
}

/** All stays of the patient at one hospital. */
export class InpatientGeneralController extends Scope {
  readonly opened
  readonly all: LoadedRecord<{ stays: Stay[]; buttonText?: string; bottomTip?: string }>
  isPulled = false

  constructor(
    private readonly router: Router,
    readonly current: Current,
    private readonly service: InpatientPaidService,
    listeners: VumoListenerRegister,
  ) {
    super()
    this.opened = router.opened('inpatient_general')
    const { id, name } = current.hospital
    // A hospital that came with the opening is kept; without one the current hospital is written
    // into the state, so the loader and hospitalName read the same source.
    this.opened.hospital ??= { HOSPITAL_ID: id, HOSPITAL_NAME: name }
    this.all = new LoadedRecord(
      'patient',
      (onReply, onError) => {
        // Read at each load and not once, so that a later load asks with the numbers that stand
        // there by then.
        const { hospital, queryObj = {} } = this.opened
        service.loadAll(
          hospital?.HOSPITAL_ID,
          queryObj,
          (reply) => {
            // Where the reply was taken but is no success, the stays of an earlier load must not
            // remain. loadAll reports an answer without stays as no success, so that case ends
            // here too.
            if (onReply(reply) && !reply.success) this.all.data = null
          },
          onError,
        )
      },
      { question: openedQuestion(this.opened, ['queryObj'], 'patient') },
    )
    listeners.regist({ when: 'ENTER', direction: 'back', action: () => this.all.load() })
    onBack(() => router.go('zerede->MAIN_TAB.medicalGuide'))
  }

  get hospitalName() {
    return this.opened.hospital?.HOSPITAL_NAME
  }

  doRefresh() {
    this.isPulled = false
    this.all.load()
  }

  /** Shows the stays at another hospital, once that has said by what it finds them. */
  changeHospital() {
    const { router, service } = this
    // Carries the hospital's answer from beforeChoice to onChosen, and each further answer
    // replaces it.
    let type: Parameters<Parameters<InpatientPaidService['queryType']>[1]>[0] = {}
    router.go('patient_card_hospital', {
      form: new AddCardForm(this.current.hospital),
      beforeChoice: ({ HOSPITAL_ID }, choose) =>
        service.queryType(HOSPITAL_ID, (answer) => {
          type = answer
          // Called from within the answer, after type is set; called earlier, onChosen could
          // decide by the empty object or by the answer of another hospital.
          choose()
        }),
      onChosen: (hospital) => {
        // With 0 the form comes first and gets the answer to know its fields. Otherwise the stays
        // are shown at once, with queryObj cleared, because numbers typed for one hospital do not
        // fit another.
        if (isCode(type.SHOW_INPUT_VIEW, 0)) {
          router.makeBehindCurrent()
          router.go('inpatient_general_query', { hospital, form: type })
        } else router.returnTo('inpatient_general', { hospital, queryObj: undefined })
      },
    })
  }

  /** A stay that goes on has its days, one that is over its items. */
  showDetail(stay: Stay) {
    // Either sign is enough: a stay with DETAIL_DATA and no DISCHARGE_DATE also opens as one that
    // is over.
    const isOver = stay.DISCHARGE_DATE || stay.DETAIL_DATA
    this.router.go(isOver ? 'inpatient_paid_detail' : 'zerede_inpatient_payment', { stay })
  }
}

VumoModule()
  .group('vumo.helvaran.myWallet.inpatientGeneral.controller')
  .type('controller')
  .name('InpatientGeneralController')
  .params(['Router', 'Current', 'InpatientPaidService', 'VumoListenerRegister'])
  .action((...services) => new InpatientGeneralController(...services))
  .build()
