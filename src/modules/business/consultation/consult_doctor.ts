import type { Code } from '@/common/records'
import { isCode } from '@/common/flags'
import { exact } from '@/common/money'
import { injector } from '@/screen_framework/injector'
import type { DoctorRecord } from '../appointment/booking'
import '../hospital/HospitalSwitchService'
import { type DoctorDynamic, withoutLineEnds } from './doctor_post'

/** A doctor who consults online. */
export interface ConsultDoctorRow {
  hospitalId: Code
  hospital?: string
  deptCode?: string
  dept?: string
  doctorCode?: string
  name?: string
  title?: string
  /** 1: a man. */
  sex?: Code
  photo?: string | null
  description?: string | null
  score?: string | number | null
  isOnline?: Code
}

/** "4.5"; nothing for a doctor whom nobody has rated. */
export function scoreText(score: ConsultDoctorRow['score']) {
  const text = exact(score)?.toFixed(1)
  return Number(text) ? text : ''
}
/** Any part of a star shows as half a one. */
export function starsOf(score: ConsultDoctorRow['score']) {
  const stars = Number(scoreText(score))
  return Math.floor(stars) + (stars % 1 ? 0.5 : 0)
}

/** Parts of a doctor's page. */
const CONSULTATION = 1
export const NETWORK_CLINIC = 2

/** The doctor's page, at what they can be asked; their hospital becomes the current one first. */
export function openToConsult(doctorInfo: DoctorRecord, onBack?: () => void, activeTab = CONSULTATION) {
  const { HOSPITAL_ID = '', DEPT_CODE, DEPT_NAME, IS_ONLINE } = doctorInfo
  injector.get('HospitalSwitchService').openIn(HOSPITAL_ID, () =>
    injector.get('Router').go('doctor_info', {
      SELECT_DEPTGROUPDATA: { DEPT_CODE, DEPT_NAME, IS_ONLINE },
      doctorInfo,
      activeTab,
      onBack,
    }),
  )
}

export function openConsultDoctor(doctor: ConsultDoctorRow, activeTab?: number) {
  const doctorInfo = {
    HOSPITAL_ID: String(doctor.hospitalId ?? ''),
    HOSPITAL_NAME: doctor.hospital,
    DEPT_CODE: doctor.deptCode,
    DEPT_NAME: doctor.dept,
    DOCTOR_CODE: doctor.doctorCode,
    DOCTOR_NAME: doctor.name,
    DOCTOR_TITLE: doctor.title,
    DOCTOR_DESC: withoutLineEnds(doctor.description),
    DOCTOR_PIC_PATH: doctor.photo ?? undefined,
    // The booking pages count the other way round.
    DOCTOR_SEX: isCode(doctor.sex, 1) ? 0 : 1,
    IS_ONLINE: doctor.isOnline,
  }
  openToConsult(doctorInfo, undefined, activeTab)
}

export const openAuthor = (post: DoctorDynamic) =>
  openToConsult({
    HOSPITAL_ID: post.hospitalId,
    HOSPITAL_NAME: post.hospitalName,
    DEPT_CODE: post.deptCode,
    DEPT_NAME: post.deptName,
    DOCTOR_CODE: post.doctorCode,
    DOCTOR_NAME: post.doctorName,
    DOCTOR_TITLE: post.doctorTitle,
    DOCTOR_DESC: post.description,
    DOCTOR_PIC_PATH: post.photo,
    DOCTOR_SEX: post.doctorSex,
    IS_ONLINE: post.isOnline,
  })
