import { textsOf } from '@/common/text'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { StaySurvey } from './stay_survey'

/** What patients say of the hospital after a stay. */
export class HospitalHospitalService extends StaySurvey {
  protected readonly side = {
    itemType: 4,
    SUGGEST_TYPE: 2,
    score: 'HOSPITAL_SUGGEST_SCORE',
    comment: 'HOSPITAL_SUGGEST_TEXT',
  } as const

  get texts() {
    const text = textsOf('satisfaction_hospital_menu')
    const incomplete = text(
      'hospital_doctor.zhuYuan_weiXuanZeAlert',
      '您有未评价项，未评价项将默认为3颗星，确定要提交？',
    )
    const done = text('hospital_hospital.zhuYuan_pingLunOk', '您已成功完成对医院的评价！')
    return { incomplete, leaving: incomplete, done }
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    HospitalHospitalService: HospitalHospitalService
  }
}

VumoModule()
  .group('vumo.helvaran.satisfaction.hospitalHospital.service')
  .type('service')
  .name('HospitalHospitalService')
  .params(['HttpServiceBus'])
  .action((...services) => new HospitalHospitalService(...services))
  .build()
