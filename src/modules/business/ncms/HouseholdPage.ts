import { watch } from 'vue'
import { Scope } from '@/screen_framework/scope'
import type { Household } from './MyFamilyService'
import type { NcmsMainController } from './NcmsMainController'

const FIRST_YEAR = 2010

/** The years from the household's back to the first one that the scheme has records of. */
export function schemeYears({ FAMILY_YEAR }: Household) {
  const last = Number(FAMILY_YEAR.slice(0, 4))
  return Array.from({ length: Math.max(0, last - FIRST_YEAR + 1) }, (_, back) => last - back)
}

export const hiddenId = (idNo = '') => idNo && `${idNo.slice(0, 10)}****${idNo.slice(14)}`

/** One of the pages about the household, which may still be on its way when the page is opened. */
export abstract class HouseholdPage extends Scope {
  get household() {
    return (this.$parent as NcmsMainController).household.data
  }

  /** Runs once the household is there, and anew when it has become another one. */
  protected whenKnown(open: (household: Household) => void) {
    const stop = watch(
      () => this.household,
      (household) => household && open(household),
      { immediate: true, flush: 'sync' },
    )
    this.$onDestroy(stop)
  }
}
