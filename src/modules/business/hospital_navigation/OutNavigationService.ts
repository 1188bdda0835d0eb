/*
 * Takes the user to a hospital by whichever map the device offers. `openNavigationOut` completes
 * the destination and picks one of three ways: a map drawn by the device, a map client, or the
 * app's own map page. The first two fetch the hospital's coordinates through `getHospitalAddress`
 * before they open anything, while the page gets only id and name and calls the same method
 * itself.
 */
import { Current } from '@/common/Current'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { HttpServiceBus } from '@/app/HttpServiceBus'
import { whileHere } from '@/common/navigation'
import type { Code, HospitalRow } from '@/common/records'
import { type Point, pointOf } from '@/common/web_map'
import type { Router } from '@/screen_framework/router'
import { Live } from '@/screen_framework/scope'
import { VumoBDMapService } from '@/vumo_framework/device/VumoBDMapService'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'

export interface Destination {
  hospitalId?: string
  hospitalName: string
}

/** The way to a hospital. */
export class OutNavigationService extends Live {
  constructor(
    private readonly current: Current,
    private readonly http: HttpServiceBus,
    private readonly caches: CacheServiceBus,
    private readonly router: Router,
    private readonly message: VumoMessageService,
    private readonly i18n: VumoI18nService,
    private readonly map: VumoBDMapService,
  ) {
    super()
  }

  openNavigationOut(...hospital: Parameters<OutNavigationService['destination']>) {
    const destination = this.destination(...hospital)
    // The order counts: a device that draws maps gets its own map even if it can navigate as well.
    if (this.map.drawsMaps) this.openNavigationOutByIOS(destination)
    else if (this.map.canNavigate) this.openThirdMapClient(destination)
    else this.openNavigationOutByBMap(destination)
  }

  /** The current hospital unless another is named. */
  destination(hospitalId = this.current.hospital.id, hospitalName = this.nameOf(hospitalId)): Destination {
    return { hospitalId, hospitalName }
  }

  /** As far as the hospital is known here. */
  private nameOf(hospitalId?: string) {
    // Compared as text, so 2101 and '2101' are the same hospital. Two missing ids would match too,
    // which is why the current `id` must also be set below.
    const isIt = (id?: string) => String(id) === String(hospitalId)
    const { id, name } = this.current.hospital
    if (id && isIt(id)) return name
    // Reads the list from the memory cache only and requests nothing. Without a list or a matching
    // row, a general word for hospital serves as the name.
    const list = this.caches.getMemoryCache().get<HospitalRow[]>(CACHE_CONSTANTS.MEMORY_CACHE.HOSPITAL_LIST)
    const row = list?.find(({ HOSPITAL_ID }) => isIt(HOSPITAL_ID))
    return row?.HOSPITAL_NAME ?? this.i18n.get('navigation_out.hospital', '医院')
  }

  /** `onFail` gets what to tell the user, or nothing when the network's own message shows. */
  getHospitalAddress(
    { hospitalId }: Destination,
    onPoint: (point: Point) => void,
    onFail: (text?: string) => void,
  ) {
    const unknown = this.i18n.get('navigation_out.noAddress', '暂无该医院的位置信息')
    // Without an id there is no request, and `onFail` runs before this method returns.
    if (!hospitalId) return onFail(unknown)
    this.http.connect<{ LONGITUDE?: Code; LATITUDE?: Code }[] | undefined>({
      url: 'area/action/AreaHospitalActionImplC.jspx',
      params: { op: 'queryHospitalCoordinatesById', hospitalID: hospitalId },
      cache: { by: 'TIME', value: 600 },
      onSuccess: ({ success, message, data }) => {
        // A successful answer whose first row gives no point counts as an unknown address. The
        // server's message is passed on only with a refusal: refused with a text gives that text,
        // while refused without one, or success with an empty list, gives `unknown`.
        const point = success && pointOf(data?.[0]?.LATITUDE, data?.[0]?.LONGITUDE)
        if (point) onPoint(point)
        else onFail((!success && message) || unknown)
      },
      onError: () => onFail(),
    })
  }

  openNavigationOutByIOS(destination: Destination) {
    this.getHospitalAddress(
      destination,
      whileHere(({ latitude, longitude }) => {
        const content = this.i18n.get('navigation_out.failed', '院外导航失败！')
        // Longitude comes first here, whereas `startNavigation` below gets latitude first.
        this.map.showMapIOS(
          () => {},
          () => this.message.message({ content }),
          [longitude, latitude],
        )
      }),
      (text) => this.tell(text),
    )
  }

  /**
   * Finds the hospital, then the user, then starts the client. The map page takes over if the
   * device gives no position, if the client answers 'JSMap', or if `startNavigation` calls its
   * second callback.
   */
  openThirdMapClient(destination: Destination) {
    const showPage = whileHere(() => this.openNavigationOutByBMap(destination))
    this.getHospitalAddress(
      destination,
      whileHere((hospital) => {
        // Shown only once the address is known; both outcomes of the position request have to hide
        // it again.
        this.message.loading()
        this.map.getCurrentPosition(
          whileHere(({ latitude, longitude }) => {
            this.message.hideLoading()
            this.map.startNavigation(
              (answer) => {
                if (answer === 'JSMap') showPage()
              },
              showPage,
              [latitude, longitude, hospital.latitude, hospital.longitude],
            )
          }),
          () => {
            this.message.hideLoading()
            showPage()
          },
        )
      }),
      (text) => this.tell(text),
    )
  }

  openNavigationOutByBMap(destination: Destination) {
    this.router.go('navigation_out', destination)
  }

  private tell(content?: string) {
    if (content) this.message.broadcast({ content })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    OutNavigationService: OutNavigationService
  }
}

// The names stand in the order of the constructor's parameters, since the services are passed on
// by position.
VumoModule()
  .group('vumo.helvaran.outNavigation.service')
  .type('service')
  .name('OutNavigationService')
  .params([
    'Current',
    'HttpServiceBus',
    'CacheServiceBus',
    'Router',
    'VumoMessageService',
    'VumoI18nService',
    'VumoBDMapService',
  ])
  .action((...services) => new OutNavigationService(...services))
  .build()
