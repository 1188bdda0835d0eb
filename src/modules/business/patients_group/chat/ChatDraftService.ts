import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { attempt } from '@/screen_framework/exception'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { Draft } from './Composer'

const { CHAT_DRAFTS } = CACHE_CONSTANTS.STORAGE_CACHE

/** What the user has begun to write, by the account or group it is for. It stays on the device until they log off. */
export class ChatDraftService {
  constructor(private readonly caches: CacheServiceBus) {}

  of(id: string): Draft | undefined {
    return this.drafts[id]
  }
  keep(id: string, draft: Draft) {
    const { [id]: before, ...others } = this.drafts
    const isBlank = !draft.text.trim()
    if (isBlank && !before) return
    // Whoever writes goes on, also on a device that is full.
    attempt(() =>
      this.caches.getStorageCache().set(CHAT_DRAFTS, isBlank ? others : { ...others, [id]: draft }),
    )
  }
  private get drafts() {
    return this.caches.getStorageCache().get<Record<string, Draft | undefined>>(CHAT_DRAFTS) ?? {}
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    ChatDraftService: ChatDraftService
  }
}

VumoModule()
  .group('vumo.helvaran.patients_group.chat_draft.service')
  .type('service')
  .name('ChatDraftService')
  .params(['CacheServiceBus'])
  .action((caches) => new ChatDraftService(caches))
  .build()
