/*
 * Presents one disease: the start of its description, doctors who can be asked about it, and the
 * departments of the city that treat it. The departments come from `SameCityScreen`, while the
 * texts and the doctors are loaded here. The constructor reads the opened record, hands the
 * disease to the base class, and then requests the doctors by the department groups that the
 * disease carries. Opening a doctor or the longer list of doctors is recorded with the monitor
 * first.
 */
import { HttpServiceBus } from '@/app/HttpServiceBus'
import { OperationMonitor } from '@/app/services/OperationMonitor'
import { Current } from '@/common/Current'
import { LoadedList } from '@/common/LoadedRecord'
import { shorten, textIn } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { type ConsultDoctorRow, openConsultDoctor } from '../consultation/consult_doctor'
import { HospitalSwitchService } from '../hospital/HospitalSwitchService'
import type { DiseaseText } from '../multiplequery/DiseaseInfoQueryService'
import { NearbyHospitalService } from '../surrounding_hospital/NearbyHospitalService'
import type { Figure } from './BODY_POSITION'
import { DiseaseGuideService, type TriageDisease } from './DiseaseGuideService'
import { SameCityScreen } from './SameCityScreen'
import { TriageSelectDeptService } from './TriageSelectDeptService'

declare module '@/screen_framework/states' {
  interface Opened {
    diagnosticInfo: { figure: Figure; disease: TriageDisease }
  }
}

/** A doctor who can be asked about the disease. */
interface TopDoctor extends ConsultDoctorRow {
  seniorDeptCode: string
  seniorDeptName?: string
}

/**
 * Number of doctors on the screen itself; a fifth one makes `hasMoreDoctors` true.
 */
const SHOWN = 4
const PAGE = 'diagnosticInfo'

/** What a disease is, who can be asked about it and where it is treated. */
export class DiagnosticInfoController extends SameCityScreen {
  readonly texts: LoadedList<DiseaseText>
  doctors: TopDoctor[] = []

  constructor(
    router: Router,
    current: Current,
    hospitals: HospitalSwitchService,
    nearby: NearbyHospitalService,
    message: VumoMessageService,
    service: TriageSelectDeptService,
    guide: DiseaseGuideService,
    private readonly http: HttpServiceBus,
    private readonly monitor: OperationMonitor,
  ) {
    // Read into locals because `this` cannot be used before `super`.
    const { disease, figure } = router.opened(PAGE)
    // No city is passed, so the base class takes that of the current hospital.
    super({ disease }, router, current, hospitals, nearby, message, service)
    this.texts = new LoadedList('everybody', (onReply, onError) =>
      guide.loadDiseaseInfo(disease ?? {}, figure, onReply, onError),
    )
    // Has to come after `super`, which sets the `disease` that the request is built from.
    this.getTopDoctor()
  }

  /** The beginning of the first chapter, as much as a narrow or a wide screen has room for. */
  get summary() {
    // Width 320 gives 35, 360 gives 45 and 376 gives 50. The width is read on each access and not
    // stored.
    const length = innerWidth <= 320 ? 35 : innerWidth <= 375 ? 45 : 50
    return shorten(textIn(this.texts.data?.[0]?.liInfo), length)
  }
  get shownDoctors() {
    return this.doctors.slice(0, SHOWN)
  }
  get hasMoreDoctors() {
    return this.doctors.length > SHOWN
  }

  readAll() {
    // The texts may not have arrived or the disease may be missing; the detail screen then gets an
    // empty list or an empty name.
    const { diseaseName = '' } = this.disease ?? {}
    this.router.go('diagnosticDetail', { diseaseName, diseaseInfo: this.texts.data ?? [] })
  }

  showMoreDoctors() {
    // Needs at least one doctor, as taking the first of an empty list throws. The department of
    // that first doctor is preselected in the full list.
    const [{ seniorDeptCode: code, seniorDeptName: name }] = this.doctors
    this.monitor.record('recommendDoctor', PAGE)
    this.router.go('consult_doctor_list', { defaultDept: { code, name } })
  }

  ask(doctor: TopDoctor) {
    this.monitor.record('recommendDoctor', PAGE)
    openConsultDoctor(doctor)
  }

  private getTopDoctor() {
    const groups = (this.disease?.senior ?? []).map(({ seniorId }) => seniorId)
    // Groups count up to the first null, and what follows it is dropped: ['12', null, '15'] leaves
    // ['12'], and a null in front leaves nothing.
    const known = groups.includes(null) ? groups.slice(0, groups.indexOf(null)) : groups
    // Without a group there is nothing to ask for, and `doctors` stays empty.
    if (!known.length) return
    this.http.connect<{ doctorList?: TopDoctor[] } | null>({
      url: 'third:pay_consult/getConsultDoctorsBySeniorIds',
      params: { seniorDeptCodes: [...new Set(known)].join(',') },
      showLoading: false,
      refusal: 'TOAST',
      onSuccess: ({ data }) => {
        this.doctors = data?.doctorList ?? []
        // A visit is counted when there are doctors to show, not for an empty answer.
        if (this.doctors.length) this.monitor.record('countRecommendDoctorVisit', 'recommendDoctorInfo')
      },
    })
  }
}

VumoModule()
  .group('vumo.helvaran.DiagnosticInfo.controller')
  .type('controller')
  .name('DiagnosticInfoController')
  .params([
    'Router',
    'Current',
    'HospitalSwitchService',
    'NearbyHospitalService',
    'VumoMessageService',
    'TriageSelectDeptService',
    'DiseaseGuideService',
    'HttpServiceBus',
    'OperationMonitor',
  ])
  .action((...services) => new DiagnosticInfoController(...services))
  .build()
