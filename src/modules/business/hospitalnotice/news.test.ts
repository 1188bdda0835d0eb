/*
 * Checks the news pages in a test app with demo data: switching types, asking again after a
 * failure, and opening the text. `open` stores the hospital, goes to the list and loads its first
 * page; `titles` is a function because `screen.news` is replaced when the type changes.
 */
import { setFault } from '@demo/core/operations'
import { expect, it } from 'vitest'
import { startTestApp } from '@/app/testing'
import type { HospitalNoticeController } from './HospitalNoticeController'
import type { HospitalNoticeDetailController } from './HospitalNoticeDetailController'

async function open(id: string) {
  const app = startTestApp({ stored: { hospitalInfo: { id } } })
  const screen = await app.go<HospitalNoticeController>('hospitalNotice')
  // The first page is asked for by hand here; the controller's constructor just builds the list.
  screen.news.load()
  await app.pass()
  return { app, screen, titles: () => screen.news.rows.map(({ TITLE }) => TITLE) }
}

it('lists the news type by type, each from its first page', async () => {
  const { app, screen, titles } = await open('2101')
  expect(screen.ANNOUNCEMENT_TYPE.map(({ C_TYPE }) => C_TYPE)).toEqual([
    '最新资讯',
    '医院动态',
    '通知公告',
    '健康讲堂',
  ])
  // A full page of 7 does not show whether more will follow.
  expect([titles().length, screen.news.isFinished]).toEqual([7, false])

  // Exactly one page.
  screen.chooseNoticeType(2)
  await app.pass()
  expect(titles()).toHaveLength(7)
  // The second tap asks for a page that turns out empty: still 7 rows, now finished, and no
  // problem reported.
  screen.chooseNoticeType(2)
  await app.pass()
  expect([titles().length, screen.news.isFinished, screen.news.problem]).toEqual([7, true, null])

  // No time passes between the two choices, so the answer for type 3 arrives after its list has
  // been replaced.
  screen.chooseNoticeType(3)
  screen.chooseNoticeType(1)
  await app.pass()
  expect(new Set(screen.news.rows.map(({ C_TYPE }) => C_TYPE))).toEqual(new Set(['医院动态']))
})

it('a page that failed is asked for again', async () => {
  const { app, screen, titles } = await open('2101')
  const first = titles()
  setFault('queryAnnouncementList', 'fail')
  screen.news.more()
  await app.pass()
  expect([titles(), screen.news.problem?.state]).toEqual([first, 'failed'])
  setFault('queryAnnouncementList', null)
  screen.news.more()
  await app.pass()
  // 7 + 7 different titles: the retry fetched the page that had failed, neither the first one
  // again nor a later one.
  expect(new Set(titles()).size).toBe(14)
})

it('shows the head of a piece of news at once and each its own text', async () => {
  const { app, screen } = await open('2101')
  const [one, other] = screen.news.rows
  for (const news of [one, other]) {
    screen.openNoticeDetail(news)
    const detail = await app.go<HospitalNoticeDetailController>('hospitalNoticeDetail')
    expect(detail.news).toMatchObject({ TITLE: news.TITLE, ADDTIME: news.ADDTIME })
    expect(detail.body.data?.BODY).toContain(news.TITLE)
    // Back to the list, so that the next round opens the detail page with the other row.
    app.router.back()
  }
})
