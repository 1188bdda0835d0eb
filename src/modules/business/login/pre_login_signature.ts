import { serverNow } from '@/common/server_clock'
import type { Md5UtilService } from './Md5UtilService'

const PERIOD = 1_000_000

/** Signs a request that names a person before anyone is logged in; it holds for 1000 seconds. */
export function preLoginSignature(digests: Md5UtilService, name: string, value = '') {
  const period = Math.floor(serverNow() / PERIOD)
  const word = import.meta.env.HV_SIGNING_WORD ?? ''
  return digests.md5(`${name}=${value}&timestamp=${period}&key=${word}`)
}
