import type { Router } from '@/screen_framework/router'
import type { HospitalSwitchService } from '../hospital/HospitalSwitchService'

/** For the choice of another hospital: its departments are shown; from one that takes no bookings the way leads home. */
export const bookElsewhere = (router: Router, hospitals: HospitalSwitchService) => ({
  onChosen: () =>
    hospitals.openBookingIn(
      undefined,
      () => router.returnTo('appointment'),
      () => router.go('home->MAIN_TAB'),
    ),
})
