/*
 * Offers a fixed set of doctor cards and opens the chosen doctor with the current patient's
 * USER_VS_ID added. The base class changes the hospital and does the navigation, so only the extra
 * field is decided here.
 */
import { Current } from '@/common/Current'
import type { Router } from '@/screen_framework/router'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { HospitalSwitchService } from '../hospital/HospitalSwitchService'
import { womenDoctors } from './campaign_cards'
import { type CampaignDoctorCard, CampaignDoctors } from './CampaignDoctors'

/** Doctors of gynaecology and obstetrics. */
export class AdvertisementsController extends CampaignDoctors {
  readonly cards = womenDoctors

  override openDoctor(card: CampaignDoctorCard) {
    // Read at the moment of the choice, not at construction.
    super.openDoctor(card, { USER_VS_ID: this.current.patient.USER_VS_ID })
  }
}

VumoModule()
  .group('vumo.helvaran.advertisements.controller')
  .type('controller')
  .name('AdvertisementsController')
  .params(['Current', 'Router', 'HospitalSwitchService'])
  .action(
    (current: Current, router: Router, hospitals: HospitalSwitchService) =>
      new AdvertisementsController(current, router, hospitals),
  )
  .build()
