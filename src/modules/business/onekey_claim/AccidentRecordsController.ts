/*
 * Lets accident papers be photographed, with the photo list kept by ClaimPhotos, and passes their
 * number on to clinic_claim.
 */
import { PictureService } from '@/common/PictureService'
import type { Router } from '@/screen_framework/router'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { ClaimPhotos } from './ClaimPhotos'

declare module '@/screen_framework/states' {
  interface Opened {
    clinic_claim: { pictureTotal: number }
  }
}

export class AccidentRecordsController extends ClaimPhotos {
  readonly opened

  constructor(
    pictures: PictureService,
    private readonly router: Router,
  ) {
    super(pictures)
    this.opened = router.opened('accident_records')
  }

  /** Not every claim follows an accident. */
  next() {
    // An empty list also goes on, as pictureTotal 0, whereas medical_records holds the patient
    // back until there is at least one photo.
    this.router.go('clinic_claim', { pictureTotal: this.photos.length })
  }
}

VumoModule()
  .group('vumo.helvaran.accident_records.controller')
  .type('controller')
  .name('AccidentRecordsController')
  .params(['PictureService', 'Router'])
  .action((...services) => new AccidentRecordsController(...services))
  .build()
