/*
 * Fetches the hospital stays of the current patient at one hospital and hands the server's reply
 * on as it came. It keeps no result: callers get everything through their callbacks, as
 * `StaySurvey.look` does when it searches the list for one stay.
 */
import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { ServerResult } from '@/app/HttpServiceBusService'
import { Current } from '@/common/Current'
import type { Code } from '@/common/records'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { InpatientSurveyRecord } from './stay_survey'

/** Which stays can be rated. */
export class HospitalListService {
  constructor(
    private readonly http: HttpServiceBus,
    private readonly current: Current,
  ) {}

  /** Without a number: all of the current patient. */
  queryItems(
    INHOSPITAL_NO: string,
    HOSPITAL_ID: Code,
    onReply: (reply: ServerResult<InpatientSurveyRecord[] | null>) => void,
    onError?: () => void,
  ) {
    // Both ids are read at the time of the call, so a change of user or patient counts from the
    // next request on.
    const { USER_ID } = this.current.user
    const { USER_VS_ID } = this.current.patient
    this.http.connect<InpatientSurveyRecord[] | null>({
      url: '/satisfaction/action/InHospitalRecordSurveyActionC.jspx',
      params: {
        op: 'queryInHospitalRecord',
        ...{ USER_ID, USER_VS_ID, HOSPITAL_ID, INHOSPITAL_NO, PAGE: '', LIMIT: '' },
      },
      onSuccess: onReply,
      onError,
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    HospitalListService: HospitalListService
  }
}

// The names in `params` must keep the order of the constructor, since the services are spread into
// it by position.
VumoModule()
  .group('vumo.helvaran.satisfaction.hospitalList.service')
  .type('service')
  .name('HospitalListService')
  .params(['HttpServiceBus', 'Current'])
  .action((...services) => new HospitalListService(...services))
  .build()
