/*
 * Loads the body parts and splits them into those that can be touched from the front and those
 * that can be touched from the back. dealData asks the server, chooses between its list and the
 * built-in one, and hands both halves to the caller in a single reply. A part belongs to both
 * sides unless its code is listed as one-sided.
 */
import { HttpServiceBus } from '@/app/HttpServiceBus'
import { isCode } from '@/common/flags'
import type { OnReply } from '@/common/LoadedRecord'
import type { Code } from '@/common/records'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { BODY_POSITION, type BodyRegion } from './BODY_POSITION'

/** The parts of the body that can be touched from the front and from the back. */
export interface TouchedRegions {
  front: BodyRegion[]
  back: BodyRegion[]
}

/**
 * The lists exclude: a code here is dropped from the other side, so 32 is missing at the front and
 * 1 at the back, while a code in neither list, such as 8, shows on both.
 */
const ONLY_BACK = [32, 33, 34, 35]
const ONLY_FRONT = [1, 2, 3, 4, 5, 6, 7, 10, 11, 20, 21, 36]
const isOneOf = (codes: Code[]) => (region: BodyRegion) => isCode(region.BODY_CODE, ...codes)

/** The parts of the body, which the server may name anew. */
export class TriagePicService extends Live {
  constructor(private readonly http: HttpServiceBus) {
    super()
  }

  dealData(onReply: OnReply<TouchedRegions>, onError: () => void) {
    this.http.connect<{ bodyInfo?: BodyRegion[] } | null>({
      url: 'triage/action/BodyPositionActionC.jspx',
      params: { op: 'initBodyPosition' },
      showLoading: false,
      cache: { by: 'TIME', value: 600 },
      onError,
      onSuccess: ({ success, message, data }) => {
        // The server's list counts only with the message 'useData'. An empty array is truthy and
        // is taken as it is.
        const regions = (message === 'useData' && data?.bodyInfo) || BODY_POSITION.bodyInfo
        const isHidden = { front: isOneOf(ONLY_BACK), back: isOneOf(ONLY_FRONT) }
        onReply({
          success: success ?? true,
          message,
          data: {
            front: regions.filter((region) => !isHidden.front(region)),
            back: regions.filter((region) => !isHidden.back(region)),
          },
        })
      },
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    TriagePicService: TriagePicService
  }
}

VumoModule()
  .group('vumo.helvaran.triagePic.service')
  .type('service')
  .name('TriagePicService')
  .params(['HttpServiceBus'])
  .action((http) => new TriagePicService(http))
  .build()
