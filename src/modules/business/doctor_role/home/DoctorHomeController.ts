/*
 * Serves the doctor's home page with its menu of functions and the hospital's slides. The menu
 * comes from DoctorHomeService, which may answer from memory; the slides come from
 * HospitalService. Choosing an entry either opens its page or tells why it is closed.
 */
import { isCode } from '@/common/flags'
import { Current } from '@/common/Current'
import { LoadedList } from '@/common/LoadedRecord'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { HospitalService } from '../../hospital/HospitalService'
import { type DoctorMenuEntry, DoctorHomeService } from './DoctorHomeService'

/** Where a doctor begins. */
export class DoctorHomeController extends Scope {
  readonly menu: LoadedList<DoctorMenuEntry>

  constructor(
    private readonly current: Current,
    private readonly router: Router,
    private readonly message: VumoMessageService,
    private readonly hospitals: HospitalService,
    service: DoctorHomeService,
  ) {
    super()
    // The rest arguments hand the list's reply and error callbacks to the service in the order it
    // expects.
    this.menu = new LoadedList('account', (...answers) => service.getDoctorMenuList(...answers), {
      empty: textsOf('doctorHome->MAIN_TAB')('noMenu', '医院暂未开通医生功能'),
    })
  }

  get slides() {
    return this.hospitals.loadAdvData()
  }
  viewHospitalDetail({ id }: { id?: string }) {
    // Does nothing unless a hospital is chosen and the slide has an id.
    if (this.current.hospital.id && id) this.router.go('hospital_detail', { clickedAdvId: id })
  }

  open({ enable, href, disableInfo }: DoctorMenuEntry) {
    // Just code 1 opens the page; an entry with another code stays in the menu and answers with
    // its disableInfo.
    if (isCode(enable, 1)) return void this.router.go(href)
    this.message.message({
      content: disableInfo,
      okText: textsOf('commonText')('iknowMsg', '我知道了'),
    })
  }
}

VumoModule()
  .group('vumo.helvaran.doctor_role.home.controller')
  .type('controller')
  .name('DoctorHomeController')
  .params(['Current', 'Router', 'VumoMessageService', 'HospitalService', 'DoctorHomeService'])
  .action((...services) => new DoctorHomeController(...services))
  .build()
