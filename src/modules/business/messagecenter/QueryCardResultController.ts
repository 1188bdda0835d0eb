import { Current } from '@/common/Current'
import { isSameId } from '@/common/flags'
import type { CardInfo } from '@/common/records'
import { parsed } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { CustomPatientService } from '../center/CustomPatientService'

/** What a hospital has found when it was asked for a patient's cards. */
interface FoundCards {
  USER_VS_ID?: string
  OFTEN_NAME?: string
  HOSPITAL_ID?: string
  HOSPITAL_NAME?: string
  /** JSON text. */
  CARDS?: string
}

declare module '@/screen_framework/states' {
  interface Opened {
    query_card_result: { data?: FoundCards }
  }
}

/** The visit cards that were found; the app uses them from now on. */
export class QueryCardResultController extends Scope {
  readonly data: FoundCards
  readonly cards: CardInfo[]

  constructor(
    private readonly current: Current,
    private readonly patients: CustomPatientService,
    router: Router,
  ) {
    super()
    this.data = router.opened('query_card_result').data ?? {}
    const cards = parsed<CardInfo[]>(this.data.CARDS)
    this.cards = Array.isArray(cards) ? cards : []
    if (this.cards.length) this.refreshData(this.data.USER_VS_ID, this.data.HOSPITAL_ID)
  }

  /** Only what is in use now has to follow. */
  refreshData(userVsId?: string, hospitalId?: string) {
    const { hospital } = this.current
    if (this.patients.isCurrent(userVsId) && hospital.id && isSameId(hospital.id, hospitalId))
      this.patients.renew()
  }
}

VumoModule()
  .group('vumo.helvaran.messagecenter.queryCardResult.controller')
  .type('controller')
  .name('QueryCardResultController')
  .params(['Current', 'CustomPatientService', 'Router'])
  .action((...services) => new QueryCardResultController(...services))
  .build()
