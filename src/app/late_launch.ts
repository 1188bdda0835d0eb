import { late } from '@/common/late'

export const loadLaunch = () => import('./LaunchHandlingService')

/** What links, partners and the pages around the app ask for. */
export const launch = late('LaunchHandlingService', loadLaunch)
