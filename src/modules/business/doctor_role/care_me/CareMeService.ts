/*
 * Fetches one page of a doctor's followers and sorts the reply into rows, a refusal or a failure
 * on the PageAnswer it was given. Doctor and hospital come from DoctorLoginService at each
 * request, not from the caller. The check for whole rows stands apart as answerWhole, because the
 * evaluations page uses it too.
 */
import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { PageAnswer } from '@/common/PagedRows'
import type { Code } from '@/common/records'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { DoctorPatient } from '../interaction/DoctorInteractionController'
import { DoctorLoginService, DOCTORS } from '../login/DoctorLoginService'

export interface Follower extends DoctorPatient {
  REGIST_NUMBER?: Code
  HEAT?: Code
}
/**
 * Sent as the limit and compared with the rows received, so both uses must stay the same number.
 */
export const FOLLOWERS = 12
const needed = ['OFTEN_NAME', 'SEX', 'AGE', 'REGIST_NUMBER', 'HEAT'] as const

/** The patients who follow a doctor. */
export class CareMeService {
  constructor(
    private readonly http: HttpServiceBus,
    private readonly doctors: DoctorLoginService,
  ) {}

  queryDoctorFuns(page: number, answer: PageAnswer<Follower>) {
    const { code, hospitalId } = this.doctors.doctor
    this.http.connect<{ rows?: Follower[] } | null>({
      url: DOCTORS,
      params: { op: 'queryDoctorFuns', doctorCode: code, hospitalId, page, limit: FOLLOWERS },
      showLoading: false,
      onSuccess: ({ success, message, data }) =>
        success ? answerWhole(answer, data?.rows, needed, FOLLOWERS) : answer.refuse(message),
      onError: answer.fail,
    })
  }
}

/** Rows that lack something are not shown, but count for whether more may follow. */
export function answerWhole<Row extends object>(
  answer: PageAnswer<Row>,
  rows: Row[] | null | undefined,
  needed: readonly (keyof Row)[],
  size: number,
) {
  // Null, undefined and an empty string count as lacking; a 0 does not, so an age of 0 keeps its
  // row.
  const isWhole = (row: Row) => needed.every((field) => (row[field] ?? '') !== '')
  // The length is taken before filtering: 12 rows with 2 incomplete show 10, yet 12 < 12 is false
  // and more may follow, while 7 rows end the list.
  answer.rows((rows ?? []).filter(isWhole), (rows?.length ?? 0) < size)
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    CareMeService: CareMeService
  }
}

VumoModule()
  .group('vumo.helvaran.doctor_role.followers.service')
  .type('service')
  .name('CareMeService')
  .params(['HttpServiceBus', 'DoctorLoginService'])
  .action((...services) => new CareMeService(...services))
  .build()
