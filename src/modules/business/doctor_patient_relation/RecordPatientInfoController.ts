import {
  type ConsultDoctor,
  DoctorConsultationService,
} from '@/modules/business/appointment/DoctorConsultationService'
import { decodeAddress } from '@/modules/business/login/launch_text'
import { MyCareDoctorsService } from '@/modules/business/zerede/MyCareDoctorsService'
import type { Opened } from '@/screen_framework/states'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { PAGE_SERVICES, type PageServices, PatientPage } from './PatientPage'

/** Both steps for the code of a doctor: who the patient is, then how to reach them. */
export class RecordPatientInfoController extends PatientPage {
  patientInfo = { patientName: '', idNo: '', phoneNumber: '', msgCode: '' }
  chooseContract = true
  private readonly opened: Partial<Opened['record_patient_number']>

  constructor(
    private readonly doctors: DoctorConsultationService,
    private readonly hospitals: MyCareDoctorsService,
    ...services: PageServices
  ) {
    super(...services)
    const { router } = this
    this.opened = router.opened(
      router.owner?.state.name === 'record_patient_number'
        ? 'record_patient_number'
        : 'record_patient_idCard',
    )
    this.onVisit(
      'record_patient_idCard',
      this.skipWhenLoggedIn(() => this.enterName()),
    )
    this.onVisit(
      'record_patient_number',
      this.skipWhenLoggedIn(() => {}),
    )
  }

  get doctorInfo(): ConsultDoctor {
    return this.opened.doctorInfo ?? {}
  }
  get hosName() {
    return this.opened.hosName ?? ''
  }

  // The first step

  private enterName() {
    const { opened, hospitalId } = this
    const doctorCode = decodeAddress(this.launch.doctorCode)
    const deptCode = decodeAddress(this.launch.deptCode)
    // What the code itself says stands until the servers have answered.
    opened.doctorInfo ??= {
      doctorName: decodeAddress(this.launch.doctorName),
      deptName: decodeAddress(this.launch.deptName),
    }
    opened.hosName ||= decodeAddress(this.launch.hospitalName ?? '')
    this.doctors.getDoctorConsultationData({ hospitalId, doctorCode, deptCode }, ({ success, data }) => {
      if (success && data?.doctorVo) opened.doctorInfo = data.doctorVo
    })
    this.hospitals.queryHospitalInfo(hospitalId, ({ HOSPITAL_NAME }) => (opened.hosName = HOSPITAL_NAME))
  }

  next() {
    const { patientName, idNo } = this.patientInfo
    if (!this.has(patientName, '请输入您的真实姓名') || !this.hasIdNo(idNo)) return
    const { doctorInfo, hosName } = this
    const patient = { patientName: patientName.trim(), idCard: idNo }
    this.router.go('record_patient_number', { doctorInfo, hosName, ...patient })
  }

  // The second step

  readContract() {
    this.router.go('consult_contract')
  }

  submit() {
    if (this.finishLogin()) return
    const { phoneNumber: PHONE_NUMBER, msgCode: CHECK_CODE } = this.patientInfo
    const { patientName: NAME, idCard: ID_NO } = this.opened
    if (!this.hasPhone(PHONE_NUMBER) || !this.has(CHECK_CODE, '请输入验证码！')) return
    if (!this.chooseContract) return void this.refuse('请选择同意在线咨询条款！')
    const patient = { NAME, ID_NO, PHONE_NUMBER, CHECK_CODE }
    this.sending.start(() => this.registerForDoctor(patient, this.launch.UUID))
  }
}

VumoModule()
  .group('vumo.helvaran.doctor.patient.relation.record_patient_info.controller')
  .type('controller')
  .name('RecordPatientInfoController')
  .params(['DoctorConsultationService', 'MyCareDoctorsService', ...PAGE_SERVICES])
  .action((...services) => new RecordPatientInfoController(...services))
  .build()
