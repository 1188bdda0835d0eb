/*
 * Fetches one page of the account's visits and passes the outcome to the PageAnswer it was given:
 * rows, a refusal with the server's message, or a failure. It keeps no state, so which page comes
 * next is up to the caller.
 */
import { HttpServiceBus } from '@/app/HttpServiceBus'
import { Current } from '@/common/Current'
import type { PageAnswer } from '@/common/PagedRows'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { OnlineClinicRecord } from './online_visit'

/** An account's visits in network clinics, of all its patients and hospitals. */
export class MyConvenienceClinicService {
  constructor(
    private readonly http: HttpServiceBus,
    private readonly current: Current,
  ) {}

  getConvenienceClinicList(PAGE: number, answer: PageAnswer<OnlineClinicRecord>) {
    // The second argument of answer.rows is true only for a page without rows, and a null reply
    // counts as one. A page of 3 rows gives false even if the one before had 10.
    this.http.connect<{ rows?: OnlineClinicRecord[] } | null>({
      url: 'appoint/action/OnlinePrescriptionActionC.jspx',
      params: { op: 'getAllOnlineRecordsActionC', USER_ID: this.current.user.USER_ID, PAGE },
      showLoading: false,
      refusal: 'NOTHING',
      // How long a page is, only the server knows.
      onSuccess: ({ data }) => answer.rows(data?.rows, !data?.rows?.length),
      onRefused: ({ message }) => answer.refuse(message),
      onError: answer.fail,
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    MyConvenienceClinicService: MyConvenienceClinicService
  }
}

VumoModule()
  .group('vumo.helvaran.my.convenience.clinic.service')
  .type('service')
  .name('MyConvenienceClinicService')
  .params(['HttpServiceBus', 'Current'])
  .action((...services) => new MyConvenienceClinicService(...services))
  .build()
