import { openToConsult } from './consult_doctor'
import { type ConsultOrder, doctorIn } from './consult_order'
import { ORDER } from './order_states'

interface Ways {
  /** Not to where the patient comes from. */
  onBack?: () => void
  /** Who was to call and did not is the one who took the order: they are the one to ask again. */
  isAgain?: boolean
}

/** The doctor whom the patient chose, at their hospital, to be consulted again. */
export function openConsultedDoctor(order: ConsultOrder, { onBack, isAgain }: Ways = {}) {
  const isChosen = !isAgain || order.orderState !== ORDER.NOT_CALLED
  const { name, title, code, photo, sex } = doctorIn(order, isChosen)
  const doctor = {
    HOSPITAL_ID: order.hospitalId,
    HOSPITAL_NAME: order.hospitalName,
    DEPT_CODE: order.deptCode,
    DEPT_NAME: order.deptName,
    IS_ONLINE: order.isOnline,
    DOCTOR_NAME: name,
    DOCTOR_TITLE: title,
    DOCTOR_CODE: code,
    DOCTOR_PIC_PATH: photo,
    DOCTOR_SEX: sex,
  }
  openToConsult(doctor, onBack)
}
