/*
 * Fetches the reviews of a doctor page by page and hands each outcome, be it rows, a refusal or a
 * failure, to the `PageAnswer` of the list that asked.
 */
import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { PageAnswer } from '@/common/PagedRows'
import type { Code } from '@/common/records'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { DoctorKey } from './DoctorConsultationService'

/** What a patient said of a doctor; some only gave stars. */
export interface DoctorReview {
  SUGGEST_DATE?: string
  SUGGEST_VALUE?: string | null
  SUGGEST_APPEND?: string | null
  /** Of all reviews, the same in every row. */
  SUGGEST_AVERAGE_SCORE?: Code
  SUGGEST_COUNT?: Code
}

/**
 * Sent as the limit and also used by the doctor's page as the size of its paged list; the two must
 * agree.
 */
export const REVIEWS_PER_PAGE = 6

/** What patients say of a doctor. */
export class AppointmentDoctorSuggestService extends Live {
  constructor(private readonly http: HttpServiceBus) {
    super()
  }

  /**
   * The key's department is not sent: only hospital and doctor select the reviews.
   */
  loadData({ hospitalId, doctorCode }: DoctorKey, page: number, answer: PageAnswer<DoctorReview>) {
    // Replies are cached by time, so a review just written may not appear at once.
    this.http.connect<{ rows?: DoctorReview[] } | null>({
      url: 'satisfaction/action/DoctorSurveyActionC.jspx',
      params: {
        op: 'queryDoctorSatisfactionRecord',
        ...{ hospitalId, doctorCode, page, limit: REVIEWS_PER_PAGE },
      },
      cache: { by: 'TIME', value: 600 },
      showLoading: false,
      refusal: 'ALERT',
      // A reply without data passes on undefined instead of an empty list.
      onSuccess: ({ data }) => answer.rows(data?.rows),
      onRefused: ({ message }) => answer.refuse(message),
      onError: answer.fail,
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    AppointmentDoctorSuggestService: AppointmentDoctorSuggestService
  }
}

VumoModule()
  .group('vumo.helvaran.appointment.doctorSuggest.service')
  .type('service')
  .name('AppointmentDoctorSuggestService')
  .params(['HttpServiceBus'])
  .action((...services) => new AppointmentDoctorSuggestService(...services))
  .build()
