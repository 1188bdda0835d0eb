import { leaveScreen, onBack } from '@/common/navigation'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { HealthArchive } from './HealthArchive'
import './MyHealthInformationController'
import './MyPersonalInformationController'
import './TreatmentInformationListController'

declare module '@/screen_framework/states' {
  interface Opened {
    my_health_archive: {
      /** The tab that the archive opens on; it follows the user. */
      BACK_ID?: string
      /** Which visits are listed: 0 of the clinic, 1 stays. */
      isInhospital?: 0 | 1
    }
  }
}

const TABS = ['my_personal_information', 'my_health_information', 'treatment_information_list']

/** The regional health record: who somebody is, what they went through, and their visits. */
export class MyHealthArchiveController extends Scope {
  readonly opened

  constructor(router: Router, archive: HealthArchive) {
    super()
    this.opened = router.opened('my_health_archive')
    onBack(() => {
      if (archive.isPartnerPage && window.myObject) window.myObject.goBack()
      else leaveScreen()
    })
  }

  get tab() {
    return Math.max(0, TABS.indexOf(this.opened.BACK_ID ?? ''))
  }
  set tab(index: number) {
    this.opened.BACK_ID = TABS[index]
  }
}

VumoModule()
  .group('vumo.helvaran.health.archive.my.health.archive.controller')
  .type('controller')
  .name('MyHealthArchiveController')
  .params(['Router', 'HealthArchive'])
  .action((...services) => new MyHealthArchiveController(...services))
  .build()
