/*
 * Loads what a hospital says of itself, and decides whether its website is offered and where it
 * opens. The hospital's id is taken once in the constructor and serves both the loading and the
 * later check of the address. Until the record has data there is no address, and goBrowser does
 * nothing.
 */
import { Current } from '@/common/Current'
import { DeploymentConfig } from '@/app/DeploymentConfig'
import { LoadedRecord, type OnReply } from '@/common/LoadedRecord'
import { EXPERIENCE_HOSPITAL } from '@/common/records'
import { plugins } from '@/screen_framework/plugins'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import type { AdvertDetail } from './HospitalDetailService'

/** What a hospital says of itself, and the way to its website. */
export abstract class HospitalText<T extends AdvertDetail> extends Scope {
  readonly about: LoadedRecord<T>
  private readonly hospitalId: string

  constructor(
    current: Current,
    private readonly router: Router,
    load: (hospitalId: string, onReply: OnReply<T>, onError: () => void) => void,
  ) {
    super()
    // Fixed here, so a later switch of hospital does not mix two hospitals on one screen.
    this.hospitalId = current.hospital.id
    this.about = new LoadedRecord('opened', (onReply, onError) => load(this.hospitalId, onReply, onError))
  }

  /** The website, when there is one that may be offered. */
  get ADV_LOCAL(): string | null {
    const address = this.about.data?.ADV_LOCAL
    const isOffered =
      isSecureAddress(address) &&
      address !== DeploymentConfig.PRODUCT_PAGE &&
      String(this.hospitalId) !== EXPERIENCE_HOSPITAL
    return isOffered ? address : null
  }

  goBrowser() {
    const { ADV_LOCAL } = this
    if (!ADV_LOCAL) return
    const { device, inAppBrowser } = plugins()
    // Both plugins must be there; otherwise the app's own hospital_web screen takes the address.
    if (device && inAppBrowser) return inAppBrowser.open(ADV_LOCAL)
    this.router.go('hospital_web', { hospitalWebUrl: ADV_LOCAL })
  }
}

export const isSecureAddress = (address?: string): address is string => /^https:\/\/[^/]/i.test(address ?? '')
