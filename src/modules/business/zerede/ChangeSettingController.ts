/*
 * Lets the user enter the visit numbers of the current patient at the current hospital. The form
 * works on `inputBothCard`, a copy of what the cache holds, and submit writes it back under the
 * same hospital and patient. ZeredeService is shared with the screen that follows: it says which
 * numbers are wanted and receives the mark that the user comes from here.
 */
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { Current } from '@/common/Current'
import { followPerson } from '@/common/follow_person'
import { LoadedList } from '@/common/LoadedRecord'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { CommPatientDetailService } from '../center/CommPatientDetailService'
import { ChangeSettingService, type OpenedFunction } from './ChangeSettingService'
import { digitsOf, keepNumbers, noNumbers, numbersOf, type VisitNumbers } from './visits'
import { ZeredeService } from './ZeredeService'

/** The numbers by which the current hospital finds its own records of the patient. */
export class ChangeSettingController extends Scope {
  inputBothCard: VisitNumbers
  readonly showOpened: LoadedList<OpenedFunction>

  constructor(
    private readonly router: Router,
    readonly current: Current,
    private readonly caches: CacheServiceBus,
    private readonly visits: ZeredeService,
    private readonly patients: CommPatientDetailService,
    service: ChangeSettingService,
  ) {
    super()
    this.inputBothCard = this.entered
    this.showOpened = new LoadedList('hospital', (...answers) => service.queryOpenedFunction(...answers))
    // When the person changes, the form is filled again from the cache, so that the numbers of one
    // patient are not kept for another.
    followPerson({ forget: () => (this.inputBothCard = this.entered) })
  }
  /** What was entered for this patient at this hospital before. */
  private get entered() {
    const { hospital, patient } = this.current
    // The copy keeps typing away from the cached object: until submit, leaving the screen discards
    // the changes. Without an entry the form starts with noNumbers.
    return { ...(numbersOf(this.caches, hospital.id, patient.USER_VS_ID) ?? noNumbers()) }
  }

  /** Which numbers the hospital asks for: card, stay, invoice. Until it has said so, or when it needs none, all. */
  get wanted() {
    // The digits 1, 0, 1 ask for the first and the third number. Digits after the third are
    // ignored, and if none of the three is 1, all fields show.
    const wanted = digitsOf(this.visits.isShowTipType)
      .slice(0, 3)
      .map((digit) => digit === '1')
    return wanted.includes(true) ? wanted : [true, true, true]
  }

  submit() {
    const { hospital, patient } = this.current
    keepNumbers(this.caches, hospital.id, patient.USER_VS_ID, this.inputBothCard)
    // The numbers and the mark are set before navigating, so that the next screen finds both when
    // it appears.
    this.visits.isFromChangeSetting = true
    // With no screen behind this one there is nothing to return to, so the guide tab is opened
    // instead.
    if (this.router.behind) this.router.back()
    else this.router.go('zerede->MAIN_TAB.medicalGuide')
  }

  modifyPatient() {
    this.patients.editPatient(this.current.patient)
  }
}

VumoModule()
  .group('vumo.helvaran.changeSetting.controller')
  .type('controller')
  .name('ChangeSettingController')
  .params([
    'Router',
    'Current',
    'CacheServiceBus',
    'ZeredeService',
    'CommPatientDetailService',
    'ChangeSettingService',
  ])
  .action((...services) => new ChangeSettingController(...services))
  .build()
