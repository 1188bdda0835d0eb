/*
 * Asks the visits endpoint which functions the current hospital has opened. The service keeps
 * nothing of the answer, so each call sends its own request through the bus.
 */
import { HttpServiceBus } from '@/app/HttpServiceBus'
import { Current } from '@/common/Current'
import type { OnReply } from '@/common/LoadedRecord'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { VISITS } from './ZeredeService'

/** What a hospital adds to the history of its patients. */
export interface OpenedFunction {
  FUNCTION_NAME?: string
}

export class ChangeSettingService extends Live {
  constructor(
    private readonly http: HttpServiceBus,
    private readonly current: Current,
  ) {
    super()
  }

  queryOpenedFunction(onReply: OnReply<OpenedFunction[]>, onError: () => void) {
    // The hospital id is read at the moment of the call, so after a switch of hospital the
    // question has to be put again. The reply goes on unmapped, and its data may be null.
    this.http.connect<OpenedFunction[] | null>({
      url: VISITS,
      params: { op: 'getVisitTreeAuthorityList', HOSPITAL_ID: this.current.hospital.id },
      onSuccess: onReply,
      onError,
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    ChangeSettingService: ChangeSettingService
  }
}

VumoModule()
  .group('vumo.helvaran.changeSetting.service')
  .type('service')
  .name('ChangeSettingService')
  .params(['HttpServiceBus', 'Current'])
  .action((...services) => new ChangeSettingService(...services))
  .build()
