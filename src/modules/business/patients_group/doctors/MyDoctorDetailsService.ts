/*
 * Fetches the record of one doctor, and the identity under which a doctor knows a patient. Both
 * calls reshape the answer before handing it on, but they differ on failure: the first leaves it
 * to the caller's onError, the second relies on the options from tellRefusal.
 */
import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { OnReply } from '@/common/LoadedRecord'
import { listOf } from '@/common/requests'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { tellRefusal } from '../refusal'
import type { ChatDoctor } from './MyDoctorListService'

const DOCTOR = 2

/** A patient as a doctor knows them. */
interface ChatPatient {
  scUserVsId?: string
  visitName?: string
}

/** One doctor, as far as the messaging service knows them. */
export class MyDoctorDetailsService extends Live {
  constructor(private readonly http: HttpServiceBus) {
    super()
  }

  getMyDoctorInfo(yxUser: string, onSuccess: OnReply<ChatDoctor>, onError: () => void) {
    this.http.connect<ChatDoctor | null>({
      url: 'third:patientDoctor/getdoctordetail',
      params: { yxUser, userRole: DOCTOR },
      showLoading: false,
      // Null data stays null, so the caller can tell that there is no such doctor. The other
      // fields of the reply are kept, as the caller reads success from them, and the result of
      // onSuccess is returned to the bus.
      onSuccess: ({ data, ...reply }) =>
        onSuccess({ ...reply, data: data && { ...data, groupList: listOf(data.groupList) } }),
      onError,
    })
  }

  /** As whom the doctor of a visit knows the patient. */
  getChatDataForConsult(visitor: object, onData: (data: ChatPatient) => void) {
    this.http.connect<ChatPatient | null>({
      url: 'third:patientDoctor/chat/info/doctor',
      params: { ...visitor },
      ...tellRefusal(),
      // Null becomes an empty object, so the caller can destructure it without a check and finds
      // both fields undefined.
      onSuccess: ({ data }) => onData(data ?? {}),
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    MyDoctorDetailsService: MyDoctorDetailsService
  }
}

VumoModule()
  .group('vumo.helvaran.patients_group.my_doctor_details.service')
  .type('service')
  .name('MyDoctorDetailsService')
  .params(['HttpServiceBus'])
  .action((...services) => new MyDoctorDetailsService(...services))
  .build()
