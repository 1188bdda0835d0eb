/*
 * Gathers what the call screen needs from the device and the servers, and sends the report about
 * the patient. A position is delivered in stages through one callback: the point first, then an
 * address where one is found, then the city and place codes that the query for the emergency
 * number needs. Each stage is a new or fuller object, so the receiver simply replaces the last
 * one. The report takes whichever stage was reached and the user record stored earlier.
 */
import { AppConfig } from '@/app/AppConfig'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { HttpServiceBus } from '@/app/HttpServiceBus'
import { Current } from '@/common/Current'
import { isCode } from '@/common/flags'
import { ageText } from '@/common/age'
import type { CustomPatient } from '@/common/records'
import { currentPoint, placeAt, pointOf, type Place } from '@/common/web_map'
import { Live } from '@/screen_framework/scope'
import { VumoBDMapService } from '@/vumo_framework/device/VumoBDMapService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { MultipleQueryCityService } from '../multiplequery/MultipleQueryCityService'

const { USER_ACT_INFO } = CACHE_CONSTANTS.STORAGE_CACHE

/**
 * The spelling `longtitude` belongs to this type; the points it is made from and the report's
 * parameter say `longitude`, so the name changes on the way in and again on the way out.
 */
export interface Position {
  latitude: number
  longtitude: number
  /** Empty as long as nobody has named the point. */
  address: string
  /** Where the point lies; missing until it is known. */
  cityCode?: string
  /**
   * The place's own code, or the city's code where the place has none.
   */
  placeCode?: string
}

/** What an emergency call needs. Nothing here keeps anybody waiting: no spinner, and failures stay silent. */
export class CallAmbulanceService extends Live {
  constructor(
    private readonly http: HttpServiceBus,
    private readonly caches: CacheServiceBus,
    private readonly current: Current,
    private readonly map: VumoBDMapService,
    private readonly cities: MultipleQueryCityService,
  ) {
    super()
  }

  /** Calls `onLocated` with the point, and again whenever more is known about it. */
  async getUserLocationInfo(onLocated: (position: Position) => void, onFail: () => void) {
    // Where the map service draws maps it also supplies the point and the city, by callbacks;
    // elsewhere the functions of web_map do, by promises. Both ways end in findCodes.
    if (this.map.drawsMaps) {
      return this.map.getLatitudeAndLongtitudeInIOS(({ Latitude, Longtitude, address = '' }) => {
        const point = pointOf(Latitude, Longtitude)
        if (!point) return onFail()
        const position = { latitude: point.latitude, longtitude: point.longitude, address }
        onLocated(position)
        // The point has been delivered by now, so a failure here is swallowed and does not call
        // `onFail`.
        this.map.getCityCodeInIOS(
          ({ city, district = '' }) => city && this.findCodes(position, { city, district }, onLocated),
          () => {},
        )
      }, onFail)
    }
    const point = await currentPoint()
    if (!point) return onFail()
    const position = { latitude: point.latitude, longtitude: point.longitude, address: '' }
    onLocated(position)
    const place = await placeAt(point)
    // The point already delivered stands, with an empty address and no codes.
    if (!place) return
    // Without an address of its own the point is named by city and district: "杭州市" and "西湖区" give
    // "杭州市西湖区".
    const named = { ...position, address: place.address || place.city + place.district }
    onLocated(named)
    // Passes the named position on, so that the delivery with codes keeps the address.
    this.findCodes(named, place, onLocated)
  }
  private findCodes(position: Position, place: Place, onLocated: (position: Position) => void) {
    this.cities.cityOf(place, (city) => {
      // A city that is not found brings no further delivery; the position stays without codes.
      if (!city) return
      const { CITY_CODE: cityCode, PLACE_CODE } = city
      // `||` also replaces an empty PLACE_CODE: with CITY_CODE "110100" and PLACE_CODE "" the
      // placeCode is "110100".
      onLocated({ ...position, cityCode, placeCode: PLACE_CODE || cityCode })
    })
  }

  /** The emergency number of a place. */
  queryHelpPhone({ cityCode, placeCode }: Position, onNumber: (number: string) => void) {
    this.http.connect<string | null>({
      url: '/hospitalInform/action/HospitalinforActionC.jspx',
      params: { op: 'queryHelpPhoneActionC', CITY_CODE: cityCode, COUNTY_CODE: placeCode },
      showLoading: false,
      onSuccess({ data }) {
        // Null becomes "", which the pattern refuses. It wants a digit followed by at least one
        // more digit or hyphen: " 999 " passes once trimmed, "0571-120" passes, a single "1" does
        // not.
        const number = String(data ?? '').trim()
        // Whatever else has come would only be dialled in vain.
        if (/^\d[\d-]+$/.test(number)) onNumber(number)
      },
    })
  }

  /** The account's patients, without those of the experience hospital. */
  queryPatients(onPatients: (patients: CustomPatient[]) => void) {
    // Tied to the user before the request goes out, because the account may change before the
    // answer comes.
    const show = this.current.whileSame(onPatients, 'user')
    this.http.connect<CustomPatient[] | null>({
      url: '/center/action/CustomPatientAction.jspx',
      params: { op: 'queryCustomPatient', USER_ID: this.current.user.USER_ID, FLAG: 'cloud' },
      showLoading: false,
      // A failed reply calls nothing, so the receiver keeps the list it has; a successful one with
      // null data hands over an empty list.
      onSuccess: ({ success, data }) => {
        if (success) show((data ?? []).filter(({ PATIENT_TYPE }) => !isCode(PATIENT_TYPE, 0)))
      },
    })
  }

  /** The user's id on the patient-group server travels with the report. */
  getIMUserInfo() {
    const storage = this.caches.getStorageCache()
    // A stored record is used as it is, without another request.
    if (storage.get(USER_ACT_INFO)) return
    // Taken before the request and asked again on the answer, so that one user's record is not
    // stored for the next.
    const isSame = this.current.mark('user')
    this.http.connect({
      url: 'third:userManage/user/accountinfo/get',
      showLoading: false,
      onSuccess: ({ success, data }) => success && isSame() && storage.set(USER_ACT_INFO, data),
    })
  }

  /** Tells the ambulance service who needs help, and where as far as that is known. */
  sendInfoToSH(patient: CustomPatient, position: Position | null) {
    // The report wants bare years: "35岁" is sent as "35", and an age in months such as "8个月" as 0.
    const age = ageText(patient.DATE_OF_BIRTH)
    this.http.connect({
      url: 'third:ambulanceCalling/getPatientInfo',
      params: {
        latitude: position?.latitude,
        longitude: position?.longtitude,
        adCode: position?.placeCode,
        userId: this.current.user.USER_ID,
        userVsId: patient.USER_VS_ID,
        scUserId: this.caches.getStorageCache().get<{ scUserId?: string }>(USER_ACT_INFO)?.scUserId,
        patientName: patient.OFTEN_NAME,
        age: age.endsWith('个月') ? 0 : age.replace('岁', ''),
        dateOfBirth: patient.DATE_OF_BIRTH?.slice(0, 10),
        sex: patient.SEX,
        phoneNo: patient.PHONE,
        idNo: patient.ID_NO,
        opVersion: AppConfig.VERSION,
      },
      showLoading: false,
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    CallAmbulanceService: CallAmbulanceService
  }
}

// The names in `params` stand in the order of the constructor's parameters, since the services are
// spread into it by position.
VumoModule()
  .group('vumo.helvaran.call_for_help.service')
  .type('service')
  .name('CallAmbulanceService')
  .params(['HttpServiceBus', 'CacheServiceBus', 'Current', 'VumoBDMapService', 'MultipleQueryCityService'])
  .action((...services) => new CallAmbulanceService(...services))
  .build()
