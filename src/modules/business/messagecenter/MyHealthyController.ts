/*
 * Builds the address of the patient's page: the server's system parameter gives the base, and the
 * patient's id number, phone and name follow as the query. `LoadedRecord` runs the loader and
 * takes its outcome.
 */
import { HttpServiceBus } from '@/app/HttpServiceBus'
import { Current } from '@/common/Current'
import { LoadedRecord } from '@/common/LoadedRecord'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

const PAGE = '/appPush/myHealth/html/myHealth.html'

/** The patient's page at an outside health service. */
export class MyHealthyController extends Scope {
  readonly page: LoadedRecord<string>

  constructor(current: Current, http: HttpServiceBus) {
    super()
    this.page = new LoadedRecord('person', (onReply, onError) => {
      // Read inside the loader, so each run takes the patient of that moment.
      const { ID_NO = '', PHONE = '', OFTEN_NAME = '' } = current.patient
      const query = Object.entries({ id_no: ID_NO, phone_no: PHONE, name: OFTEN_NAME })
        .map(([name, value]) => `${name}=${encodeURIComponent(value)}`)
        .join('&')
      http.connect<{ MyHealthUrl?: string } | null>({
        url: '/config/action/ParamsystemActionC.jspx',
        params: { op: 'querySysParams', PARA_CODE: 'MyHealthUrl' },
        showLoading: false,
        onSuccess: (reply) => {
          const base = reply.data?.MyHealthUrl
          // Without a base the empty value is passed on, not an address made of path and query
          // alone.
          onReply({ ...reply, data: base && `${base}${PAGE}?${query}` })
        },
        onError,
      })
    })
  }
}

VumoModule()
  .group('vumo.helvaran.messagecenter.my_healthy.controller')
  .type('controller')
  .name('MyHealthyController')
  .params(['Current', 'HttpServiceBus'])
  .action((...services) => new MyHealthyController(...services))
  .build()
