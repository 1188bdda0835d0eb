import { textsOf } from '@/common/text'

/** How the servers of the patient groups are asked for what a screen can do without: it says why they refused. */
export const tellRefusal = () => ({
  refusal: 'TOAST' as const,
  refusalText: textsOf('commonText')('networkErrorMsg', '网络异常，请稍后重试！'),
  refusalTime: 2000,
})
