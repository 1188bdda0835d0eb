import type { Router } from '@/screen_framework/router'

/** In px. */
const PICTURE = 60
/** As many as fit side by side beside `rest` px of other things. */
export const firstOf = <T>(list: readonly T[], rest: number) =>
  list.slice(0, Math.max(Math.floor((window.innerWidth - rest) / PICTURE), 1))

const MOST_GROUPS = 2
/** From a group to a member, to another group of theirs and to a member of that: there the way ends. */
export const isEndOfWay = (router: Router) =>
  router.entries.slice(0, router.index).filter(({ state }) => state.name === 'group_members').length >=
  MOST_GROUPS
