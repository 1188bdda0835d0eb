/*
 * Fetches posts page by page, for one doctor or for all, and reports to the PageAnswer of the list
 * that asked. Both public methods differ only in operation and parameters; load sends the request
 * and sorts the outcome into rows, refusal or failure.
 */
import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { PageAnswer } from '@/common/PagedRows'
import type { DoctorDynamic } from '@/modules/business/consultation/doctor_post'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { DoctorKey } from './DoctorConsultationService'

/** Pages of posts begin with 0. */
export const POSTS = { firstPage: 0, size: 10 }

/** What doctors tell their patients. */
export class AppointmentDoctorActionService extends Live {
  constructor(private readonly http: HttpServiceBus) {
    super()
  }

  /** The posts of one doctor. */
  getDoctorAction(
    { hospitalId, deptCode, doctorCode }: DoctorKey,
    currentPage: number,
    answer: PageAnswer<DoctorDynamic>,
  ) {
    // Only the three parts of the key are sent, so other fields on the object passed in do not
    // reach the server.
    this.load('getDoctorDynamicsInf', { hospitalId, deptCode, doctorCode, currentPage }, answer)
  }

  /** Those of all doctors. */
  getFamousAction(currentPage: number, answer: PageAnswer<DoctorDynamic>) {
    this.load('getDynamicsInf', { currentPage }, answer)
  }

  private load(operation: string, params: object, answer: PageAnswer<DoctorDynamic>) {
    // The page size is added here for both queries and comes from POSTS, so a list that counts its
    // pages by POSTS stays in step with the server.
    this.http.connect<{ DoctorDynamicsList?: DoctorDynamic[] } | null>({
      url: `third:doctor_dynamics/${operation}`,
      params: { ...params, pageSize: POSTS.size },
      showLoading: false,
      refusal: 'NOTHING',
      // The list is undefined when data is null or has none, and rows receives it like that.
      onSuccess: ({ data }) => answer.rows(data?.DoctorDynamicsList),
      // A refusal reaches the list with the server's message, while a failed request goes to
      // answer.fail.
      onRefused: ({ message }) => answer.refuse(message),
      onError: answer.fail,
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    AppointmentDoctorActionService: AppointmentDoctorActionService
  }
}

VumoModule()
  .group('vumo.helvaran.appointment.doctor_action.service')
  .type('service')
  .name('AppointmentDoctorActionService')
  .params(['HttpServiceBus'])
  .action((...services) => new AppointmentDoctorActionService(...services))
  .build()
