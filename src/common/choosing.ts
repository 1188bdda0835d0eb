import type { Router } from '@/screen_framework/router'
import type { RecordOf } from '@/screen_framework/states'
import type { Current } from './Current'
import { leaveScreen } from './navigation'

/** What a screen is opened with on which the user chooses something. */
export interface Choosing<T> {
  /**
   * Goes on with the choice; without it the user is led back to where they came from. Whoever asks may have been dropped
   * by the time of the answer: it works with the router and its records alone.
   */
  onChosen?: (choice: T) => void
}

/** For the chooser: hands the choice to who asked for it. */
export function goOnWith<T>(choice: T, { onChosen }: Choosing<T>) {
  if (onChosen) onChosen(choice)
  else leaveScreen()
}

/** For choices that are not free for everybody. */
export interface CheckedChoosing<T> extends Choosing<T> {
  /**
   * Asks a server about the choice, or the user about its price: `choose` goes on, as long as the user is still on the
   * screen.
   */
  beforeChoice?: (choice: T, choose: () => void) => void
}

/** For when no city is known yet: one is chosen first, then a hospital there. */
export function chooseCityAndHospital(router: Router, choosing: RecordOf<'hospital_selector'>) {
  router.go('multiple_city_list', {
    onBack: choosing.onBack,
    onChosen: () => {
      router.makeBehindCurrent()
      router.go('hospital_selector', choosing)
    },
  })
}

/** A hospital, in the city where the user looks for hospitals. */
export function chooseHospital(router: Router, current: Current, choosing: RecordOf<'hospital_selector'>) {
  if (current.city.CITY_NAME) router.go('hospital_selector', choosing)
  else chooseCityAndHospital(router, choosing)
}
