/*
 * Fetches what is on a visit card, found by its number together with the name of its holder.
 * Success, refusal and failure all end in the one callback, so the caller needs no second path for
 * errors.
 */
import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { Amount } from '@/common/money'
import { VumoModule } from '@/vumo_framework/VumoModule'

export interface CardBalance {
  CARD_NO?: string
  TOTAL_FEE?: Amount
  QUERY_TIME?: string
}

export class CardBalanceService {
  constructor(private readonly http: HttpServiceBus) {}

  /** Answers null when there is none to show. */
  queryCardBalance(onBalance: (balance: CardBalance | null) => void, CARD_NO: string, INPUT_NAME: string) {
    this.http.connect<CardBalance | null>({
      url: '/patientRecharge/action/PatientRechargeActionC.jspx',
      params: { op: 'queryPatientRecharge', CARD_NO, INPUT_NAME },
      refusal: 'TOAST',
      onSuccess: ({ data }) => onBalance(data),
      // The caller overwrites its balance with this null, so the sum of a card asked for earlier
      // doesn't stay beside the new number.
      onRefused: () => onBalance(null),
      onError: () => onBalance(null),
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    CardBalanceService: CardBalanceService
  }
}

VumoModule()
  .group('vumo.helvaran.card_balance.service')
  .type('service')
  .name('CardBalanceService')
  .params(['HttpServiceBus'])
  .action((...services) => new CardBalanceService(...services))
  .build()
