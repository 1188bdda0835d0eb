/*
 * Leads from a consultation to the page where its appointment is confirmed. `start` works out whom
 * to ask for and loads the doctors, `scheduleIn` picks a half-day, and `askSlot` fetches its slots
 * and opens the page in the right hospital. A step that finds nothing ends with a short message or
 * the server's refusal.
 */
import { inChina } from '@/common/dates'
import { Sending } from '@/common/Sending'
import { injector } from '@/screen_framework/injector'
import { Live } from '@/screen_framework/scope'
import '../appointment/AppointmentDoctorDetailService'
import '../appointment/AppointmentDoctorService'
import type { Consultation, DoctorRecord, ScheduleRecord } from '../appointment/booking'
import '../hospital/HospitalSwitchService'
import { consultedSide, isPathology, type NoteRecord } from './notes'

/** Takes a consultation that was agreed on to the page where its booking is confirmed. */
export class NoteBooking extends Live {
  readonly sending = new Sending()
  /** The one that was tapped last. */
  private record: NoteRecord | null = null

  /** For its button, which spins. */
  isBusyWith(record: NoteRecord) {
    // Compared by identity: after the list was loaded again, the new object for the same
    // consultation does not spin.
    return this.sending.isBusy && this.record === record
  }

  /** `isAgain`: the booking before it was not paid in time. */
  start(record: NoteRecord, isAgain: boolean) {
    const side = consultedSide(record)
    const isSample = isPathology(record) || record.consultationState !== undefined
    // Who asked for the consultation is never booked in place of who was asked.
    if (!side && !isSample) return this.say('暂无可预约会诊医生')
    const consultationFlag = isSample ? 'RPP' : record.type === 'MDT' ? 'MDT' : 'ORDINARY'
    // '' where there is none, as for samples. With the flag ORDINARY, a `hid` binds the booking to
    // the agreed half-day.
    const hid = (!isSample && record.reservationPayment?.hid) || ''
    // A sample is looked up by hospital and department; a consultation also names the doctor and
    // the day, which is counted in China whatever the device's time zone.
    const where = isSample
      ? { hospitalId: record.hospitalIdXian || record.HOSPITAL_ID, deptCode: record.deptCodeXian }
      : {
          hospitalId: side?.hospitalCodeXian,
          deptCode: side?.deptCodeXian,
          doctorCode: side?.doctorCodeXian,
          assignDate: inChina(record.startDate).format('YYYY/MM/DD'),
        }
    if (!where.hospitalId) return this.say('暂无可预约会诊医生')
    const find = ({ rows = [] }: { rows?: DoctorRecord[] }) => {
      if (!rows.length) return this.say('暂无可预约会诊医生')
      const isOnlyThen = consultationFlag === 'ORDINARY' && !!hid
      // A sample has no agreed time, and without one `scheduleIn` takes the first schedule there
      // is.
      const found = scheduleIn(rows, isSample ? undefined : record.startDate, isOnlyThen)
      if (!found) return this.say('暂无可预约排班')
      const DEPT_NAME = found.doctor.DEPT_NAME || (isSample ? record.deptName : side?.deptName)
      // `HOSPITAL_ID` stands after the spread and replaces the doctor's own, so that the slots are
      // asked for in the hospital that was searched. `REG_ID` goes along when the booking before
      // it ran out.
      this.askSlot({ ...found.doctor, HOSPITAL_ID: where.hospitalId, DEPT_NAME }, found.schedule, {
        consultationFlag,
        hid,
        USER_VS_ID: injector.get('Current').patient.USER_VS_ID,
        ...(isSample
          ? { consultPatientKeyId: record.consultPatientKeyId }
          : { reservationId: record.applyDto?.reservationId }),
        REG_ID: isAgain ? record.REG_ID : undefined,
      })
    }
    // Set before `sending` starts, so that the right button spins; the early returns above leave
    // it untouched.
    this.record = record
    this.sending.start(() =>
      injector.get('AppointmentDoctorDetailService').getDoctorList({ ...where, hid, consultationFlag }, find),
    )
  }

  private askSlot(doctor: DoctorRecord, schedule: ScheduleRecord, consultation: Consultation) {
    const { HOSPITAL_ID = '', DEPT_CODE, DEPT_NAME, DOCTOR_CODE } = doctor
    const { consultationFlag } = consultation
    const request = {
      hospitalId: HOSPITAL_ID,
      deptCode: DEPT_CODE,
      doctorCode: DOCTOR_CODE,
      schedule,
      consultationFlag,
      USER_VS_ID: injector.get('Current').patient.USER_VS_ID,
      IS_ONLINE: schedule.IS_ONLINE_SCHEDULE,
    }
    injector.get('AppointmentDoctorService').queryAppointSource(request, (reply) => {
      // A success without data is treated like a refusal, as the next page needs the slots.
      if (!reply.success || !reply.data) return injector.get('VumoMessageService').refused(reply)
      const CLINIC_DETAIL = reply.data
      // The page opens from the callback, since the doctor's hospital may not be the current one.
      injector.get('HospitalSwitchService').openIn(HOSPITAL_ID, () =>
        injector.get('Router').go('appoint_confirm', {
          SELECT_DEPTGROUPDATA: { DEPT_CODE, DEPT_NAME },
          doctorInfo: doctor,
          selSchedule: schedule,
          CLINIC_DETAIL,
          consultation,
        }),
      )
    })
  }

  private say(content: string) {
    injector.get('VumoMessageService').broadcast({ content, duration: 2000 })
  }
}

/** The half-day that was agreed on (`at`, in milliseconds), else another one of that day, else the first there is. */
function scheduleIn(rows: DoctorRecord[], at: number | undefined, isOnlyThen: boolean) {
  // 01:30 UTC on 24 December is 09:30 in China and gives that day with 上午; from 12:00 there it is
  // 下午.
  const [day, half] = [inChina(at).format('YYYY/MM/DD'), inChina(at).hour() < 12 ? '上午' : '下午']
  // Keeps the order of the reply, so "first" means the first schedule of the first doctor who has
  // one.
  const all = rows.flatMap((doctor) =>
    (doctor.DOCTOR_SCHEDULE_LIST ?? []).map((schedule) => ({ doctor, schedule })),
  )
  // Dates are compared as text, so both need the form YYYY/MM/DD. Without `at` no day is
  // preferred.
  const ofDay = at ? all.filter(({ schedule }) => schedule.CLINIC_DATE === day) : []
  const agreed = ofDay.find(({ schedule }) => schedule.CLINIC_DURATION === half)
  // If the morning was agreed on and that day offers just the afternoon, the afternoon is taken
  // before other days. With `isOnlyThen` the result is undefined instead, and `start` says that
  // there is no schedule.
  return agreed ?? (isOnlyThen ? undefined : (ofDay[0] ?? all[0]))
}
