import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { Code } from '@/common/records'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** What the server has to say to a booking that begins with the date. */
export class SelectAppointDateService extends Live {
  constructor(private readonly http: HttpServiceBus) {
    super()
  }

  /** Tells the server that the page was opened. */
  enterSelectDate() {
    this.http.connect({
      url: '/multipleQuery/action/MultipleQueryActionC.jspx',
      params: { op: 'enterSelectDate' },
      showLoading: false,
    })
  }

  /** "0": one hospital's doctors are booked; else doctors are looked for in all hospitals. */
  querySystemParam(onValue: (value: Code) => void) {
    type Setting = { SYS_FIND_DOCTOR?: Code }
    this.http.connect<Setting | undefined, Setting>({
      url: '/config/action/ParamsystemActionC.jspx',
      params: { op: 'querySysParams', PARA_CODE: 'SYS_FIND_DOCTOR' },
      showLoading: false,
      onSuccess: ({ success, data, SYS_FIND_DOCTOR = data?.SYS_FIND_DOCTOR }) =>
        onValue(success && SYS_FIND_DOCTOR !== undefined && SYS_FIND_DOCTOR !== '' ? SYS_FIND_DOCTOR : 1),
      onError: () => onValue(1),
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    SelectAppointDateService: SelectAppointDateService
  }
}

VumoModule()
  .group('vumo.helvaran.home.selectDate.service')
  .type('service')
  .name('SelectAppointDateService')
  .params(['HttpServiceBus'])
  .action((...services) => new SelectAppointDateService(...services))
  .build()
