/*
 * Drives the state of a list screen. Entering it shows the kept answer while that is fresh and
 * otherwise calls refresh, which asks the shared service and ends in show or in a failure state.
 * Subclasses extend show to do more once the rows are there.
 */
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import type { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import type { NearbyHospitalService } from './NearbyHospitalService'

/** A list of what lies around the user; an answer holds for some minutes, on every such screen. */
export abstract class NearbyScreen extends Scope {
  status: { state: 'loading' | 'ready' | 'refused' | 'failed' } = { state: 'loading' }
  private request = 0

  constructor(
    private readonly state: string,
    protected readonly router: Router,
    listeners: VumoListenerRegister,
    readonly nearby: NearbyHospitalService,
  ) {
    super()
    listeners.regist({ focus: state, when: 'BEFORE_ENTER', direction: 'both', action: () => this.enter() })
  }

  protected enter() {
    if (this.nearby.isFresh) this.show()
    else this.refresh()
  }

  refresh() {
    const request = ++this.request
    // Each refresh takes a higher number, so the answer to request 1 is dropped once request 2 has
    // begun, or when another screen is shown.
    const isWanted = () => request === this.request && this.router.name === this.state
    this.status = { state: 'loading' }
    this.nearby.getNearHospitalInfo(
      () => isWanted() && this.show(),
      (why) => {
        if (!isWanted()) return
        // A missing position leads away even if older rows exist; after other failures those rows
        // are shown, however old.
        if (why === 'no position') this.nearby.showGetLocationFail()
        else if (this.nearby.nearbyHospitalData) this.show()
        else this.status = { state: why }
      },
    )
  }

  protected show() {
    this.status = { state: 'ready' }
  }
}
