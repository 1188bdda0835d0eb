/*
 * Runs the survey of a stay, with the doctor on one side and the hospital on the other.
 * `SurveyMenu` keeps both surveys and decides when to change sides; this class puts a check before
 * a side that is shown for the first time. `choose` leads to `begin`, which asks the subject for
 * its questions, and only then to `open`, which changes the screen. Questions fetched on the way
 * are handed over, so the new `Survey` need not load them again.
 */
import type { Router } from '@/screen_framework/router'
import { textsOf } from '@/common/text'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { HospitalDoctorService } from './HospitalDoctorService'
import { HospitalHospitalService } from './HospitalHospitalService'
import type { InpatientSurveyRecord, StaySurvey } from './stay_survey'
import type { SurveyItem } from './Survey'
import { type OpenedSurvey, type Side, SurveyMenu } from './SurveyMenu'

/** Not every hospital asks about both sides of a stay: `onReady` runs for one that is rated or can be. */
export function prepareSurvey(
  message: VumoMessageService,
  subject: StaySurvey,
  stay: InpatientSurveyRecord,
  onReady: (items?: SurveyItem[]) => void,
) {
  // A rated side is ready without items; its `Survey` then loads what was said.
  if (subject.isRated(stay)) return onReady()
  subject.load(stay, ({ success, message: content, data }) => {
    // Without data the items stay undefined, which makes the `Survey` load them itself.
    if (success) return onReady(data?.items)
    const text = textsOf('commonText')
    message.message({
      title: text('warmTipMsg', '温馨提示'),
      content: content || text('refusedTips', '暂时无法办理，请稍后再试'),
    })
  })
}

/** What a patient says after a stay. */
export class HospitalMenuController extends SurveyMenu<InpatientSurveyRecord> {
  constructor(
    private readonly router: Router,
    private readonly message: VumoMessageService,
    private readonly doctor: HospitalDoctorService,
    private readonly hospital: HospitalHospitalService,
  ) {
    super(router.opened('satisfaction_hospital_menu'), { doctor, hospital })
  }

  /**
   * `this[side]` works because the two constructor fields are named exactly like the values of
   * `Side`. A stay must have been chosen, as its score is read at once.
   */
  protected begin(side: Side) {
    prepareSurvey(this.message, this[side], this.visit!, (items) => super.begin(side, items))
  }
  protected open(side: Side) {
    this.router.go(`satisfaction_hospital_menu.hospital_${side}`)
  }
}

declare module '@/screen_framework/states' {
  interface Opened {
    satisfaction_hospital_menu: OpenedSurvey<InpatientSurveyRecord>
    'satisfaction_hospital_menu.hospital_doctor': OpenedSurvey<InpatientSurveyRecord>
    'satisfaction_hospital_menu.hospital_hospital': OpenedSurvey<InpatientSurveyRecord>
  }
}

VumoModule()
  .group('vumo.helvaran.satisfaction.hospitalMenu.controller')
  .type('controller')
  .name('HospitalMenuController')
  .params(['Router', 'VumoMessageService', 'HospitalDoctorService', 'HospitalHospitalService'])
  .action((...services) => new HospitalMenuController(...services))
  .build()
