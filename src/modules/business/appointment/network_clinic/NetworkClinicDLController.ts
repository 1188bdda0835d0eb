/*
 * Lists the doctors of network clinics, either of one hospital or of all, and opens the one that
 * is chosen. The hospital is settled once, in the constructor, from the page's parameters and the
 * page behind it; each load of the list then asks for the same one.
 */
import { Current } from '@/common/Current'
import { LoadedList } from '@/common/LoadedRecord'
import { textsOf } from '@/common/text'
import {
  type ConsultDoctorRow,
  NETWORK_CLINIC,
  openConsultDoctor,
} from '@/modules/business/consultation/consult_doctor'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { NetWorkClinicService } from './NetWorkClinicService'

declare module '@/screen_framework/states' {
  interface Opened {
    /** Absent: the doctors of all hospitals. */
    network_clinic_dl: { hospitalId?: string }
  }
}

/** Doctors who see patients in their network clinic. */
export class NetworkClinicDLController extends Scope {
  readonly doctors: LoadedList<ConsultDoctorRow>

  constructor(router: Router, current: Current, service: NetWorkClinicService) {
    super()
    const isFromHome = router.behind === 'home->MAIN_TAB'
    // A hospital that was passed wins. Without one, the way from the home tab means the current
    // hospital, and from elsewhere hospitalId stays undefined, which asks for all hospitals.
    const { hospitalId = isFromHome ? current.hospital.id : undefined } = router.opened('network_clinic_dl')
    this.doctors = new LoadedList(
      'opened',
      (onReply, onError) => service.getDoctorListByClinic(hospitalId, onReply, onError),
      { empty: textsOf('network_clinic_dl')('none', '暂无网络门诊医生') },
    )
  }

  /**
   * NETWORK_CLINIC tells the shared function for consulting doctors which service the patient came
   * for.
   */
  goToDoctorInfo(doctor: ConsultDoctorRow) {
    openConsultDoctor(doctor, NETWORK_CLINIC)
  }
}

VumoModule()
  .group('vumo.helvaran.appointment.network_clinic_dl.controller')
  .type('controller')
  .name('NetworkClinicDLController')
  .params(['Router', 'Current', 'NetWorkClinicService'])
  .action((...services) => new NetworkClinicDLController(...services))
  .build()
