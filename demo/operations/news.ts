/*
 * Serves a hospital's news: its types, one page of the list, and the body of a single item, which
 * the list leaves out.
 */
import { operation, Refusal } from '../core/operations'
import { newsOf, newsTypes } from '../world/news'

const NEWS = 'announcement/AnnouncementAction.jspx'

operation(NEWS, 'onFirstClickAnnouncementBtn', ({ params }) => ({
  ANNOUNCEMENT_TYPE: newsTypes(params.HOSPITAL_ID).map((C_TYPE, index) => ({
    C_TYPE,
    TYPEID: index + 1,
    S_TYPE: '',
    STATUS: '1',
    UPDTIME: '',
  })),
}))

operation(NEWS, 'queryAnnouncementList', ({ params }) => {
  const size = Number(params.PAGECOUNT)
  // Pages count from 1: PAGE 2 with PAGECOUNT 10 starts at 10 and ends before 20.
  const start = (Number(params.PAGE) - 1) * size
  return newsOf(params.HOSPITAL_ID)
    .filter(({ TYPEID }) => params.TYPE === '-1' || params.TYPE === String(TYPEID))
    .slice(start, start + size)
    .map(({ BODY: _, ...row }) => row)
})

operation(NEWS, 'queryAnnouncementById', ({ params }) => {
  // The text before the first hyphen of an item's id names its hospital, so the call needs no
  // HOSPITAL_ID.
  const [hospitalId] = (params.ANCID ?? '').split('-')
  const found = newsOf(hospitalId).find(({ ID }) => ID === params.ANCID)
  if (!found) throw new Refusal('该资讯已下线')
  return { BODY: found.BODY }
})
