/*
 * Finds the user, asks the server what lies near that point and keeps the last good answer for the
 * screens that share it. getNearHospitalInfo runs the chain: locate yields a point and a place,
 * the city is turned into the name to ask for, and sendHospitalInfo fetches and converts the rows.
 * Position, address, rows and time are stored together on success, so a failure leaves the former
 * answer as it was. Callers look at isFresh first, because getNearHospitalInfo asks anew on each
 * call.
 */
import { Current } from '@/common/Current'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { DeploymentConfig } from '@/app/DeploymentConfig'
import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { Code, HospitalRow } from '@/common/records'
import { shorten } from '@/common/text'
import { currentPoint, placeAt, type Place, type Point } from '@/common/web_map'
import { MUNICIPALITIES } from '@/modules/business/multiplequery/MultipleQueryCityService'
import type { Router } from '@/screen_framework/router'
import { Live } from '@/screen_framework/scope'
import { VumoBDMapService } from '@/vumo_framework/device/VumoBDMapService'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'

export interface NearbyHospitalRow extends HospitalRow {
  /** "1" hospital, "0" clinic. */
  HOSPITAL_TYPE?: Code
  /** Kilometres; the server's metres are converted when they arrive. */
  DISTANCE: number
  LONGITUDE?: Code
  LATITUDE?: Code
  /** Names joined by "/": departments, and what it offers in the app. */
  DEPT_NAME?: string
  ELEMENT_NAMES?: string
}

/**
 * Both lists are arrays by the time they are kept, as dealData turns a missing one into an empty
 * one.
 */
interface Surroundings {
  NEARBY: NearbyHospitalRow[]
  RECOMMEND: NearbyHospitalRow[]
}

/** Why there are none; the server's refusals and the network's failures have been shown. */
type Failure = 'no position' | 'refused' | 'failed'

const { MEMORY_CACHE } = CACHE_CONSTANTS
const AREA = '/area/action/AreaHospitalActionImplC.jspx'
/**
 * Milliseconds, thus five minutes: an answer 240000 old still holds, one 360000 old does not.
 */
const FRESH = 300000

/** The hospitals and clinics around the user. */
export class NearbyHospitalService extends Live {
  /** Street and house, and the city, where the user was found. */
  address = ''
  cityName = ''
  myPoint: Point | null = null
  /**
   * Set on success alone, so a failed attempt does not make old rows look new.
   */
  lastqueryTimeStamp = 0
  nearbyHospitalData: Surroundings | null = null

  constructor(
    private readonly current: Current,
    private readonly http: HttpServiceBus,
    private readonly caches: CacheServiceBus,
    private readonly message: VumoMessageService,
    private readonly i18n: VumoI18nService,
    private readonly router: Router,
    private readonly map: VumoBDMapService,
  ) {
    super()
  }

  /** The last answer still holds. */
  get isFresh() {
    return !!this.nearbyHospitalData && Date.now() - this.lastqueryTimeStamp < FRESH
  }

  /** Locates the user and keeps what lies around. */
  getNearHospitalInfo(onData: () => void, onFail: (why: Failure) => void) {
    this.locate((point, place) => {
      if (!point || !place) return onFail('no position')
      const { city, district, address = '' } = place
      // One of the two names goes out empty: 北京市 is sent as province 北京 without a city, 杭州市 as a
      // city without a province.
      const isMunicipality = MUNICIPALITIES.includes(city)
      // The district decides here, because the rest of 咸阳市 is asked for under its own name.
      const isYangling = city === '咸阳市' && district === '杨陵区'
      const name = isYangling ? '杨凌示范区' : city === '吐鲁番地区' ? '吐鲁番市' : city
      this.sendHospitalInfo(
        isMunicipality ? city.slice(0, 2) : '',
        isMunicipality ? '' : name,
        point,
        (data) => {
          // cityName keeps the city as it was located, not the name that was sent: 吐鲁番地区 stays,
          // though 吐鲁番市 was asked for.
          Object.assign(this, { address, cityName: city, myPoint: point, nearbyHospitalData: data })
          this.lastqueryTimeStamp = Date.now()
          onData()
        },
        onFail,
      )
    })
  }

  /** Where the user is, as far as that can be found out. */
  locate(onFound: (point?: Point | null, place?: Place | null) => void) {
    // Where the map plugin draws no maps, the position comes from the web side. A missing point
    // skips the lookup of the place and is handed on as it is.
    if (!this.map.drawsMaps)
      return void currentPoint().then(async (point) => onFound(point, point && (await placeAt(point))))
    // Calling back without arguments is how a failure is told; getNearHospitalInfo makes 'no
    // position' of it.
    const fail = () => onFound()
    this.map.getCityNameInIOS((city) => {
      this.map.getLatitudeAndLongtitudeInIOS(({ Latitude, Longtitude, address }) => {
        // Number gives NaN for undefined and for text that is no number, so these end as a
        // failure, and so does a coordinate of exactly 0.
        if (!Number(Latitude) || !Number(Longtitude)) return fail()
        const point = { latitude: Number(Latitude), longitude: Number(Longtitude) }
        onFound(point, { city, district: '', address })
      }, fail)
    }, fail)
  }

  sendHospitalInfo(
    provinceName: string,
    cityName: string,
    { latitude, longitude }: Point,
    onData: (data: Surroundings) => void,
    onFail: (why: Failure) => void,
  ) {
    // The reason is broadcast before the caller hears of the refusal, so callers need not show it
    // again.
    const refuse = (content?: string) => {
      this.message.broadcast({ content })
      onFail('refused')
    }
    const memory = this.caches.getMemoryCache()
    this.http.connect<Partial<Surroundings> | undefined>({
      url: AREA,
      params: {
        op: 'querySurroundingHospital',
        provinceName,
        cityName,
        longitude,
        latitude,
        userType: this.current.user.USER_TYPE ?? '',
        operateUserSource: memory.get(MEMORY_CACHE.CURRENT_USER_SOURCE),
      },
      showLoading: false,
      onSuccess: ({ success, message, data }) => {
        // A success that brings no data counts as a refusal, too.
        if (!success || !data) return refuse(message)
        const { BRANCH_VER_CODE, EDITION_54_CITY } = DeploymentConfig
        // This edition serves one city: an answer for another is dropped and refused. The name
        // compared is the one that was sent, not the one that was located.
        if (BRANCH_VER_CODE === '54' && cityName !== EDITION_54_CITY?.CITY_NAME)
          return refuse(this.i18n.get('nearby_hospital.noHospital', '该地区未查询到上线医院'))
        onData({ NEARBY: this.dealData(data.NEARBY), RECOMMEND: this.dealData(data.RECOMMEND) })
      },
      onError: () => onFail('failed'),
    })
  }

  dealData(rows?: NearbyHospitalRow[] | null): NearbyHospitalRow[] {
    // Metres become kilometres with one decimal: 437 / 100 is 4.37, rounds to 4 and gives 0.4; a
    // missing distance gives 0. Run it once per answer, since a second pass would shrink the
    // distances again.
    return (rows ?? []).map((row) => ({
      ...row,
      DEPT_NAME: shorten(row.DEPT_NAME, 35),
      DISTANCE: Math.round(Number(row.DISTANCE ?? 0) / 100) / 10,
    }))
  }

  /**
   * Nobody waits for this count: there is no callback, and the caller goes on at once.
   */
  saveClickCount(hospitalId: string) {
    this.http.connect({
      url: AREA,
      params: { op: 'updateHospitalVistCount', hospitalID: hospitalId },
      showLoading: false,
      refusal: 'TOAST',
    })
  }

  showGetLocationFail() {
    // Back must not lead here again, and a change of screen closes what is open.
    this.router.makeBehindCurrent()
    this.router.go('home->MAIN_TAB')
    this.message.message({
      content: this.i18n.get(
        'nearby_hospital.nearbyHospitalTips',
        '当前没有获取到您的定位信息，请进行其他操作!',
      ),
      okText: this.i18n.get('commonText.iknowMsg', '我知道了'),
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    NearbyHospitalService: NearbyHospitalService
  }
}

// The names in params stand in the order of the constructor's parameters, since action spreads the
// services into it; change both together.
VumoModule()
  .group('vumo.helvaran.nearbyHospital.service')
  .type('service')
  .name('NearbyHospitalService')
  .params([
    'Current',
    'HttpServiceBus',
    'CacheServiceBus',
    'VumoMessageService',
    'VumoI18nService',
    'Router',
    'VumoBDMapService',
  ])
  .action((...services) => new NearbyHospitalService(...services))
  .build()
