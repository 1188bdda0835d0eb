import { textsOf } from '@/common/text'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { StaySurvey } from './stay_survey'

/** What patients say of the doctor of their stay. */
export class HospitalDoctorService extends StaySurvey {
  protected readonly side = {
    itemType: 3,
    SUGGEST_TYPE: 1,
    score: 'DOCTOR_SUGGEST_SCORE',
    comment: 'DOCTOR_SUGGEST_TEXT',
  } as const

  get texts() {
    const text = textsOf('satisfaction_hospital_menu.hospital_doctor')
    const incomplete = text('zhuYuan_weiXuanZeAlert', '您有未评价项，未评价项将默认为3颗星，确定要提交？')
    const done = text('zhuYuan_pingLunOkDoctor', '您已成功完成对医生的评价！')
    return { incomplete, leaving: incomplete, done }
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    HospitalDoctorService: HospitalDoctorService
  }
}

VumoModule()
  .group('vumo.helvaran.satisfaction.hospitalDoctor.service')
  .type('service')
  .name('HospitalDoctorService')
  .params(['HttpServiceBus'])
  .action((...services) => new HospitalDoctorService(...services))
  .build()
