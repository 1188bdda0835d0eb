/*
 * Shared ground for campaign pages. The first layer tells from the launch parameters whether the
 * visitor came by a link, and in that case sends the back step to the home tab. The second layer
 * turns a doctor card into the parameters of doctor_info and lets the hospital service run that
 * navigation. Subclasses supply the cards and call goHomeOnBack themselves if they want it.
 */
import { Current } from '@/common/Current'
import { onBack } from '@/common/navigation'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import type { DoctorRecord } from '../appointment/booking'
import { HospitalSwitchService } from '../hospital/HospitalSwitchService'

/** A doctor whom a campaign presents. */
export interface CampaignDoctorCard {
  name: string
  title: string
  /** "1" a man, "2" a woman. */
  sex: string
  doctorCode: string
  dept: string
  deptCode: string
  hospital: string
  hospitalId: number
  isOnline: string
  photo: string
  feature: string
  /** What the doctor is good at. */
  labels: string[]
}

/** A page of a campaign; who has come by a link has nothing behind it. */
export abstract class Campaign extends Scope {
  constructor(
    protected readonly current: Current,
    protected readonly router: Router,
  ) {
    super()
  }

  protected get isLaunched() {
    return Object.keys(this.current.launch).length > 0
  }
  protected goHomeOnBack() {
    // Without launch parameters no handler is registered here.
    if (this.isLaunched) onBack(() => this.goHome())
  }
  goHome() {
    this.router.go('home->MAIN_TAB')
  }
}

/** One that leads to doctors. */
export abstract class CampaignDoctors extends Campaign {
  abstract readonly cards: CampaignDoctorCard[]

  constructor(
    current: Current,
    router: Router,
    private readonly hospitals: HospitalSwitchService,
  ) {
    super(current, router)
  }

  /**
   * `more` is spread last, so a field in it replaces the same field taken from the card.
   */
  openDoctor(card: CampaignDoctorCard, more: DoctorRecord & { USER_VS_ID?: string } = {}) {
    const department = {
      DEPT_CODE: card.deptCode,
      DEPT_NAME: card.dept,
      IS_ONLINE: card.isOnline,
      DOCTOR_NAME: card.name,
      DOCTOR_TITLE: card.title,
      HOSPITAL_NAME: card.hospital,
    }
    // Cards hold the id as a number while the current hospital has it as text: 2201 becomes
    // "2201".
    const HOSPITAL_ID = String(card.hospitalId)
    this.hospitals.openIn(HOSPITAL_ID, () =>
      this.router.go('doctor_info', {
        doctorInfo: {
          ...department,
          HOSPITAL_ID,
          DOCTOR_CODE: card.doctorCode,
          DOCTOR_DESC: card.feature,
          DOCTOR_PIC_PATH: card.photo,
          DOCTOR_SEX: card.sex,
          ...more,
        },
        SELECT_DEPTGROUPDATA: department,
        activeTab: 1,
      }),
    )
  }
}
