/*
 * Feeds the shared text screen with one advert, named by the id that the opening screen passed
 * along. `HospitalText` calls the loader given to `super`; the answer's markup goes through
 * `withPhoneLinks` before it is handed on.
 */
import { Current } from '@/common/Current'
import type { Router } from '@/screen_framework/router'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { type AdvertDetail, HospitalDetailService } from './HospitalDetailService'
import { HospitalText } from './HospitalText'
import { withPhoneLinks } from './phone_links'

declare module '@/screen_framework/states' {
  interface Opened {
    hospital_detail: { clickedAdvId?: string }
  }
}

/** The text behind a picture of the home tab. */
export class HospitalDetailController extends HospitalText<AdvertDetail> {
  constructor(current: Current, router: Router, service: HospitalDetailService) {
    // Read once while the screen is built, so the loader keeps this id for the life of the screen.
    const { clickedAdvId } = router.opened('hospital_detail')
    super(current, router, (_, onReply, onError) => {
      // Opened without an id, the screen gets a successful but empty answer and no request is
      // sent.
      if (!clickedAdvId) return onReply({ success: true, data: null })
      service.loadHospitalDetail(
        '',
        clickedAdvId,
        ({ data, ...reply }) => {
          const ADV_HOSPITAL_INTRO = withPhoneLinks(data?.ADV_HOSPITAL_INTRO)
          // A missing record is passed on as it is; otherwise a copy carries the new markup and
          // the received record stays unchanged.
          onReply({ ...reply, data: data && { ...data, ADV_HOSPITAL_INTRO } })
        },
        onError,
      )
    })
  }
}

VumoModule()
  .group('vumo.helvaran.hospital.hospital_detail.controller')
  .type('controller')
  .name('HospitalDetailController')
  .params(['Current', 'Router', 'HospitalDetailService'])
  .action((...services) => new HospitalDetailController(...services))
  .build()
