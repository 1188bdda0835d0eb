import { operation, Refusal } from '../core/operations'

// Every try to share a page: "1" moments, "2" Weibo, "3" QQ zone, "4" a friend.
operation('share/action/ShareAction.jspx', 'saveShareHistory', ({ params }) => {
  if (!/^[1-4]$/.test(params.SHARE_TYPE ?? '') || !params.INFO_URL) throw new Refusal('分享记录不完整')
  return null
})
