/*
 * Fetches the outpatient visits of the current patient, either those still to be rated or those
 * that are. The server wraps the list in `rows`; callers such as the clinic list get the bare
 * array in the shape that `OnReply` expects.
 */
import { HttpServiceBus } from '@/app/HttpServiceBus'
import { Current } from '@/common/Current'
import type { OnReply } from '@/common/LoadedRecord'
import type { Code } from '@/common/records'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { SurveyRecord } from './visit_survey'

/** Which visits can be rated. */
export class SatisfactionMainService {
  constructor(
    private readonly http: HttpServiceBus,
    private readonly current: Current,
  ) {}

  queryItems(
    DOCTOR_CODE: string,
    HOSPITAL_ID: Code,
    /** 0: still to be rated. */
    SUGGEST_STATUS: 0 | 1,
    onReply: OnReply<SurveyRecord[]>,
    onError?: () => void,
  ) {
    // Who is asking is read on each call, so it needs no argument.
    const { USER_ID } = this.current.user
    const { USER_VS_ID } = this.current.patient
    this.http.connect<{ rows?: SurveyRecord[] | null } | null>({
      url: '/satisfaction/action/DoctorSurveyActionC.jspx',
      params: {
        op: 'getRegistData',
        ...{ USER_ID, USER_VS_ID, HOSPITAL_ID, DOCTOR_CODE, SUGGEST_STATUS, PAGE: '', LIMIT: '' },
      },
      // Takes the rows out of their wrapper: `{ rows: [a, b] }` becomes `[a, b]`. Null data gives
      // undefined rather than an error, and a refusal keeps its `success` and `message`.
      onSuccess: ({ success, message, data }) => onReply({ success, message, data: data?.rows }),
      onError,
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    SatisfactionMainService: SatisfactionMainService
  }
}

VumoModule()
  .group('vumo.helvaran.satisfaction.satisfactionMain.service')
  .type('service')
  .name('SatisfactionMainService')
  .params(['HttpServiceBus', 'Current'])
  .action((...services) => new SatisfactionMainService(...services))
  .build()
