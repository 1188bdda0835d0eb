/*
 * Shows an account's visits page by page and decides which buttons each one gets. The list comes
 * from MyConvenienceClinicService through PagedRows, while opening, rating and chatting are handed
 * to the router, RecordDeeds and PurchaseMedinceService. The rules for buttons read only the
 * visit's own flags and codes, so they are right again as soon as the list is reloaded.
 */
import { isCode, isOn } from '@/common/flags'
import { PagedRows } from '@/common/PagedRows'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { RecordDeeds } from '../RecordDeeds'
import { MyConvenienceClinicService } from './MyConvenienceClinicService'
import { type OnlineClinicRecord, ratedVisit, stateOfVisit } from './online_visit'
import { PurchaseMedinceService } from './PurchaseMedinceService'

/** All visits in network clinics, each with what is to be done about it. */
export class MyConvenienceClinicController extends Scope {
  readonly visits: PagedRows<OnlineClinicRecord>
  private readonly deeds = new RecordDeeds(this, 'my_convenience_clinic')

  constructor(
    private readonly router: Router,
    service: MyConvenienceClinicService,
    private readonly doctors: PurchaseMedinceService,
    listeners: VumoListenerRegister,
  ) {
    super()
    // The answer object goes straight to the service, which reports rows, refusals and failures to
    // it.
    this.visits = new PagedRows('person', (page, answer) => service.getConvenienceClinicList(page, answer))
    // What was done on the page just left may have changed a visit's status or flags, so coming
    // back loads the list again.
    listeners.regist({ when: 'ENTER', direction: 'back', action: () => this.visits.load() })
  }

  open(visit: OnlineClinicRecord) {
    const { REG_ID, HOSPITAL_ID } = visit
    // stateOfVisit chooses the page from the visit; whichever it is gets the same two ids.
    this.router.go(stateOfVisit(visit), { REG_ID, HOSPITAL_ID })
  }

  /** The doctor does not know yet what the patient needs. */
  isToApply(visit: OnlineClinicRecord) {
    return isCode(visit.ONLINE_BUSINESS_TYPE, 1) && isCode(visit.ONLINE_BUSINESS_STATUS, 0)
  }
  /**
   * The same type as in isToApply but status 2 in place of 0, so a visit is never both.
   */
  isPrescribed(visit: OnlineClinicRecord) {
    return isCode(visit.ONLINE_BUSINESS_TYPE, 1) && isCode(visit.ONLINE_BUSINESS_STATUS, 2)
  }
  /**
   * Tells whether a visit has any button at all. One flag that is on is enough, and so is either
   * state of a type 1 visit: with all flags off, type 1 and status 2 still give true, status 1
   * gives false.
   */
  showButton(visit: OnlineClinicRecord) {
    const { SUGGEST_FLAG, COMMENT_FLAG, CONTACT_DOCTOR_FLAG } = visit
    const isFlagged = [SUGGEST_FLAG, COMMENT_FLAG, CONTACT_DOCTOR_FLAG].some(isOn)
    return isFlagged || this.isToApply(visit) || this.isPrescribed(visit)
  }

  /**
   * The visit is first turned by ratedVisit into the record that goToComment takes.
   */
  goToComment(visit: OnlineClinicRecord) {
    this.deeds.goToComment(ratedVisit(visit))
  }
  chatWithDoctor({ HOSPITAL_ID, DEPT_CODE, DOCTOR_CODE }: OnlineClinicRecord) {
    this.doctors.chatWithDoctor({
      hospitalId: String(HOSPITAL_ID),
      deptCode: DEPT_CODE,
      doctorCode: DOCTOR_CODE,
    })
  }
}

// The order of params is that of the constructor; a change to one needs the same change to the
// other.
VumoModule()
  .group('vumo.helvaran.appointment.my_convenience_clinic.controller')
  .type('controller')
  .name('MyConvenienceClinicController')
  .params(['Router', 'MyConvenienceClinicService', 'PurchaseMedinceService', 'VumoListenerRegister'])
  .action((...services) => new MyConvenienceClinicController(...services))
  .build()
