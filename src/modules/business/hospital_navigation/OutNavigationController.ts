/*
 * Runs a map page that leads from the user to a hospital or shows the hospitals nearby. `showPage`
 * starts a chain: the hospital's position, the user's position, a comparison of their cities, then
 * a route. If either position is missing, the chain ends there and `status` says so. The steps are
 * asynchronous, so each run takes a ticket from `begin`, by which positions, routes and places
 * that arrive after a newer run has begun are dropped.
 */
import { leaveScreen } from '@/common/navigation'
import {
  currentPoint,
  findPlaces,
  findRoute,
  placeAt,
  type FoundPlace,
  type MapPoint,
  type Point,
  type Route,
  type TravelMode,
} from '@/common/web_map'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoBDMapService } from '@/vumo_framework/device/VumoBDMapService'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { type Destination, OutNavigationService } from './OutNavigationService'

declare module '@/screen_framework/states' {
  interface Opened {
    navigation_out: Destination
  }
}

const STATE = 'navigation_out'
/**
 * `selected` is the index into this list, so the order must stay.
 */
const modes: TravelMode[] = ['transit', 'walking', 'driving']
/** Metres around the user that a phone shows at the map's usual scale. */
const AROUND = 6000

/** The way from the user to a hospital, and the hospitals around the user. */
export class OutNavigationController extends Scope {
  /** 0 transit, 1 walking, 2 driving. */
  selected = 0
  /** The route is described below the map. */
  isShow = true
  isShowBtns = true
  hospital: MapPoint | null = null
  own: Point | null = null
  route: Route | null = null
  /**
   * Null while the page is about one hospital; an empty array means that the search nearby gave
   * nothing.
   */
  places: FoundPlace[] | null = null
  /** Instead of the description. */
  status: { state: 'loading' | 'ready' | 'refused' | 'failed'; text?: string } = { state: 'loading' }
  private readonly destination: Destination
  /** Only the latest search counts. */
  private search = 0

  constructor(
    private readonly router: Router,
    private readonly message: VumoMessageService,
    private readonly i18n: VumoI18nService,
    private readonly map: VumoBDMapService,
    private readonly way: OutNavigationService,
  ) {
    super()
    const { hospitalId, hospitalName } = router.opened(STATE)
    this.destination = way.destination(hospitalId, hospitalName)
    this.showPage()
  }

  get points(): MapPoint[] {
    if (!this.places) return this.hospital ? [this.hospital] : []
    // The index serves as id, so an id is good only for the current `places`.
    return this.places.map((place, index) => ({ id: String(index), name: place.name, position: place }))
  }

  showPage() {
    const isLatest = this.begin()
    this.selected = 0
    this.isShowBtns = true
    // While this is null, `find` changes the selection but starts no search, so a tap can't
    // overtake the address.
    this.hospital = null
    this.way.getHospitalAddress(
      this.destination,
      (position) => {
        if (!isLatest()) return
        const { hospitalId, hospitalName } = this.destination
        this.hospital = { id: String(hospitalId), name: hospitalName, position }
        this.locate(isLatest)
      },
      (text) => (this.status = { state: text ? 'refused' : 'failed', text }),
    )
  }

  /**
   * Uses the device's position where `canNavigate` holds and the web map's otherwise. Both paths
   * end in `found` or `fail`, which check the ticket before they change any state.
   */
  private locate(isLatest: () => boolean) {
    const fail = () => {
      const text = this.i18n.get('navigation_out.noPosition', '没有找到您的位置，请打开定位后重试')
      if (isLatest()) this.status = { state: 'refused', text }
    }
    const found = (point: Point, city?: string) =>
      isLatest() && void this.getCurrentPointFunction(point, city)
    if (this.map.canNavigate) {
      this.map.getCurrentPosition(
        ({ latitude, longitude, city }) =>
          found({ latitude: Number(latitude), longitude: Number(longitude) }, city),
        fail,
      )
    } else {
      // The web map gives a point without a city, hence the second lookup; if that finds nothing,
      // the point is used all the same.
      void currentPoint().then(async (point) => (point ? found(point, (await placeAt(point))?.city) : fail()))
    }
  }

  /** The way to another city is worth a question. */
  async getCurrentPointFunction(point: Point, city?: string) {
    // Keeps the number of the running search instead of beginning a new one. If another search
    // starts or the screen is left during the wait below, neither a question nor a route follows.
    const search = this.search
    this.own = point
    // `hospital` is set by now, because `showPage` locates the user only after the address has
    // come.
    const place = await placeAt(this.hospital!.position)
    if (search !== this.search || !this.isHere) return
    // The question needs both cities; if either is unknown, the route is looked for straight away.
    if (!city || !place || city === place.city) return this.findByBus()
    this.message.confirm({
      content: this.i18n.get('navigation_out.InfoMsg', '您与医院不在同一个城市，是否继续导航？'),
      okText: this.i18n.get('navigation_out.goOn', '继续导航'),
      onSelect: (isOk) => {
        if (isOk) return void this.findMore()
        this.isShow = false
        // The answer may come when another screen is open, and that one must not be left instead.
        if (this.isHere) leaveScreen()
      },
    })
  }

  findByBus() {
    return this.find(0)
  }
  findByFoot() {
    return this.find(1)
  }
  findByCar() {
    return this.find(2)
  }
  findMore() {
    this.isShowBtns = false
    return this.findByCar()
  }

  async find(selected: number) {
    this.selected = selected
    const { own, hospital } = this
    // Without both positions only the selection changes; the running search and its status stay as
    // they are.
    if (!own || !hospital) return
    const isLatest = this.begin()
    const route = await findRoute(modes[selected], own, hospital.position)
    if (!isLatest()) return
    this.route = route
    this.status = { state: 'ready' }
    if (route) return
    this.tellFailure()
    // A failed search by car, index 2, leaves the description open; the other two close it.
    if (selected !== 2) this.isShow = false
  }

  async onNearByTap() {
    this.isShowBtns = false
    const { own } = this
    if (!own) {
      this.tellFailure()
      this.isShow = false
      return
    }
    const isLatest = this.begin()
    const places = await findPlaces('医院', own, AROUND)
    if (!isLatest()) return
    this.isShow = false
    // No result becomes an empty array, since null would make `points` fall back to the hospital's
    // own mark.
    this.places = places ?? []
    this.status = { state: 'ready' }
  }

  onShowRouteTap() {
    this.showPage()
  }
  cancelBtn() {
    this.isShow = false
  }

  private get isHere() {
    return this.router.name === STATE
  }

  /** Clears the map for what is looked for next. */
  private begin() {
    // The returned check remembers its own number: once search 3 has begun, the check of search 2
    // compares 2 with 3 and fails.
    const search = ++this.search
    this.isShow = true
    this.route = null
    this.places = null
    this.status = { state: 'loading' }
    return () => search === this.search
  }

  private tellFailure() {
    const content = this.i18n.get('navigation_out.navigationFail', '导航失败，请选择其他方式')
    if (this.isHere) this.message.broadcast({ content })
  }
}

VumoModule()
  .group('vumo.helvaran.outNavigation.controller')
  .type('controller')
  .name('OutNavigationController')
  .params(['Router', 'VumoMessageService', 'VumoI18nService', 'VumoBDMapService', 'OutNavigationService'])
  .action((...services) => new OutNavigationController(...services))
  .build()
