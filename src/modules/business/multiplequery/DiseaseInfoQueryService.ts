/*
 * Asks the disease guide about a disease and turns its answers into rows with the field names used
 * by the search and booking screens. The texts take one request. The departments take two in a
 * row: first the kinds of department for the disease, then the hospitals' departments of those
 * kinds, and the caller hears once, when both are there. All requests go through the private
 * `ask`, where a refused request is told to the user.
 */
import type { ServerResult } from '@/app/HttpServiceBusService'
import { Live } from '@/screen_framework/scope'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { DiseaseGuideService } from '../triage/DiseaseGuideService'
import type { Disease } from './MultipleQueryService'

/** A chapter about a disease; the first one sums it up. */
export interface DiseaseText {
  liName?: string
  /** Marked-up text. */
  liInfo?: string
}

/** A kind of department that treats a disease. */
interface DeptKind {
  juniorId: string
  juniorName: string
}

/** A hospital's department of such a kind. */
interface RealDept {
  hospitalCodeXian: string
  hospitalName: string
  hospitalLogo?: string
  provinceCode: string
  provinceName: string
  cityCode: string
  cityName: string
  hospitalAddress?: string
  deptCodeXian: string
  deptName: string
}

/**
 * Has neither `INFO_TYPE` nor `INFO_MAPPING_ID`, so `FoundItemsService` takes such a row for a
 * department and does not count it as a search hit.
 */
export interface DiseaseDeptRow {
  HOSPITAL_ID: string
  HOSPITAL_NAME: string
  HOSPITAL_PICTURE?: string
  PROVINCE_CODE: string
  PROVINCE_NAME: string
  CITY_CODE: string
  CITY_NAME: string
  HOSPITAL_ADDRESS?: string
  DEPT_CODE: string
  DEPT_NAME: string
  showText: string
}

/**
 * Callers get the data alone; whether the request succeeded is settled before they are called.
 */
type Reply<T> = Pick<ServerResult<T>, 'data'>
type Reaction<T> = (reply: Reply<T>) => void

/** What a disease is, and the departments that treat it. */
export class DiseaseInfoQueryService extends Live {
  constructor(
    private readonly guide: DiseaseGuideService,
    private readonly message: VumoMessageService,
  ) {
    super()
  }

  getDiseaseInfo(
    { diseaseName, diseaseId }: Disease,
    onReply: Reaction<DiseaseText[] | undefined>,
    onFail?: () => void,
  ) {
    this.ask({ op: 'info', diseaseName, diseaseId, requestSource: '0' }, onReply, onFail)
  }

  /** The kinds of department and, with any, the hospitals' departments of these kinds. */
  getDeptInfo(
    disease: Disease,
    onReply: (kinds: Reply<DeptKind[] | undefined>, departments?: DiseaseDeptRow[]) => void,
    onFail?: () => void,
  ) {
    this.ask<DeptKind[] | undefined>(
      { op: 'deptInfo', diseaseId: disease.diseaseId },
      (reply) => {
        const kinds = reply.data ?? []
        // Without a kind there is nothing to look up, so the second request is skipped and the
        // departments stay undefined.
        if (!kinds.length) return onReply(reply)
        // The two lists are joined differently: kinds 12 "A" and 15 "B" give the codes "12|15" but
        // the names "A|B|", with a bar at the end.
        const codes = kinds.map(({ juniorId }) => juniorId).join('|')
        const names = kinds.map(({ juniorName }) => `${juniorName}|`).join('')
        this.getDeparts(disease, codes, names, reply, onReply, onFail)
      },
      onFail,
    )
  }

  /**
   * Second step of `getDeptInfo`. The kinds travel along so that both results reach `onReply`
   * together; if this request fails, the kinds are not reported either and `onFail` runs instead.
   */
  private getDeparts(
    { diseaseName, diseaseId }: Disease,
    juniorCode: string,
    juniorName: string,
    kinds: Reply<DeptKind[] | undefined>,
    onReply: (kinds: Reply<DeptKind[] | undefined>, departments: DiseaseDeptRow[]) => void,
    onFail?: () => void,
  ) {
    this.ask<RealDept[] | undefined>(
      { op: 'real', provinceCode: '', cityCode: '', juniorCode, juniorName, diseaseName, diseaseId },
      ({ data }) => onReply(kinds, (data ?? []).map(asRow)),
      onFail,
    )
  }

  /**
   * An answer can arrive and still be a refusal: its message is then broadcast before `onFail`
   * runs. When the request itself fails, `onFail` is called directly and nothing is broadcast
   * here.
   */
  private ask<T>(params: Record<string, string>, onReply: Reaction<T>, onFail?: () => void) {
    this.guide.ask<T>(
      params,
      (reply) => {
        if (reply.success) return onReply({ data: reply.data as T })
        this.message.broadcast({ content: reply.message, duration: 3000 })
        onFail?.()
      },
      onFail,
    )
  }
}

/**
 * Sets each field by name, so whatever else the server sends is dropped. `showText` repeats the
 * department's name.
 */
const asRow = (dept: RealDept): DiseaseDeptRow => ({
  HOSPITAL_ID: dept.hospitalCodeXian,
  HOSPITAL_NAME: dept.hospitalName,
  HOSPITAL_PICTURE: dept.hospitalLogo,
  PROVINCE_CODE: dept.provinceCode,
  PROVINCE_NAME: dept.provinceName,
  CITY_CODE: dept.cityCode,
  CITY_NAME: dept.cityName,
  HOSPITAL_ADDRESS: dept.hospitalAddress,
  DEPT_CODE: dept.deptCodeXian,
  DEPT_NAME: dept.deptName,
  showText: dept.deptName,
})

declare module '@/screen_framework/injector' {
  interface Injectables {
    DiseaseInfoQueryService: DiseaseInfoQueryService
  }
}

VumoModule()
  .group('vumo.helvaran.multiplequery.diseaseinfoquery.service')
  .type('service')
  .name('DiseaseInfoQueryService')
  .params(['DiseaseGuideService', 'VumoMessageService'])
  .action((...services) => new DiseaseInfoQueryService(...services))
  .build()
