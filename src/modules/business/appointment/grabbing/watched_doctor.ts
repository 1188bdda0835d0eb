/*
 * Holds what can be done with a doctor who is already watched: name the doctor, delete the watch
 * after a question, or go and book. Both actions take the whole record and pass on only what the
 * next service or page needs.
 */
import { textsOf } from '@/common/text'
import { injector } from '@/screen_framework/injector'
import '@/vumo_framework/VumoMessageService'
import '../../hospital/HospitalSwitchService'
import type { RushRecord } from './rush_record'
import './RushClinicRecordListService'

/** What a question about a watch is about. */
export const nameOf = ({ DOCTOR_NAME, DEPT_NAME }: RushRecord) =>
  [DOCTOR_NAME, DEPT_NAME].filter(Boolean).join(' · ')

/** Nobody watches the doctor any more. */
export function deleteWatch(record: RushRecord, onDone: () => void) {
  const text = textsOf('rush_clinic_record_list_new')
  injector.get('VumoMessageService').confirm({
    title: text('messageTitle', '温馨提示'),
    about: nameOf(record),
    content: text('deleteTips', '删除后将不再为您监控余号情况，请问是否删除?'),
    cancelText: text('cancel', '取消'),
    okText: text('delete', '删除'),
    isLoss: true,
    // A no sends nothing and onDone is not called; after a yes it is left to deleteRushRecord to
    // call it.
    onSelect: (isOk) =>
      isOk && injector.get('RushClinicRecordListService').deleteRushRecord(record.RUSH_ID, onDone),
  })
}

/** To the page on which the doctor's numbers can be booked. */
export function openWatchedDoctor(record: RushRecord) {
  // Picked one by one, so that the watch's own fields, such as STATUS or RUSH_ID, do not travel to
  // the doctor's page.
  const { HOSPITAL_ID, HOSPITAL_NAME, DEPT_CODE, DEPT_NAME, IS_ONLINE, DOCTOR_CODE, DOCTOR_NAME } = record
  const SELECT_DEPTGROUPDATA = { DEPT_CODE, DEPT_NAME, IS_ONLINE }
  const names = { HOSPITAL_ID, HOSPITAL_NAME, DOCTOR_CODE, DOCTOR_NAME }
  const doctorInfo = { ...SELECT_DEPTGROUPDATA, ...names }
  // The page is opened from the callback, so it waits until openIn lets it go ahead for the
  // doctor's hospital.
  injector
    .get('HospitalSwitchService')
    .openIn(HOSPITAL_ID, () => injector.get('Router').go('doctor_info', { doctorInfo, SELECT_DEPTGROUPDATA }))
}
