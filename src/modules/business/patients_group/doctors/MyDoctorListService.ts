/*
 * Defines the records for doctors, hospitals and departments, and fetches their lists from the
 * messaging backend. The calls follow the patient's way: requestHospital gives the hospitals of a
 * place, queryDeptInfo the departments for a hospitalId, and getDeptDoctorList the doctors for a
 * hospitalId with a deptCode. getMyDoctorList stands apart and needs no parameters. Each call
 * switches off the loading display of the bus and reports through the caller's two handlers.
 */
import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { OnReply } from '@/common/LoadedRecord'
import type { Code } from '@/common/records'
import { listOf } from '@/common/requests'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { GroupEntry } from '../groups/GroupListService'

/** A doctor who can be written to. */
export interface ChatDoctor {
  /** The doctor's account at the messaging service. */
  yxUser: string
  userRole?: Code
  doctorName?: string
  doctorTitle?: string
  doctorPhoto?: string | null
  /** 2: a woman. */
  doctorSex?: Code
  doctorCode?: string
  deptCode?: string
  deptName?: string
  hospitalId?: string
  hospitalName?: string
  scUserId?: string
  /** The patient whom the doctor has taken on. */
  scUserVsId?: string | null
  visitName?: string | null
  groupList?: GroupEntry[] | null
}

export interface ChatHospital {
  hospitalId: string
  hospitalName?: string
  hospitalLogo?: string
}
/**
 * The lists can be missing or null as the server sends them; requestHospital passes all three
 * through listOf before a caller sees them.
 */
export interface ChatHospitals {
  openChatHospitalList?: ChatHospital[] | null
  closeChatHospitalList?: ChatHospital[] | null
  recommendHospitalList?: ChatHospital[] | null
  /** 1: those are shown. */
  isRecommend?: Code
}
export interface ChatDept {
  hospitalId?: string
  deptCode?: string
  deptName?: string
}
/**
 * A group has the fields of a department itself, with the departments below it in children, which
 * may be null.
 */
export interface ChatDeptGroup extends ChatDept {
  children?: ChatDept[] | null
}

/** The doctors of the user's patients, and the way to further ones: hospital, department, doctor. */
export class MyDoctorListService extends Live {
  constructor(private readonly http: HttpServiceBus) {
    super()
  }

  getMyDoctorList(onReply: OnReply<ChatDoctor[]>, onError: () => void) {
    this.http.connect<{ scDoctorFriendList?: ChatDoctor[] | null } | null>({
      url: 'third:patientDoctor/getNewDoctorFriend',
      showLoading: false,
      // The list lies one level down in the answer and is lifted to data, so the caller gets a
      // plain array as from getDeptDoctorList. A null answer gives undefined. The void keeps the
      // result of onReply from being returned to the bus.
      onSuccess: (reply) => void onReply({ ...reply, data: reply.data?.scDoctorFriendList }),
      onError,
    })
  }
  /** Without a city all of the province. */
  requestHospital(
    provinceCode: string,
    cityCode: string,
    onSuccess: OnReply<ChatHospitals>,
    onError: () => void,
  ) {
    this.http.connect<ChatHospitals | null>({
      url: 'third:hospitalController/getHospitalList',
      params: { provinceCode, cityCode },
      showLoading: false,
      // Null data stays null instead of turning into an object with three empty lists, so no
      // answer and an answer without hospitals remain different things for the caller.
      onSuccess: ({ data, ...reply }) =>
        onSuccess({
          ...reply,
          data: data && {
            ...data,
            openChatHospitalList: listOf(data.openChatHospitalList),
            closeChatHospitalList: listOf(data.closeChatHospitalList),
            recommendHospitalList: listOf(data.recommendHospitalList),
          },
        }),
      onError,
    })
  }
  /**
   * The one call in this class that asks the bus for caching, so a repeated question about the
   * same hospital may be answered with an earlier result. The groups are handed on as they come.
   */
  queryDeptInfo(hospitalId: string, onSuccess: OnReply<ChatDeptGroup[]>, onError: () => void) {
    this.http.connect<ChatDeptGroup[] | null>({
      url: 'third:deptController/getDeptInfo',
      params: { hospitalId },
      showLoading: false,
      cache: { by: 'TIME', value: 300 },
      onSuccess,
      onError,
    })
  }
  /**
   * Accepts a whole department but sends only the two codes. Both are optional in ChatDept, so the
   * caller has to see to it that they are filled.
   */
  getDeptDoctorList(
    { hospitalId, deptCode }: ChatDept,
    onSuccess: OnReply<ChatDoctor[]>,
    onError: () => void,
  ) {
    this.http.connect<ChatDoctor[] | null>({
      url: 'third:patientDoctor/doctor/list',
      params: { hospitalId, deptCode },
      showLoading: false,
      onSuccess,
      onError,
    })
  }
}

/**
 * Merges the service into the shared Injectables interface. The key has to stay the same as the
 * name registered below.
 */
declare module '@/screen_framework/injector' {
  interface Injectables {
    MyDoctorListService: MyDoctorListService
  }
}

VumoModule()
  .group('vumo.helvaran.patients_group.my_doctor_list.service')
  .type('service')
  .name('MyDoctorListService')
  .params(['HttpServiceBus'])
  .action((...services) => new MyDoctorListService(...services))
  .build()
