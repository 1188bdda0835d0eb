/*
 * Shows the nearby hospitals and clinics as a list and on a map, and opens the one that is chosen.
 * The rows belong to the shared service; this controller derives the narrowed list, the map points
 * and the service names from them at each read, so a new answer needs no copying. Where the device
 * plugin draws the map, show hands it the rows and leaving the screen removes it again.
 */
import { isCode } from '@/common/flags'
import { type MapPoint, pointOf } from '@/common/web_map'
import { HospitalSwitchService } from '@/modules/business/hospital/HospitalSwitchService'
import type { Router } from '@/screen_framework/router'
import { VumoBDMapService } from '@/vumo_framework/device/VumoBDMapService'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { NearbyHospitalService, type NearbyHospitalRow } from './NearbyHospitalService'
import { NearbyScreen } from './NearbyScreen'

const STATE = 'surrounding_hospital'

/** What the home screens call the services that the list names. */
const serviceNames: Record<string, string> = {
  满意度: '门诊满意度',
  我的排队: '排队叫号',
  我的报告单: '报告查询',
  我的费用: '门诊缴费',
  住院费用: '住院缴费',
  医院导航: '院内导航',
  体检单: '体检报告',
}

/** The hospitals and clinics around the user, of which one can be entered. */
export class SurroundingHospitalController extends NearbyScreen {
  kind: 'all' | 'hospital' | 'clinic' = 'all'

  constructor(
    router: Router,
    listeners: VumoListenerRegister,
    nearby: NearbyHospitalService,
    private readonly map: VumoBDMapService,
    private readonly hospitals: HospitalSwitchService,
  ) {
    super(STATE, router, listeners, nearby)
    // The counterpart of show: the plugin's map is taken away before the screen is left.
    listeners.regist({ focus: STATE, when: 'BEFORE_LEAVE', action: () => this.removeMap() })
  }

  /**
   * The page draws a map exactly where the plugin does not.
   */
  get drawsMap() {
    return !this.map.drawsMaps
  }
  private get rows() {
    return this.nearby.nearbyHospitalData?.NEARBY ?? []
  }
  get hasBothKinds() {
    // The set holds true and false at most, so a size of 2 means that both kinds occur; an empty
    // list gives 0.
    return new Set(this.rows.map(isClinic)).size > 1
  }
  get nearbyhospitalinfo() {
    // With one kind in the rows the choice is ignored, so a kept 'clinic' cannot empty a list of
    // hospitals.
    if (this.kind === 'all' || !this.hasBothKinds) return this.rows
    return this.rows.filter((row) => isClinic(row) === (this.kind === 'clinic'))
  }
  /** Those whose place is known. */
  get pointList(): MapPoint[] {
    // flatMap drops a row by giving [] for it, so the points can be fewer than the rows.
    return this.rows.flatMap(({ HOSPITAL_ID: id, HOSPITAL_NAME: name, LATITUDE, LONGITUDE }) => {
      const position = pointOf(LATITUDE, LONGITUDE)
      return position ? [{ id, name, position }] : []
    })
  }

  protected override show() {
    super.show()
    const ignore = () => {}
    // The plugin gets the full rows, whatever kind the list is narrowed to.
    this.map.showSurroundingMapIOS(ignore, ignore, this.rows)
  }

  services({ ELEMENT_NAMES }: NearbyHospitalRow) {
    // Empty parts are dropped: "我的费用//体检单" gives 门诊缴费 and 体检报告, and a missing text gives an empty
    // list. Names without an entry stay as they are.
    return (ELEMENT_NAMES ?? '')
      .split('/')
      .filter(Boolean)
      .map((name) => serviceNames[name] ?? name)
  }

  selectNearHospital(row: NearbyHospitalRow) {
    this.nearby.saveClickCount(row.HOSPITAL_ID)
    // The change of screen waits in the callback, so it does not happen unless openIn calls back.
    this.hospitals.openIn(row, () => {
      if (isClinic(row)) this.router.go('homeClinic', { clinicInfo: row })
      else this.router.go('home->MAIN_TAB', { surroundingGoBack: true })
    })
  }

  detailMap() {
    this.router.go('detail_map', { myPoint: this.nearby.myPoint, pointList: this.pointList })
  }

  private removeMap() {
    const ignore = () => {}
    this.map.destorySurroundMapIOS(ignore, ignore, [{ destoryType: 'surroundingMap' }])
  }
}

/**
 * Standing below the class is fine, as the methods read it when they run, after the module has
 * been evaluated.
 */
const isClinic = ({ HOSPITAL_TYPE }: NearbyHospitalRow) => isCode(HOSPITAL_TYPE, 0)

VumoModule()
  .group('vumo.helvaran.surroundingHospital.controller')
  .type('controller')
  .name('SurroundingHospitalController')
  .params([
    'Router',
    'VumoListenerRegister',
    'NearbyHospitalService',
    'VumoBDMapService',
    'HospitalSwitchService',
  ])
  .action((...services) => new SurroundingHospitalController(...services))
  .build()
