import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { Code } from '@/common/records'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** 5: the patient or the doctor says that all is said; 9: the time is up. */
type End = 5 | 9

/** The talk with one person, which may be a consultation that was ordered. */
export class PersonalChatService {
  constructor(private readonly http: HttpServiceBus) {}

  finishConsult(scConsultId: Code, orderState: End, onDone: () => void, showLoading = true) {
    this.http.connect({
      url: 'third:pay_consult/order/finish',
      params: { scConsultId, orderState },
      showLoading,
      refusal: 'TOAST',
      onSuccess: onDone,
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    PersonalChatService: PersonalChatService
  }
}

VumoModule()
  .group('vumo.helvaran.patients_group.personal_chat.service')
  .type('service')
  .name('PersonalChatService')
  .params(['HttpServiceBus'])
  .action((http) => new PersonalChatService(http))
  .build()
