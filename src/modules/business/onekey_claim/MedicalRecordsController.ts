/*
 * Lets medical records be photographed and requires at least one photo before the claim goes on.
 * Adding and removing come from ClaimPhotos.
 */
import { PictureService } from '@/common/PictureService'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { ClaimPhotos } from './ClaimPhotos'

declare module '@/screen_framework/states' {
  interface Opened {
    /** How much the step before has gathered. */
    accident_records: { pictureTotal: number }
  }
}

export class MedicalRecordsController extends ClaimPhotos {
  constructor(
    pictures: PictureService,
    private readonly router: Router,
    private readonly message: VumoMessageService,
  ) {
    super(pictures)
  }

  /**
   * With one photo, accident_records opens with pictureTotal 1. With none, the count 0 is falsy,
   * so the patient stays here and is told to add records; the next step has no such check.
   */
  next() {
    const pictureTotal = this.photos.length
    if (pictureTotal) return void this.router.go('accident_records', { pictureTotal })
    this.message.broadcast({ content: textsOf('medical_records')('checkNull', '请添加病历资料') })
  }
}

VumoModule()
  .group('vumo.helvaran.medical_records.controller')
  .type('controller')
  .name('MedicalRecordsController')
  .params(['PictureService', 'Router', 'VumoMessageService'])
  .action((...services) => new MedicalRecordsController(...services))
  .build()
