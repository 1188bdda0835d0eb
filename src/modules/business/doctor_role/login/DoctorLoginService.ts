/*
 * Knows which doctor an account acts as and moves it into that role and out again. Nothing of this
 * is stored in the service itself: the getter reads the current user, and take writes the cached
 * user, the cached patient and the role in AppScope together. A screen first gets a code from
 * validateDoctorUser or getVirtualDoctorCode and then passes it to enterRole.
 */
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { ServerResult } from '@/app/HttpServiceBusService'
import { DOCTOR_ROLE } from '@/app/tabs'
import { Current } from '@/common/Current'
import { isSameId } from '@/common/flags'
import { type Code, EXPERIENCE_HOSPITAL } from '@/common/records'
import type { Router } from '@/screen_framework/router'
import type { AppScope } from '@/vumo_framework/AppScope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { HospitalService } from '../../hospital/HospitalService'
import { RsaUtilService } from '../../login/RsaUtilService'

/**
 * Shared with other services of the doctor role; the op parameter tells the requests apart.
 */
export const DOCTORS = '/patientwords/action/PatientWordsActionC.jspx'
const VIRTUAL_DOCTOR = 'HV01'
const ORDINARY_ROLE = 4
const { CURRENT_CUSTOM_PATIENT, CURRENT_USER_RECORD } = CACHE_CONSTANTS.MEMORY_CACHE

interface DoctorLogin {
  /** 1: the first password has to be replaced. */
  IS_INIT?: Code | null
  DOCTOR_CODE?: string
  DOCTOR_PHONE?: string
}

/** Which doctor an account acts as. */
export class DoctorLoginService {
  constructor(
    private readonly current: Current,
    private readonly caches: CacheServiceBus,
    private readonly appScope: AppScope,
    private readonly router: Router,
    private readonly http: HttpServiceBus,
    private readonly rsa: RsaUtilService,
    private readonly hospitals: HospitalService,
  ) {}

  /** The doctor of now and their hospital. It stays when the app turns to another one, where the code may be somebody else's. */
  get doctor() {
    // An empty code means that the account is no doctor, which is also how leaveRole leaves it.
    const { DOCTOR_CODE = '', DOCTOR_HOSPITAL_ID = '', VIRTUAL_DOCTOR_FLAG } = this.current.user
    return { code: DOCTOR_CODE, hospitalId: DOCTOR_HOSPITAL_ID, isVirtual: !!VIRTUAL_DOCTOR_FLAG }
  }

  /** 0 a doctor of the current hospital, 1 a doctor of another one, 2 no doctor. */
  checkIsBindingDoctor(): 0 | 1 | 2 {
    const { code, hospitalId } = this.doctor
    // Tested first, because without a doctor there is no hospital to compare. A doctor of 2101
    // gets 0 while the app shows 2101, and 1 once it shows another.
    if (!code) return 2
    return isSameId(hospitalId, this.current.hospital.id) ? 0 : 1
  }

  /** Without a code there is none to try. */
  getVirtualDoctorCode(hospitalId: string, onCode: (code?: string) => void) {
    // Calls back before the method returns, so callers must be ready for the answer at once. The
    // experience hospital alone is asked for a code of its own, and may have none.
    if (hospitalId !== EXPERIENCE_HOSPITAL) return onCode(VIRTUAL_DOCTOR)
    this.hospitals.getParamValueByName<{ VIRTUAL_DOCTOR?: string }>(
      hospitalId,
      'VIRTUAL_DOCTOR',
      ({ data }) => onCode(data?.VIRTUAL_DOCTOR),
    )
  }

  validateDoctorUser(
    hospitalId: string,
    code: string,
    password: string,
    onReply: (reply: ServerResult<DoctorLogin | null>) => void,
  ) {
    // Changes no role: the account becomes a doctor when the caller hands the answered code to
    // enterRole.
    this.http.connect<DoctorLogin | null>({
      url: DOCTORS,
      params: {
        op: 'validateDoctorUserNew',
        DOCTOR_USER: code,
        HOSPITAL_ID: hospitalId,
        DOCTOR_PASSWORD: this.rsa.getRsaResult(password),
        DOCTOR_SOURCE: '1',
      },
      onSuccess: onReply,
    })
  }

  enterRole(code: string, hospitalId: string, isVirtual: boolean) {
    // The role is written before the router goes, so that the doctor's home already finds the new
    // doctor.
    this.take(DOCTOR_ROLE, code, hospitalId, isVirtual)
    // No way back leads from one role, or one doctor, into another.
    this.router.forgetHistory()
    this.router.go('doctorHome->MAIN_TAB')
  }
  leaveRole() {
    // Without a fourth argument the virtual flag keeps its old value. It therefore says something
    // just as long as there is a code.
    this.take(ORDINARY_ROLE, '', '')
  }

  /**
   * The one place that changes the role, so that the three copies of ROLE_CODE agree.
   */
  private take(role: number, DOCTOR_CODE: string, DOCTOR_HOSPITAL_ID: string, isVirtual?: boolean) {
    const { user, patient } = this.current
    const memory = this.caches.getMemoryCache()
    memory.set(CURRENT_CUSTOM_PATIENT, { ...patient, ROLE_CODE: role })
    // The other fields of the user are carried over by the spread. With ?? a given false replaces
    // an earlier true, and undefined alone keeps the old flag.
    memory.set(CURRENT_USER_RECORD, {
      ...user,
      ...{ DOCTOR_CODE, DOCTOR_HOSPITAL_ID, ROLE_CODE: role },
      VIRTUAL_DOCTOR_FLAG: isVirtual ?? user.VIRTUAL_DOCTOR_FLAG,
    })
    this.appScope.ROLE_CODE = role
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    DoctorLoginService: DoctorLoginService
  }
}

// The names stand in the order of the constructor's parameters, since the action passes the
// services on by position.
VumoModule()
  .group('vumo.helvaran.doctor_role.login.service')
  .type('service')
  .name('DoctorLoginService')
  .params([
    'Current',
    'CacheServiceBus',
    'AppScope',
    'Router',
    'HttpServiceBus',
    'RsaUtilService',
    'HospitalService',
  ])
  .action((...services) => new DoctorLoginService(...services))
  .build()
