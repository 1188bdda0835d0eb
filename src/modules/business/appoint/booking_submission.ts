import '@/common/Current'
import { mask } from '@/common/mask'
import { money } from '@/common/money'
import { injector } from '@/screen_framework/injector'
import { referralFlag } from '../appointment/booking'
import type { BookingConfirmation } from './BookingConfirmation'
import type { BookingDetails, BookingSubmission } from './BookingConfirmService'

/** What a page shows, as the hospital keeps it. */
export function detailsOf(page: BookingConfirmation): BookingDetails {
  const { booking, slot, patient, cards, card, fees, dept, addresses } = page
  const { doctorInfo, selSchedule } = booking
  const { password, address } = cards.newCard
  return {
    ...dept,
    DOCTOR_CODE: doctorInfo.DOCTOR_CODE,
    DOCTOR_NAME: doctorInfo.DOCTOR_NAME,
    MARK_DESC: selSchedule.CLINIC_LABEL,
    CLINIC_TYPE: selSchedule.CLINIC_TYPE,
    REG_DATE: selSchedule.CLINIC_DATE,
    CLINIC_DURATION: slot.HB_TIME,
    AMOUNT_TEXT: money(fees.total),
    AMOUNT: fees.due,
    AMOUNT_TYPE: page.page?.AMOUNT_TYPE,
    PATIENT_ID: card.PATIENT_ID,
    PATIENT_NAME: patient.OFTEN_NAME,
    ID_NO: patient.ID_NO,
    ID_NO_STAR: mask(patient.ID_NO),
    BIRTH_CERTIFICATE_NO: page.birthCertificateNo,
    PHONE_NUMBER_STAR: mask(patient.PHONE),
    LOC_INFO: selSchedule.CLINIC_POSITION,
    CARD_NO: card.CARD_NO ?? '',
    HID: slot.HID,
    PHARMACY_FEE: fees.own.PHARMACY_FEE,
    DIAG_FEE: fees.own.DIAG_FEE,
    CARD_PWD: password,
    ADDRESS: address,
    HB_TYPE: slot.HB_TYPE,
    HB_NO: slot.HB_NO,
    HIS_SCHEDULE_ID: selSchedule.HIS_SCHEDULE_ID,
    ...addresses.addresses(''),
  }
}

export function submissionOf(
  { booking, patient, cards, dept }: BookingConfirmation,
  details: BookingDetails,
): BookingSubmission {
  const { hospital, user } = injector.get('Current')
  const { referral, selSchedule } = booking
  return {
    hospitalID: hospital.id,
    postdata: details,
    MARK_DESC: selSchedule.CLINIC_LABEL,
    HID: `${details.HID ?? ''}/${details.CLINIC_DURATION ?? ''}`,
    AMOUNT: details.AMOUNT ?? '',
    USER_ID: user.USER_ID,
    PATIENT_ID: details.PATIENT_ID,
    USER_VS_ID: patient.USER_VS_ID,
    ADDRESS_ID: cards.list.ADDRESS_ID,
    DEPT_CODE: dept.DEPT_CODE,
    IS_CREATE_CARD: cards.isNew ? 1 : 0,
    IS_ONLINE: booking.SELECT_DEPTGROUPDATA.IS_ONLINE,
    IS_REFERRAL: referralFlag(booking),
    REFERRAL_REG_ID: referral?.REFERRAL_REG_ID,
    REFERRAL_DIRECTION: referral?.REFERRAL_DIRECTION,
    HOSPITAL_AREA: selSchedule.HOSPITAL_AREA,
  }
}
