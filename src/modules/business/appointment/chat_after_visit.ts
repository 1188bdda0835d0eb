/*
 * Opens a chat between the patient of a past visit and a recommended doctor. The stored account
 * and the data of the visit's patient make up a request for chat data; its reply supplies the name
 * and the `scUserVsId` with which the chat is opened. Both services are fetched through
 * `lateForUser`, the second one only once that reply is there.
 */
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import '@/app/CacheServiceBus'
import '@/common/Current'
import { isSameId } from '@/common/flags'
import { birthDateOf, sexOf } from '@/common/identity'
import { lateForUser } from '@/common/late'
import type { Code } from '@/common/records'
import { injector } from '@/screen_framework/injector'
import type { AppointRegistRecord } from './booked_record'

/** Who answers a patient after the visit. */
export interface RecommendedDoctor {
  scDoctorId?: string
  rlUser?: string
  doctorName?: string
  doctorPhoto?: string
  doctorSex?: Code
}

const doctors = lateForUser(
  'MyDoctorDetailsService',
  () => import('../patients_group/doctors/MyDoctorDetailsService'),
)
const chats = lateForUser('ChatLinkService', () => import('../patients_group/message/ChatLinkService'))

/** The patient of a visit, who may be another one than the app is used for now. */
function visitorOf({ USER_VS_ID, ID_NO, PATIENT_NAME, PHONE_NUMBER }: AppointRegistRecord) {
  const { patient } = injector.get('Current')
  // The app's own patient data is preferred when it is the same person. A visit without USER_VS_ID
  // is never matched and goes by its record.
  if (USER_VS_ID && isSameId(patient.USER_VS_ID, USER_VS_ID)) {
    const { ID_NO: idNo, PHONE: phone, OFTEN_NAME: visitName, DATE_OF_BIRTH: dateOfBirth, SEX: sex } = patient
    return { idNo, phone, visitName, dateOfBirth, sex }
  }
  // Birth date and sex are read from a number of 15 or 18 characters only. One of 10 characters is
  // still sent as `idNo`, but gives '' here.
  const whole = ID_NO && [15, 18].includes(ID_NO.length) ? ID_NO : ''
  return {
    ...{ idNo: ID_NO, phone: PHONE_NUMBER, visitName: PATIENT_NAME },
    ...{ dateOfBirth: birthDateOf(whole), sex: sexOf(whole) },
  }
}

export function chatAfterVisit(visit: AppointRegistRecord, doctor: RecommendedDoctor) {
  const { USER_ACT_INFO } = CACHE_CONSTANTS.STORAGE_CACHE
  // Nothing may be stored yet; `scUserId` is then sent as undefined.
  const own = injector.get('CacheServiceBus').getStorageCache().get<{ scUserId?: string }>(USER_ACT_INFO)
  const request = {
    ...{ scUserId: own?.scUserId, userVsId: visit.USER_VS_ID, scDoctorId: doctor.scDoctorId },
    ...visitorOf(visit),
  }
  doctors((service) =>
    service.getChatDataForConsult(request, ({ visitName, scUserVsId }) =>
      chats((links) => links.openChat({ ...doctor, userRole: 2, visitName, scUserVsId })),
    ),
  )
}
