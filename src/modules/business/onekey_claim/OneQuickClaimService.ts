import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { OnReply } from '@/common/LoadedRecord'
import { VumoModule } from '@/vumo_framework/VumoModule'

export class OneQuickClaimService {
  constructor(private readonly http: HttpServiceBus) {}

  /** The insurers that patients of the hospital claim from. */
  getComPany(onReply: OnReply<string[]>, onError: () => void) {
    this.http.connect<string | undefined>({
      url: 'onlineClaims/action/OnLineClaimsActionC.jspx',
      params: { op: 'getCompanyName' },
      showLoading: false,
      onSuccess: ({ success, message, data }) => onReply({ success, message, data: namesIn(data) }),
      onError,
    })
  }
}

/** Names with commas between them; a text that begins with one is a name by itself. */
export function namesIn(names?: string | null) {
  if (!names) return []
  return names.indexOf(',') > 0 ? names.split(',').filter(Boolean) : [names]
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    OneQuickClaimService: OneQuickClaimService
  }
}

VumoModule()
  .group('vumo.helvaran.onekey_claim.service')
  .type('service')
  .name('OneQuickClaimService')
  .params(['HttpServiceBus'])
  .action((...services) => new OneQuickClaimService(...services))
  .build()
