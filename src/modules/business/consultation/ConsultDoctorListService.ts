import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

export interface ConsultDept {
  id: number
  name: string
  code: string
  icon: string
}

/** The server knows the departments by the same numbers. There is none with number 16. */
const deptList: ConsultDept[] = (
  [
    [0, '全部', 'icon-all'],
    [1, '内科', 'icon-query'],
    [2, '外科', 'icon-iconfont-icon'],
    [3, '骨科', 'icon-orthopaedic'],
    [4, '妇产科', 'icon-bstetrics'],
    [5, '儿科', 'icon-paediatrics'],
    [6, '眼科', 'icon-eye'],
    [7, '耳鼻喉头颈科', 'icon-ear'],
    [8, '口腔科', 'icon-stomatology'],
    [9, '皮肤性病科', 'icon-dermatologist'],
    [10, '肿瘤科', 'icon-tumor'],
    [11, '麻醉科', 'icon-opiate'],
    [12, '医学影像科', 'icon-yingxiangyixue'],
    [13, '中医科', 'icon-tcm'],
    [14, '精神心理科', 'icon-psychologist'],
    [15, '生殖中心', 'icon-reproductive-center'],
    [17, '康复医学科', 'icon-rehabilitation'],
    [18, '传染病科', 'icon-chuan'],
    [19, '其他', 'icon-normal'],
  ] as const
).map(([id, name, icon]) => ({ id, name, code: String(id), icon }))

/** The departments that consult. */
export class ConsultDoctorListService extends Live {
  readonly deptList = deptList
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    ConsultDoctorListService: ConsultDoctorListService
  }
}

VumoModule()
  .group('vumo.helvaran.consultation.consult_doctor_list.service')
  .type('service')
  .name('ConsultDoctorListService')
  .action(() => new ConsultDoctorListService())
  .build()
