import { Current } from '@/common/Current'
import { LoadedList } from '@/common/LoadedRecord'
import type { DeptRecord } from '@/common/records'
import { Sending } from '@/common/Sending'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { HospitalSwitchService } from '../hospital/HospitalSwitchService'
import { AppointmentDoctorService } from './AppointmentDoctorService'
import type { DoctorRecord } from './booking'
import { type FeaturedDeptRecord, FeaturesDeptService } from './FeaturesDeptService'

/** The departments that the current hospital is known for. */
export class FeaturesDeptController extends Scope {
  readonly allFeaturesData: LoadedList<FeaturedDeptRecord>
  readonly sending = new Sending()

  constructor(
    private readonly router: Router,
    private readonly current: Current,
    private readonly message: VumoMessageService,
    private readonly doctors: AppointmentDoctorService,
    service: FeaturesDeptService,
    hospitals: HospitalSwitchService,
    listeners: VumoListenerRegister,
  ) {
    super()
    const { id } = current.hospital
    // Who has been at another hospital since comes back to the one of these departments.
    listeners.regist({ when: 'AFTER_ENTER', direction: 'back', action: () => hospitals.openIn(id, () => {}) })
    this.allFeaturesData = new LoadedList(
      'opened',
      (...answer) => service.queryAllFeaturesDeptData(id, ...answer),
      { empty: textsOf('features_dept')('empty', '该医院暂无特色科室') },
    )
  }

  /** The hospital takes bookings. */
  get showAllDept() {
    return this.current.hospital.is_home_appoint_enable === '1'
  }
  goAllDept() {
    this.router.go('appointment')
  }

  goDoctorPage({ DEPT_CODE, DEPT_NAME, IS_ONLINE }: DeptRecord, { DOCTOR_CODE }: DoctorRecord) {
    const { hospital, patient } = this.current
    this.sending.start(() =>
      this.doctors.queryDoctorData(
        {
          hospitalId: hospital.id,
          deptCode: DEPT_CODE,
          USER_VS_ID: patient.USER_VS_ID ?? '',
          bussinessType: 2,
          DOCTOR_CODE,
          IS_ONLINE,
        },
        (_, { doctorListArr: [doctor] }) => {
          if (!doctor) {
            const content = textsOf('features_dept')('noDoctorSchedule', '抱歉，该医生暂无排班！')
            return void this.message.message({ content })
          }
          this.router.go('doctor_info', {
            SELECT_DEPTGROUPDATA: { DEPT_CODE, DEPT_NAME, IS_ONLINE },
            doctorInfo: { ...doctor, DEPT_NAME },
          })
        },
      ),
    )
  }
}

VumoModule()
  .group('vumo.helvaran.appointment.features_dept.controller')
  .type('controller')
  .name('FeaturesDeptController')
  .params([
    'Router',
    'Current',
    'VumoMessageService',
    'AppointmentDoctorService',
    'FeaturesDeptService',
    'HospitalSwitchService',
    'VumoListenerRegister',
  ])
  .action((...services) => new FeaturesDeptController(...services))
  .build()
