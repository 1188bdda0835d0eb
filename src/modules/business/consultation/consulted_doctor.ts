import { injector } from '@/screen_framework/injector'
import type { RecordOf } from '@/screen_framework/states'
import type {} from '../appointment/booking'
import '../hospital/HospitalSwitchService'
import { type ConsultOrder, doctorIn } from './consult_order'
import { ORDER } from './order_states'

const CONSULTATION = 1

/** The doctor of an order, at their hospital, to be consulted again; `onBack`: not to where the patient comes from. */
export function openConsultedDoctor(order: ConsultOrder, onBack?: () => void) {
  const { hospitalId, hospitalName: HOSPITAL_NAME, deptCode: DEPT_CODE, deptName: DEPT_NAME } = order
  // Who was to call and did not is the one who took the order.
  const { name, title, code, photo, sex } = doctorIn(order, order.orderState !== ORDER.NOT_CALLED)
  const department = { DEPT_CODE, DEPT_NAME, IS_ONLINE: order.isOnline }
  const record: RecordOf<'doctor_info'> = {
    SELECT_DEPTGROUPDATA: department,
    doctorInfo: {
      ...department,
      HOSPITAL_ID: hospitalId,
      HOSPITAL_NAME,
      DOCTOR_NAME: name,
      DOCTOR_TITLE: title,
      DOCTOR_CODE: code,
      DOCTOR_PIC_PATH: photo,
      DOCTOR_SEX: sex,
    },
    activeTab: CONSULTATION,
    onBack,
  }
  injector
    .get('HospitalSwitchService')
    .openIn(hospitalId, () => injector.get('Router').go('doctor_info', record))
}
