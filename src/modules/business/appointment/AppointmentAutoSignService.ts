/*
 * Compares the phone's position with the place and radius a hospital sets for checking in, then
 * asks the server for a check-in or reports why there was none. autoSign leads: it finds hospital
 * and patient, then runs a chain of callbacks, getSignParam for the range, getlocation for the
 * position and getGreatCircleDistance for the comparison, which ends in sign or recodeFailSign.
 * The service keeps no state of its own between calls; the current hospital and patient are read
 * from the caches whenever they are needed.
 */
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { HttpServiceBus } from '@/app/HttpServiceBus'
import { isCode } from '@/common/flags'
import type { CurrentUserRecord, CustomPatient, HospitalInfo } from '@/common/records'
import { currentPoint } from '@/common/web_map'
import { HospitalService } from '@/modules/business/hospital/HospitalService'
import { plugins } from '@/screen_framework/plugins'
import { Live } from '@/screen_framework/scope'
import { VumoBDMapService } from '@/vumo_framework/device/VumoBDMapService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { RecordRef } from './booked_record'

const EARTH_RADIUS = 6378137
const ENDPOINT = '/appoint/action/AppointActionC.jspx'
const { MEMORY_CACHE, STORAGE_CACHE } = CACHE_CONSTANTS

type Degrees = number | string
type OnPosition = (longitude: Degrees, latitude: Degrees) => void

/** Checks the current patient in when the phone is at the hospital; the user sees nothing of it. */
export class AppointmentAutoSignService extends Live {
  constructor(
    private readonly http: HttpServiceBus,
    private readonly caches: CacheServiceBus,
    private readonly hospitals: HospitalService,
    private readonly map: VumoBDMapService,
  ) {
    super()
  }

  /** false: there is no hospital to check in at. */
  autoSign(hospitalId?: string) {
    // An empty hospitalId counts as none given, so the stored hospital steps in for it too.
    const hospital = hospitalId || this.hospitalId
    if (!hospital) return false
    // Kept for the comparison below: range and position arrive later, and the current patient may
    // have changed by then.
    const patient = this.patientId
    if (!patient) return true
    this.getSignParam(hospital, (longitude, latitude, radius) =>
      this.getlocation((ownLongitude, ownLatitude) => {
        // The server checks in whoever is current when it is asked.
        if (this.patientId !== patient) return
        // The callbacks hand over longitude first, but this method takes latitude first, so the
        // pairs are turned round here. All four may be strings, so a mix-up would pass the type
        // check.
        const distance = this.getGreatCircleDistance(latitude, longitude, ownLatitude, ownLongitude)
        // The -1 for an unknown position must be caught first, since it is also less than any
        // positive radius and would check the patient in. After that the comparison is strict:
        // with a radius of '500', 499.9 metres signs and exactly 500 is recorded as too far. A
        // radius that is no number compares as false and ends as type 3.
        if (distance < 0) this.recodeFailSign(2, '未获取到用户经纬坐标')
        else if (distance < Number.parseInt(radius)) this.sign(hospital)
        else this.recodeFailSign(3, '不在签到范围内', ownLatitude, ownLongitude, distance, radius)
      }),
    )
    // Returned before any reply is in: true does not mean that the patient was checked in.
    return true
  }

  /** Where the hospital lies and how near one must be, in metres; silent when it takes no part. */
  getSignParam(hospitalId: string, onRange: (longitude: string, latitude: string, radius: string) => void) {
    this.hospitals.getParamValueByName(hospitalId, 'IS_SIGN,IS_TOHOSPITAL,SIGN_RANGE', ({ data }) => {
      if (!data || !isCode(data.IS_SIGN, 1) || !isCode(data.IS_TOHOSPITAL, 1)) return
      // SIGN_RANGE reads as longitude, latitude, a hyphen and the radius: '113.2,23.1-500' gives
      // '113.2', '23.1' and '500'. An empty value leaves latitude and radius undefined, and
      // onRange is not called.
      const [place, radius] = String(data.SIGN_RANGE ?? '').split('-')
      const [longitude, latitude] = place.split(',')
      if (latitude !== undefined && radius !== undefined) onRange(longitude, latitude, radius)
    })
  }

  /** Without `onFail` the server is told that a shell could not say where it is. */
  getlocation(onPosition: OnPosition, onFail?: () => void) {
    const fail = onFail ?? (() => this.recodeFailSign(2, '未打开定位系统'))
    const platform = plugins().device?.platform
    if (platform === 'iOS') {
      this.map.getLatitudeAndLongtitudeInIOS(({ Latitude, Longtitude }) => {
        // A coordinate of 0 or one that is no number is not passed on; neither onPosition nor fail
        // runs then.
        if (Number(Latitude) && Number(Longtitude)) onPosition(Longtitude, Latitude)
      }, fail)
    } else if (platform === 'Android') {
      this.map.getCurrentPosition(({ latitude, longitude }) => {
        if (Number(latitude) && Number(longitude)) onPosition(longitude, latitude)
      }, fail)
    } else {
      // Outside the two shells a missing point reaches only a given onFail; the default report in
      // fail is not used here.
      void currentPoint().then((point) => (point ? onPosition(point.longitude, point.latitude) : onFail?.()))
    }
  }

  /** Metres between two points; -1 when the second is unknown. */
  getGreatCircleDistance(latitude1: Degrees, longitude1: Degrees, latitude2: Degrees, longitude2: Degrees) {
    if (!latitude2 || !longitude2) return -1
    const radians = (degrees: Degrees) => (Number(degrees) * Math.PI) / 180
    const [north, other] = [radians(latitude1), radians(latitude2)]
    const half = (difference: number) => Math.sin(difference / 2) ** 2
    // The haversine formula: chord is the squared half chord between the points on a sphere of
    // radius 1, and the arc sine turns it back into an angle. Two points 0.001 degrees of latitude
    // apart on one meridian give 111.3195 metres, rounded to four decimals.
    const chord =
      half(north - other) +
      Math.cos(north) * Math.cos(other) * half(radians(longitude1) - radians(longitude2))
    return Math.round(2 * Math.asin(Math.sqrt(chord)) * EARTH_RADIUS * 10000) / 10000
  }

  sign(hospitalId: string) {
    this.http.connect({
      url: ENDPOINT,
      params: { op: 'appointSignActionC', HOSPITAL_ID: hospitalId },
      showLoading: false,
    })
  }

  /** Tells the server why nobody was checked in: 2 no position, 3 too far away. */
  recodeFailSign(
    type: 2 | 3,
    detail: string,
    latitude: Degrees = 0,
    longitude: Degrees = 0,
    distance = 0,
    radius: Degrees = 0,
    /** Whose screen asks. */
    record?: RecordRef,
  ) {
    // The user may be missing from the cache; the report is then sent with USER_ID undefined. With
    // a record its hospital goes out, otherwise the stored one, while the patient is the current
    // one in both cases.
    const user = this.caches.getMemoryCache().get<CurrentUserRecord>(MEMORY_CACHE.CURRENT_USER_RECORD)
    this.http.connect({
      url: ENDPOINT,
      params: {
        op: 'recordAppointSignFailActionC',
        REG_ID: record?.REG_ID,
        HOSPITAL_ID: record?.HOSPITAL_ID ?? this.hospitalId,
        USER_ID: user?.USER_ID,
        USER_VS_ID: this.patientId,
        FAIL_TYPE: type,
        FAIL_DETAIL: detail,
        USER_LAT: latitude,
        USER_LNG: longitude,
        DISTANCE: distance,
        SIGN_RANGE: radius,
      },
      showLoading: false,
    })
  }

  private get hospitalId() {
    return this.caches.getStorageCache().get<HospitalInfo>(STORAGE_CACHE.HOSPITAL_INFO)?.id
  }
  private get patientId() {
    return this.caches.getMemoryCache().get<CustomPatient>(MEMORY_CACHE.CURRENT_CUSTOM_PATIENT)?.USER_VS_ID
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    AppointmentAutoSignService: AppointmentAutoSignService
  }
}

VumoModule()
  .group('vumo.helvaran.appointment.autoSign.service')
  .type('service')
  .name('AppointmentAutoSignService')
  .params(['HttpServiceBus', 'CacheServiceBus', 'HospitalService', 'VumoBDMapService'])
  .action((...services) => new AppointmentAutoSignService(...services))
  .build()
