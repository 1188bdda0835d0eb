/*
 * Asks the advert endpoint two questions, told apart by `op`: one for a single advert, one for a
 * hospital's introduction. Both go through the shared HTTP bus with the same cache rule and
 * without the loading sign, and answer through callbacks.
 */
import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { OnReply } from '@/common/LoadedRecord'
import type { Code } from '@/common/records'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

/**
 * Every field may be missing, so a reader has to cope with an empty record.
 */
export interface AdvertDetail {
  /** Markup. */
  ADV_HOSPITAL_INTRO?: string
  /** The hospital's website. */
  ADV_LOCAL?: string
}

/**
 * Extends the advert's fields, so that one text screen can show either record.
 */
export interface HospitalIntroduction extends AdvertDetail {
  HOSPITAL_NAME?: string
  HOSPITAL_LEVEL?: string
  HOSPITAL_SCORE?: Code
  SHOW_SCORE?: Code | boolean
  LOGO_PHOTO?: string
}

const ADVERTS = '/advertisement/action/AdvappActionC.jspx'
const aMinute = { by: 'TIME', value: 60 } as const

/** What the server says about a hospital and about its adverts. */
export class HospitalDetailService extends Live {
  constructor(private readonly http: HttpServiceBus) {
    super()
  }

  loadHospitalDetail(
    hospitalId: string,
    advId: string,
    onReply: OnReply<AdvertDetail>,
    onError?: () => void,
  ) {
    this.http.connect<AdvertDetail[] | undefined>({
      url: ADVERTS,
      params: { op: 'queryAdvInfo', hospitalId, ADV_ID: advId },
      cache: aMinute,
      showLoading: false,
      // The server answers with a list, of which the first advert counts. An empty or missing list
      // gives `data: undefined` while the other fields of the reply, such as its success, stay.
      onSuccess: ({ data, ...reply }) => onReply({ ...reply, data: data?.[0] }),
      onError,
    })
  }

  /**
   * The answer is a single record here, so the callback is passed on directly with nothing to
   * unpack.
   */
  loadHospitalIntroduce(hospitalId: string, onReply: OnReply<HospitalIntroduction>, onError?: () => void) {
    this.http.connect<HospitalIntroduction | undefined>({
      url: ADVERTS,
      params: { op: 'queryHospitalIntroduceActionC', hospitalId },
      cache: aMinute,
      showLoading: false,
      onSuccess: onReply,
      onError,
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    HospitalDetailService: HospitalDetailService
  }
}

VumoModule()
  .group('vumo.helvaran.hospital.hospital_detail.service')
  .type('service')
  .name('HospitalDetailService')
  .params(['HttpServiceBus'])
  .action((...services) => new HospitalDetailService(...services))
  .build()
