import { late } from '@/common/late'

/** The login for what must not wait for it at the start of the app. */
export const login = late('LoginService', () => import('./LoginService'))
