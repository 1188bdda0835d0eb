import { plugins } from '@/screen_framework/plugins'

/** Doctors call by video in the phone app only: elsewhere nothing is ordered that could not take place. */
export const takesVideoCalls = () => ['Android', 'iOS'].includes(plugins().device?.platform ?? '')
