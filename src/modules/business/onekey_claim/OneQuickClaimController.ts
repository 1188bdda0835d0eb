/*
 * Gathers the basics of a claim: insurer, visit date and patient. The insurers are loaded through
 * OneQuickClaimService, and the first is preselected once its reply is accepted. Coming back to
 * the screen resets the date, and next() opens medical_records only when date and patient name are
 * there.
 */
import { now } from '@/common/dates'
import { Current } from '@/common/Current'
import { isSameId } from '@/common/flags'
import { LoadedList } from '@/common/LoadedRecord'
import { EXPERIENCE_HOSPITAL } from '@/common/records'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { OneQuickClaimService } from './OneQuickClaimService'

/**
 * Worked out at each call, so a screen left open past midnight gets the new day when it is entered
 * again.
 */
const today = () => now().format('YYYY/MM/DD')

/** What an insurance claim is about: the first step of gathering its papers. */
export class OneQuickClaimController extends Scope {
  readonly companies: LoadedList<string>
  company = ''
  visitDate = today()

  constructor(
    private readonly router: Router,
    readonly current: Current,
    private readonly message: VumoMessageService,
    service: OneQuickClaimService,
    listeners: VumoListenerRegister,
  ) {
    super()
    this.companies = new LoadedList('everybody', (onReply, onError) =>
      service.getComPany((reply) => {
        // onReply tells whether the list has taken the reply; one that it turns down must not
        // change the chosen company. A list without names leaves the company empty.
        if (onReply(reply)) this.company = reply.data?.[0] ?? ''
      }, onError),
    )
    listeners.regist({ when: 'ENTER', direction: 'back', action: () => this.comeBack() })
  }

  private comeBack() {
    this.visitDate = today()
    // Only the example hospital loads its insurers again on return, and not when the router has
    // custom_patient ahead. A reload also puts the choice back to the first name.
    const isExample = isSameId(this.current.hospital.id, EXPERIENCE_HOSPITAL)
    if (isExample && this.router.ahead !== 'custom_patient') this.companies.load()
  }

  /** A visit can lie as far back as a claim can be made. */
  get years() {
    // In the year 2030 this gives "2012->2030".
    const year = now().year()
    return `${year - 18}->${year}`
  }

  goCustomPatient() {
    this.router.go('custom_patient')
  }
  next() {
    // The company is not among the conditions: an empty insurer list does not hold the patient
    // back.
    if (this.visitDate && this.current.patient.OFTEN_NAME) return void this.router.go('medical_records')
    const content = textsOf('one_quick_claim')('checkNull', '基本资料填写不完整')
    this.message.broadcast({ content })
  }
}

VumoModule()
  .group('vumo.helvaran.one_quick_claim.controller')
  .type('controller')
  .name('OneQuickClaimController')
  .params(['Router', 'Current', 'VumoMessageService', 'OneQuickClaimService', 'VumoListenerRegister'])
  .action((...services) => new OneQuickClaimController(...services))
  .build()
